// Path helpers. Buffers that are changed take MAX_PATH characters.
#pragma once

#include <windef.h>

PLATFORM_API BOOL PathAppendW(LPWSTR path, LPCWSTR more);
// An absolute second part wins. Null when the result doesn't fit.
PLATFORM_API LPWSTR PathCombineW(LPWSTR result, LPCWSTR folder, LPCWSTR file);
PLATFORM_API BOOL PathStripToRootW(LPWSTR path);
PLATFORM_API BOOL PathFileExistsW(LPCWSTR path);
// FILE_ATTRIBUTE_DIRECTORY for a folder, else FALSE.
PLATFORM_API BOOL PathIsDirectoryW(LPCWSTR path);
// "*" and "?", without regard to case; several patterns are parted by ";".
PLATFORM_API BOOL PathMatchSpecW(LPCWSTR file, LPCWSTR patterns);
