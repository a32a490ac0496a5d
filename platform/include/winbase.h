// Profile files, file copies, memory blocks and handles.
#pragma once

#include <minwinbase.h>
#include <windef.h>
#include <winnt.h>

// Closes files, mutexes, events, tokens, processes and threads alike.
PLATFORM_API BOOL CloseHandle(HANDLE handle);

inline constexpr DWORD MOVEFILE_REPLACE_EXISTING = 1;

PLATFORM_API BOOL CopyFileW(LPCWSTR source, LPCWSTR target, BOOL failIfExists);
// Replaces an existing target in one step: readers see the old file or the new one.
PLATFORM_API BOOL MoveFileExW(LPCWSTR source, LPCWSTR target, DWORD flags);

PLATFORM_API DWORD GetPrivateProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR defaultText,
                                            LPWSTR text, DWORD capacity, LPCWSTR file);
PLATFORM_API BOOL WritePrivateProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR text,
                                             LPCWSTR file);

using HLOCAL = HANDLE;
inline constexpr UINT LMEM_FIXED = 0x00;
inline constexpr UINT LMEM_ZEROINIT = 0x40;
inline constexpr UINT LPTR = LMEM_FIXED | LMEM_ZEROINIT;

// The free function answers null when it succeeds.
PLATFORM_API HLOCAL LocalAlloc(UINT flags, SIZE_T size);
PLATFORM_API HLOCAL LocalFree(HLOCAL block);

// Rounds to the nearest, halves away from zero; -1 for a zero divisor or a result out of range.
PLATFORM_API int MulDiv(int number, int numerator, int denominator);

// Which versions of shared libraries a module asks for. The functions are looked up by name in
// "KERNEL32.DLL", as not every system has them.
inline constexpr DWORD ACTCTX_FLAG_RESOURCE_NAME_VALID = 0x8;
struct ACTCTXW {
    ULONG cbSize;
    DWORD dwFlags;
    LPCWSTR lpSource;
    USHORT wProcessorArchitecture;
    LANGID wLangId;
    LPCWSTR lpAssemblyDirectory;
    LPCWSTR lpResourceName;
    LPCWSTR lpApplicationName;
    HMODULE hModule;
};
