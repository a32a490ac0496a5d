// Version resources.
#pragma once

#include <windef.h>

// The resource is read from the file, which isn't loaded. 0 when it has none.
PLATFORM_API DWORD GetFileVersionInfoSizeW(LPCWSTR path, LPDWORD handle);
PLATFORM_API BOOL GetFileVersionInfoW(LPCWSTR path, DWORD handle, DWORD size, LPVOID block);
// The answer points into the block. The length of a text counts its final zero.
PLATFORM_API BOOL VerQueryValueW(LPCVOID block, LPCWSTR name, LPVOID* value, UINT* length);
