// The line that leads from a small picture beside a tray into the tray's square.
#pragma once

#include <windef.h>

#include "shortcut/pictures/machine_image/machine_parts.h"

struct TrayPointer {
    // At the edge of the picture, and inside the square.
    POINT start;
    POINT tip;
};

// `picture` and `square` are in the same pixels. Without a side, the line ends on the one that
// faces the picture.
TrayPointer makeTrayPointer(const RECT& picture, const RECT& square, std::optional<TraySide> side);
