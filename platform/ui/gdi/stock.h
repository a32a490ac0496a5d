// Objects that the system owns; deleting them does nothing.
#pragma once

#include <wingdi.h>

namespace platform {

HPEN stockPen();
HBRUSH stockBrush();
// Stands for the single pixel that a new context in memory holds.
HBITMAP stockBitmap();
// A font's height on this screen, from twentieths of a point.
LONG fontHeight(int twips);
// From pixels of a screen with 96 dots per inch.
int scaledToScreen(int pixels);
// What dialogs write with when their template names no font.
HFONT dialogFont();

}  // namespace platform
