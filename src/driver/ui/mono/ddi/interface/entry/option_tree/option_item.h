#pragma once

#include <compstui.h>

#include <memory>
#include <optional>
#include <string>

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/capabilities/lang_db_if.h"

// A capability item as one line of the system's tree of options. An item of a kind without a
// control of its own is a heading.
class OptionItem {
public:
    // Fills the line, which will hold pointers into the object. Null, with the line untouched, for
    // an item that the device doesn't have.
    static std::unique_ptr<OptionItem> create(CapsDBIF* capsDB, LangDBIF* langDB,
                                              const std::u16string& name, OPTITEM& line);

    OptionItem(CapsDBIF* capsDB, LangDBIF* langDB, const std::u16string& name)
        : capsDB_(capsDB), langDB_(langDB), name_(name) {}
    virtual ~OptionItem() = default;
    OptionItem(const OptionItem&) = delete;
    OptionItem& operator=(const OptionItem&) = delete;

    // Writes the user's choice when the changed line is this item's; else shows what the change of
    // another item has done to this one.
    void onSelectionChanged(OPTITEM& changed);

protected:
    virtual void setupOptType(const CDB_Item_S&, OPTITEM&) {}
    // Null when there is nothing to write.
    virtual std::optional<std::u16string> chosenValue(const OPTITEM&) { return std::nullopt; }
    // Whether an option became available or unavailable.
    virtual bool refreshOptions(const CDB_Item_S&) { return false; }

    CapsDBIF* capsDB_;
    LangDBIF* langDB_;
    std::u16string name_;

private:
    std::u16string displayText_;
    OPTITEM* line_ = nullptr;
};
