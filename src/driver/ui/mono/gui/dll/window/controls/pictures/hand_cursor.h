#pragma once

#include <winuser.h>

// The pointer tells that a click does something.
inline void showHandCursor() {
    SetCursor(LoadCursorW(nullptr, IDC_HAND));
}
