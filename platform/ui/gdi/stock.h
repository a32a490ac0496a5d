// Objects that the system owns; deleting them does nothing.
#pragma once

#include <wingdi.h>

namespace platform {

HPEN stockPen();
HBRUSH stockBrush();
// Stands for the single pixel that a new context in memory holds.
HBITMAP stockBitmap();
// What dialogs write with when their template names no font.
HFONT dialogFont();

}  // namespace platform
