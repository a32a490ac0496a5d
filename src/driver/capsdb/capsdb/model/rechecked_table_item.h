#pragma once

#include "model/table_item.h"

// A table whose rows depend on other items: it is checked again whenever it is read.
class RecheckedTableItem : public TableItem {
public:
    using TableItem::TableItem;

    const std::u16string& currentValue() const final;
    const std::u16string& valueText() const final { return currentValue(); }
    ItemDetail detail() final;
    bool setValueWithMode(std::u16string_view text, int mode) final;

protected:
    virtual bool acceptValue(std::u16string_view text, int mode) = 0;
    virtual void recheck() = 0;

private:
    void recheckUnlessChecking();

    // The rules of a check may read this very item; they get the value that it has.
    bool checking_ = false;
};
