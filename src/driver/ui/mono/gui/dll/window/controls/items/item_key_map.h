#pragma once

#include <windef.h>

#include <limits>
#include <map>
#include <string>

// Numbers for the values of a list's entries: a control keeps one 32-bit word with each entry.
class ItemKeyMap {
public:
    static constexpr LONG invalidKey = -1;

    explicit ItemKeyMap(LONG firstKey = 0, LONG lastKey = std::numeric_limits<LONG>::max())
        : firstKey_(firstKey), lastKey_(lastKey), nextKey_(firstKey) {}

    // A new text gets the next key, while there are any.
    LONG idOf(const std::u16string& text);
    // Empty for a key that no text has.
    std::u16string textOf(LONG key) const;
    void clear();

private:
    LONG firstKey_;
    LONG lastKey_;
    // One more than the last key that was given.
    long long nextKey_;
    std::map<std::u16string, LONG> keys_;
    std::map<LONG, std::u16string> texts_;
};
