// The modules of other processes; "psapi.dll" exports these.
#pragma once

#include <windef.h>

PLATFORM_API BOOL EnumProcessModules(HANDLE process, HMODULE* modules, DWORD size, LPDWORD needed);
PLATFORM_API DWORD GetModuleBaseNameW(HANDLE process, HMODULE module, LPWSTR name, DWORD size);
