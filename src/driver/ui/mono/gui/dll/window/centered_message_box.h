// Message boxes in the middle of the window that they belong to.
#pragma once

#include <windef.h>

// As MessageBoxW. The module's own calls of that are led here.
int WINAPI messageBoxCentered(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type);

// Over the window that GetParent names; without one nothing moves.
void centerWindowOnParent(HWND window);
