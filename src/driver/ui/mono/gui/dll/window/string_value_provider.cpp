/*
 * Holds texts by item name between the user interface and the capabilities. setValue changes just
 * the kept text, getItem shows an item with it, and commit sends the named ones in one call.
 * refresh goes the other way and overwrites kept texts with the current ones.
 */
#include "window/string_value_provider.h"

#include "foundation/capabilities/meta_data_if.h"
#include "foundation/text/strings.h"

CapsDBIF* StringValueProvider::capabilities() const {
    return settings_ ? settings_->getCapsDB() : nullptr;
}

CapsItem StringValueProvider::findTextItem(const std::u16string& name) const {
    CapsItem item = getCapsItem(capabilities(), name.c_str());
    return item && isItemKind(item->kind, u"string") ? std::move(item) : CapsItem();
}

bool StringValueProvider::setValue(const std::u16string& name, const std::u16string& value) {
    if (!findTextItem(name))
        return false;
    pendingValues_[name] = value;
    return true;
}

// Unlike setValue, this reaches the capabilities at once; the kept text is set along with it, so
// that a later commit doesn't bring the old one back.
bool StringValueProvider::resetValue(const std::u16string& name) {
    const CapsItem item = findTextItem(name);
    if (!item)
        return false;
    pendingValues_[name] = textOrEmpty(item->resetValue);
    capabilities()->ResetItemCurrentValue(name.c_str());
    return true;
}

StringValueProvider::Values StringValueProvider::setValues(const Values& values) {
    // Starts with everything and drops what setValue takes: given a text item A and a pick-one
    // item B, A is kept back and B returned.
    Values refused = values;
    std::erase_if(refused, [this](const auto& pair) { return setValue(pair.first, pair.second); });
    return refused;
}

WideStrings StringValueProvider::resetValues(const WideStrings& names) {
    WideStrings refused = names;
    std::erase_if(refused, [this](const std::u16string& name) { return resetValue(name); });
    return refused;
}

const CDB_Item_S* StringValueProvider::getItem(const std::u16string& name) {
    // The member keeps the item alive, because shownItem_ is a shallow copy whose pointers may
    // lead into it.
    item_ = findTextItem(name);
    if (!item_)
        return nullptr;
    shownItem_ = *item_;
    // The first question for a name starts its kept text with the current value. Later, with "A"
    // in the capabilities and "B" kept, the caller sees "B".
    const auto [pending, isNew] =
        pendingValues_.try_emplace(name, textOrEmpty(item_->currentValue));
    // A fixed item shows the capabilities' value, and what was kept for it is overwritten.
    if (item_->fixed)
        pending->second = textOrEmpty(item_->currentValue);
    else if (!isNew)
        shownItem_.currentValue = pending->second.data();
    return &shownItem_;
}

void StringValueProvider::refresh(const WideStrings& names) {
    for (const std::u16string& name : names) {
        const auto pending = pendingValues_.find(name);
        // A name without a kept text gets none here; getItem or setValue starts one.
        if (pending == pendingValues_.end())
            continue;
        if (const CapsItem item = getCapsItem(capabilities(), name.c_str()))
            pending->second = textOrEmpty(item->currentValue);
    }
}

bool StringValueProvider::commit(const WideStrings& names) {
    Values values;
    // Names for which nothing is kept are left out. The texts stay in the map after they were
    // sent.
    for (const std::u16string& name : names) {
        if (const auto pending = pendingValues_.find(name); pending != pendingValues_.end())
            values.insert(*pending);
    }
    if (CapsDBIF* capsDB = capabilities())
        capsDB->SetMultiItemCurrentValue(makeQuotedPairList(values).c_str());
    return true;
}
