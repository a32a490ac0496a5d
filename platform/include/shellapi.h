// Starting what belongs to a document.
#pragma once

#include <windef.h>

PLATFORM_API HINSTANCE ShellExecuteW(HWND owner, LPCWSTR operation, LPCWSTR file, LPCWSTR arguments,
                                     LPCWSTR folder, INT show);
