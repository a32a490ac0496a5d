// Shell folders.
#pragma once

#include <combaseapi.h>
#include <windef.h>

inline constexpr int CSIDL_DESKTOP = 0x00;
inline constexpr int CSIDL_PERSONAL = 0x05;
inline constexpr int CSIDL_COMMON_APPDATA = 0x23;
inline constexpr int CSIDL_PROGRAM_FILES = 0x26;

inline constexpr GUID FOLDERID_System = {
    0x1AC14E77, 0x02E7, 0x4E5D, {0xB7, 0x44, 0x2E, 0xB1, 0xAE, 0x51, 0x98, 0xB7}};

// The buffer takes MAX_PATH characters.
PLATFORM_API BOOL SHGetSpecialFolderPathW(HWND owner, LPWSTR path, int folder, BOOL create);
// The caller frees the path with CoTaskMemFree, after a failure too.
PLATFORM_API HRESULT SHGetKnownFolderPath(const GUID& folder, DWORD flags, HANDLE token,
                                          PWSTR* path);

// A place in the shell's tree; the owner frees it with CoTaskMemFree.
struct ITEMIDLIST;
using PIDLIST_ABSOLUTE = ITEMIDLIST*;
using PCIDLIST_ABSOLUTE = const ITEMIDLIST*;

using BFFCALLBACK = int(CALLBACK*)(HWND dialog, UINT message, LPARAM parameter, LPARAM data);
struct BROWSEINFOW {
    HWND hwndOwner;
    PCIDLIST_ABSOLUTE pidlRoot;
    LPWSTR pszDisplayName;
    LPCWSTR lpszTitle;
    UINT ulFlags;
    BFFCALLBACK lpfn;
    LPARAM lParam;
    int iImage;
};
inline constexpr UINT BIF_RETURNONLYFSDIRS = 0x0001;
inline constexpr UINT BIF_STATUSTEXT = 0x0004;
inline constexpr UINT BFFM_INITIALIZED = 1;
inline constexpr UINT BFFM_SELCHANGED = 2;
inline constexpr UINT BFFM_SETSTATUSTEXTW = 0x0468;
PLATFORM_API PIDLIST_ABSOLUTE SHBrowseForFolderW(BROWSEINFOW* browse);
// The buffer takes MAX_PATH characters. Fails for places that are no folders of a disk.
PLATFORM_API BOOL SHGetPathFromIDListW(PCIDLIST_ABSOLUTE place, LPWSTR path);
