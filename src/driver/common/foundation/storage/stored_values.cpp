#include "foundation/storage/stored_values.h"

#include <algorithm>

std::u16string boundedText(const WCHAR* text, std::size_t capacity) {
    return {text, std::find(text, text + capacity, u'\0')};
}

std::u16string textFromBytes(const Bytes& bytes) {
    return boundedText(reinterpret_cast<const WCHAR*>(bytes.data()), bytes.size() / sizeof(WCHAR));
}
