// Memory pages and what may be done with them.
#pragma once

#include <windef.h>

inline constexpr DWORD PAGE_NOACCESS = 0x01;
inline constexpr DWORD PAGE_READONLY = 0x02;
inline constexpr DWORD PAGE_READWRITE = 0x04;
inline constexpr DWORD PAGE_EXECUTE_READ = 0x20;
inline constexpr DWORD PAGE_EXECUTE_READWRITE = 0x40;

// Changes whole pages; `previous` receives the protection of the first one.
PLATFORM_API BOOL VirtualProtect(LPVOID address, SIZE_T size, DWORD protection, DWORD* previous);
// Into the calling process alone.
PLATFORM_API BOOL WriteProcessMemory(HANDLE process, LPVOID address, LPCVOID data, SIZE_T size,
                                     SIZE_T* written);
