#include <combaseapi.h>
#include <oleauto.h>
#include <windows.h>

#include <cstdlib>
#include <cstring>
#include <string_view>

namespace {

// An empty block is a block, too.
void* allocate(SIZE_T size, bool isZeroed) {
    void* block = isZeroed ? std::calloc(1, size ? size : 1) : std::malloc(size ? size : 1);
    if (!block)
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
    return block;
}

}  // namespace

HLOCAL LocalAlloc(UINT flags, SIZE_T size) {
    return allocate(size, flags & LMEM_ZEROINIT);
}

HLOCAL LocalFree(HLOCAL block) {
    std::free(block);
    return nullptr;
}

LPVOID CoTaskMemAlloc(SIZE_T size) {
    return allocate(size, false);
}

void CoTaskMemFree(LPVOID block) {
    std::free(block);
}

BSTR SysAllocString(LPCWSTR text) {
    if (!text)
        return nullptr;
    const auto size = static_cast<DWORD>(std::u16string_view(text).size() * sizeof(WCHAR));
    auto* const block = static_cast<BYTE*>(allocate(sizeof size + size + sizeof(WCHAR), true));
    if (!block)
        return nullptr;
    std::memcpy(block, &size, sizeof size);
    std::memcpy(block + sizeof size, text, size);
    return reinterpret_cast<BSTR>(block + sizeof size);
}

void SysFreeString(BSTR text) {
    if (text)
        std::free(reinterpret_cast<BYTE*>(text) - sizeof(DWORD));
}
