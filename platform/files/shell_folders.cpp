#include <shlobj.h>
#include <userenv.h>
#include <windows.h>

#include <algorithm>

#include "files/paths.h"
#include "system/last_error.h"

namespace {

std::u16string userFolder(std::u16string_view name) {
    WCHAR user[MAX_PATH];
    DWORD size = MAX_PATH;
    if (!GetUserNameW(user, &size))
        return {};
    return std::u16string(u"C:\\Users\\").append(user).append(u"\\").append(name);
}

std::u16string specialFolder(int folder) {
    switch (folder) {
        case CSIDL_DESKTOP:
            return userFolder(u"Desktop");
        case CSIDL_PERSONAL:
            return userFolder(u"Documents");
        case CSIDL_COMMON_APPDATA:
            return std::u16string(platform::commonDataFolder);
        case CSIDL_PROGRAM_FILES:
            return u"C:\\Program Files";
    }
    return {};
}

void createFolders(const std::u16string& path) {
    for (std::size_t end = path.find(u'\\', 3); end != path.npos; end = path.find(u'\\', end + 1))
        CreateDirectoryW(path.substr(0, end).c_str(), nullptr);
    CreateDirectoryW(path.c_str(), nullptr);
}

}  // namespace

BOOL SHGetSpecialFolderPathW(HWND, LPWSTR path, int folder, BOOL create) {
    const std::u16string name = specialFolder(folder);
    if (!path || name.empty() || name.size() >= MAX_PATH)
        return platform::failWith(ERROR_INVALID_PARAMETER);
    if (create)
        createFolders(name);
    else if (!platform::findHostPath(name).exists)
        return platform::failWith(ERROR_PATH_NOT_FOUND);
    *std::copy(name.begin(), name.end(), path) = 0;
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
