#include <shlobj.h>
#include <userenv.h>
#include <windows.h>

#include <algorithm>

#include "files/host_file.h"
#include "files/paths.h"

BOOL SHGetSpecialFolderPathW(HWND, LPWSTR path, int folder, BOOL create) {
    if (!path || folder != CSIDL_COMMON_APPDATA)
        return platform::failWith(ERROR_INVALID_PARAMETER);
    *std::copy(platform::commonDataFolder.begin(), platform::commonDataFolder.end(), path) = 0;
    if (create)
        CreateDirectoryW(path, nullptr);
    return TRUE;
}

HRESULT SHGetKnownFolderPath(const GUID& folder, DWORD, HANDLE, PWSTR* path) {
    *path = nullptr;
    if (folder != FOLDERID_System)
        return HRESULT_FROM_WIN32(ERROR_FILE_NOT_FOUND);
    const std::u16string_view name = platform::systemFolder;
    auto* copy = static_cast<WCHAR*>(CoTaskMemAlloc((name.size() + 1) * sizeof(WCHAR)));
    if (!copy)
        return E_OUTOFMEMORY;
    *std::copy(name.begin(), name.end(), copy) = 0;
    *path = copy;
    return S_OK;
}

BOOL GetAllUsersProfileDirectoryW(LPWSTR folder, DWORD* size) {
    const std::u16string_view name = platform::commonDataFolder;
    if (!size)
        return platform::failWith(ERROR_INVALID_PARAMETER);
    const DWORD capacity = *size;
    *size = static_cast<DWORD>(name.size() + 1);
    if (!folder || capacity < *size)
        return platform::failWith(ERROR_INSUFFICIENT_BUFFER);
    *std::copy(name.begin(), name.end(), folder) = 0;
    return TRUE;
}
