/*
 * Declares a hidden item for one unchecked text, created either from given values or from a stored
 * record.
 */
#pragma once

#include "model/caps_item.h"

// A plain value of the model that takes any text.
class StorageItem : public CapsItem {
public:
    StorageItem(std::u16string name, std::u16string category, std::u16string value,
                const PrinterInfoAccessor* user = nullptr);
    // The common record is all there is to read, matching what serialize writes after the kind.
    explicit StorageItem(RecordContext& record) : CapsItem(record) {}

    std::u16string_view familyName() const override { return typeName(); }
    bool setCurrentValue(std::u16string_view value, int mode) override;
    // The index is ignored: the data value is the current text itself.
    std::u16string dataValue(LONG) const override { return currentValue_; }
    ItemDetail detail() override;
    void serialize(ByteStream& stream) const override;
};
