#pragma once

#include <winuser.h>

// What the platform's base calls for MessageBoxW; it knows this library by this name alone. 0 when
// no window can be shown.
PLATFORM_API int showMessageBox(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type);
