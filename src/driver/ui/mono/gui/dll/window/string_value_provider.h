#pragma once

#include <map>
#include <set>

#include "foundation/capabilities/feature_values.h"

class MetaDataIF;

// Keeps the values of text items back until they go to the capabilities together. It takes part for
// the names registered with it; nothing registers any, so that each text goes there at once.
class StringValueProvider {
public:
    using Values = std::map<std::u16string, std::u16string>;

    explicit StringValueProvider(MetaDataIF* settings) : settings_(settings) {}

    // False for what is no text item.
    bool setValue(const std::u16string& name, const std::u16string& value);
    bool resetValue(const std::u16string& name);
    // These answer what was not taken.
    Values setValues(const Values& values);
    WideStrings resetValues(const WideStrings& names);
    // The item with the value kept for it; good until the next call.
    const CDB_Item_S* getItem(const std::u16string& name);

    // Takes the values that the capabilities have now.
    void refresh(const WideStrings& names);
    bool commit(const WideStrings& names);
    void forget(const std::u16string& name) { registeredNames_.erase(name); }
    bool holds(const std::u16string& name) const { return registeredNames_.contains(name); }
    WideStrings registeredNames() const {
        return {registeredNames_.begin(), registeredNames_.end()};
    }

private:
    CapsDBIF* capabilities() const;
    // Null for what is no text item.
    CapsItem findTextItem(const std::u16string& name) const;

    MetaDataIF* settings_;
    std::set<std::u16string> registeredNames_;
    Values pendingValues_;
    CapsItem item_;
    // The item as the caller sees it.
    CDB_Item_S shownItem_{};
};
