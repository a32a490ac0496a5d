#include "window/controls/items/item_key_map.h"

LONG ItemKeyMap::idOf(const std::u16string& text) {
    if (const auto known = keys_.find(text); known != keys_.end())
        return known->second;
    if (nextKey_ > lastKey_)
        return invalidKey;
    const LONG key = static_cast<LONG>(nextKey_++);
    keys_.emplace(text, key);
    texts_.emplace(key, text);
    return key;
}

std::u16string ItemKeyMap::textOf(LONG key) const {
    const auto known = texts_.find(key);
    return known == texts_.end() ? std::u16string() : known->second;
}

void ItemKeyMap::clear() {
    keys_.clear();
    texts_.clear();
    nextKey_ = firstKey_;
}
