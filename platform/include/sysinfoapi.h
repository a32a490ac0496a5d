// System version, folders and clocks.
#pragma once

#include <windef.h>

inline constexpr BYTE VER_NT_WORKSTATION = 1;
inline constexpr BYTE VER_NT_SERVER = 3;

struct OSVERSIONINFOW {
    DWORD dwOSVersionInfoSize;
    DWORD dwMajorVersion;
    DWORD dwMinorVersion;
    DWORD dwBuildNumber;
    DWORD dwPlatformId;
    WCHAR szCSDVersion[128];
};
using LPOSVERSIONINFOW = OSVERSIONINFOW*;

struct OSVERSIONINFOEXW : OSVERSIONINFOW {
    WORD wServicePackMajor;
    WORD wServicePackMinor;
    WORD wSuiteMask;
    BYTE wProductType;
    BYTE wReserved;
};

// Fills the basic or the extended structure, as its size tells.
PLATFORM_API BOOL GetVersionExW(LPOSVERSIONINFOW information);

inline constexpr DWORD MAX_COMPUTERNAME_LENGTH = 15;
// `size` is the buffer's, and then the length without the final zero; a buffer that is too small
// gets nothing but the size needed.
PLATFORM_API BOOL GetComputerNameW(LPWSTR name, LPDWORD size);

// Each answers the length without the final zero, or the size needed when the buffer is too small.
PLATFORM_API UINT GetSystemDirectoryW(LPWSTR path, UINT size);
PLATFORM_API UINT GetWindowsDirectoryW(LPWSTR path, UINT size);

PLATFORM_API void GetLocalTime(SYSTEMTIME* time);
PLATFORM_API void GetSystemTimeAsFileTime(FILETIME* time);
