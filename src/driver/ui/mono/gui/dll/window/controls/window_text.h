#pragma once

#include <windef.h>

#include <string>

// Empty for a window that is gone, too.
std::u16string getWindowText(HWND window);
