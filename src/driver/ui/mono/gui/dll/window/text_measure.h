// Texts in the font of a window.
#pragma once

#include <windef.h>

#include <string>

// In pixels. `multiline` takes each line for itself; empty ones have no height.
SIZE measureTextExtent(const std::u16string& text, HWND window, bool multiline);
// Breaks lines at blanks, and words that are wider than a whole line.
std::u16string wrapTextToWidth(std::u16string text, LONG width, HWND window);
