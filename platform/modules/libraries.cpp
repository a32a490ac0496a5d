#include <errhandlingapi.h>
#include <libloaderapi.h>
#include <winerror.h>

#include <algorithm>

#include "modules/loader.h"
#include "system/last_error.h"

using platform::Loader;

namespace {

HMODULE load(LPCWSTR name, const void* caller) {
    if (name && *name)
        return Loader::instance().load(name, caller);
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
}

}  // namespace

HMODULE LoadLibraryW(LPCWSTR name) {
    return load(name, __builtin_return_address(0));
}

// The flag tells where the libraries below are looked for, which here each module tells itself.
HMODULE LoadLibraryExW(LPCWSTR name, HANDLE, DWORD) {
    return load(name, __builtin_return_address(0));
}

BOOL FreeLibrary(HMODULE module) {
    if (module)
        return Loader::instance().free(module);
    return platform::failWith(ERROR_INVALID_HANDLE);
}

FARPROC GetProcAddress(HMODULE module, LPCSTR name) {
    return Loader::instance().findExport(module, name);
}

HMODULE GetModuleHandleW(LPCWSTR name) {
    return name ? Loader::instance().findLoaded(name) : Loader::instance().handles().front();
}

DWORD GetModuleFileNameW(HMODULE module, LPWSTR path, DWORD size) {
    std::u16string text = Loader::instance().pathOf(module);
    if (text.empty() || size == 0)
        return 0;
    if (text.size() < size) {
        *std::copy(text.begin(), text.end(), path) = 0;
        SetLastError(ERROR_SUCCESS);
        return static_cast<DWORD>(text.size());
    }
    *std::copy_n(text.begin(), size - 1, path) = 0;
    SetLastError(ERROR_INSUFFICIENT_BUFFER);
    return size;
}
