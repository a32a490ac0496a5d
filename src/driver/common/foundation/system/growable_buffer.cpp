#include "foundation/system/growable_buffer.h"

#include <algorithm>
#include <new>

namespace {

WCHAR* allocateText(DWORD count) {
    return count ? static_cast<WCHAR*>(::operator new(count * sizeof(WCHAR))) : nullptr;
}

void freeText(WCHAR* block) {
    ::operator delete(block);
}

}  // namespace

WideStreamBuffer::WideStreamBuffer() : buffer_(allocateText, freeText) {
    clear();
}

void WideStreamBuffer::assign(std::u16string_view text) {
    buffer_.resize(static_cast<DWORD>(text.size()) + 1);
    *std::copy(text.begin(), text.end(), buffer_.data()) = u'\0';
}

void WideStreamBuffer::clear() {
    assign({});
}
