// Modules and their exports.
#pragma once

#include <windef.h>

// Reasons with which a module's DllMain is called.
inline constexpr DWORD DLL_PROCESS_DETACH = 0;
inline constexpr DWORD DLL_PROCESS_ATTACH = 1;
inline constexpr DWORD DLL_THREAD_ATTACH = 2;
inline constexpr DWORD DLL_THREAD_DETACH = 3;

inline constexpr DWORD LOAD_WITH_ALTERED_SEARCH_PATH = 8;

// A bare name is looked for in the calling module's folder and in the system folder.
PLATFORM_API HMODULE LoadLibraryW(LPCWSTR name);
PLATFORM_API HMODULE LoadLibraryExW(LPCWSTR name, HANDLE file, DWORD flags);
PLATFORM_API BOOL FreeLibrary(HMODULE module);
PLATFORM_API FARPROC GetProcAddress(HMODULE module, LPCSTR name);
// The handle of a module that is loaded already, without counting; null names the program.
PLATFORM_API HMODULE GetModuleHandleW(LPCWSTR name);
// Null names the program.
PLATFORM_API DWORD GetModuleFileNameW(HMODULE module, LPWSTR path, DWORD size);
