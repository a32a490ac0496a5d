// Reading values whose size the system tells first.
#pragma once

#include "foundation/system/basic_types.h"

// `query(buffer, size, &needed)` answers whether the whole value came. Another process may store a
// longer one between two calls. An empty value counts as none.
template <class Query>
bool readWholeValue(Bytes& bytes, Query query) {
    // Most values fit at once.
    DWORD needed = 1024;
    bytes.clear();
    while (needed > bytes.size()) {
        bytes.assign(needed, 0);
        if (query(bytes.data(), static_cast<DWORD>(bytes.size()), &needed)) {
            if (needed < bytes.size())
                bytes.resize(needed);
            return needed != 0;
        }
    }
    bytes.clear();
    return false;
}

// The text up to its first zero, which a stored text may lack.
std::u16string boundedText(const WCHAR* text, std::size_t capacity);
std::u16string textFromBytes(const Bytes& bytes);
