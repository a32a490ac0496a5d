// Shell folders.
#pragma once

#include <combaseapi.h>
#include <windef.h>

inline constexpr int CSIDL_APPDATA = 0x1A;
inline constexpr int CSIDL_LOCAL_APPDATA = 0x1C;
inline constexpr int CSIDL_COMMON_APPDATA = 0x23;
inline constexpr int CSIDL_WINDOWS = 0x24;
inline constexpr int CSIDL_SYSTEM = 0x25;

inline constexpr GUID FOLDERID_System = {
    0x1AC14E77, 0x02E7, 0x4E5D, {0xB7, 0x44, 0x2E, 0xB1, 0xAE, 0x51, 0x98, 0xB7}};
inline constexpr GUID FOLDERID_ProgramData = {
    0x62AB5D82, 0xFDC1, 0x4DC3, {0xA9, 0xDD, 0x07, 0x0D, 0x1D, 0x49, 0x5D, 0x97}};

// The buffer takes MAX_PATH characters.
PLATFORM_API BOOL SHGetSpecialFolderPathW(HWND owner, LPWSTR path, int folder, BOOL create);
// The caller frees the path with CoTaskMemFree, after a failure too.
PLATFORM_API HRESULT SHGetKnownFolderPath(const GUID& folder, DWORD flags, HANDLE token,
                                          PWSTR* path);
