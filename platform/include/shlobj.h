// Shell folders.
#pragma once

#include <combaseapi.h>
#include <windef.h>

inline constexpr int CSIDL_COMMON_APPDATA = 0x23;

inline constexpr GUID FOLDERID_System = {
    0x1AC14E77, 0x02E7, 0x4E5D, {0xB7, 0x44, 0x2E, 0xB1, 0xAE, 0x51, 0x98, 0xB7}};

// The buffer takes MAX_PATH characters.
PLATFORM_API BOOL SHGetSpecialFolderPathW(HWND owner, LPWSTR path, int folder, BOOL create);
// The caller frees the path with CoTaskMemFree, after a failure too.
PLATFORM_API HRESULT SHGetKnownFolderPath(const GUID& folder, DWORD flags, HANDLE token,
                                          PWSTR* path);
