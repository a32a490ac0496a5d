// Descriptions give sizes in pixels of a reference font; the screen has the font of its dialogs.
#pragma once

#include <windef.h>

#include <string_view>

// Takes the process's font from the first window given; later calls do nothing.
void initDialogBaseUnits(HWND window);

LONG scaleByBaseUnitsX(LONG value);
LONG scaleByBaseUnitsY(LONG value);
// Of the reference font.
LONG pixelsToDialogUnitsX(LONG pixels);
LONG pixelsToDialogUnitsY(LONG pixels);

// In the reference font; a line feed at the end adds no line.
LONG textHeightForLines(std::u16string_view text);
