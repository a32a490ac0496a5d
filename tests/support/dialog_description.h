#pragma once

#include <winuser.h>

// A dialog's template without controls, in the font of the driver's screens. A unit is 1.5 pixels
// wide and 1.625 high.
struct DialogDescription {
    DLGTEMPLATE header;
    WORD menu = 0;
    WORD windowClass = 0;
    WORD title = 0;
    WORD pointSize = 8;
    WCHAR face[7] = u"Tahoma";
};
