// The system's functions over a dialog's controls.
#include <winbase.h>

#include "ui/dialogs/dialog.h"
#include "ui/gdi/surface.h"

using namespace platform;

// Null both for an unknown dialog and for an id that no child has.
HWND GetDlgItem(HWND dialog, int id) {
    const Window* window = Window::find(dialog);
    const Window* item = window ? window->childWithId(static_cast<UINT_PTR>(id)) : nullptr;
    return item ? item->handle : nullptr;
}

BOOL MapDialogRect(HWND dialog, RECT* rectangle) {
    const Window* window = Window::find(dialog);
    if (!window)
        return FALSE;
    // A horizontal unit is a quarter of the width measured for the window's font, a vertical one
    // an eighth of its height. With a width of 6, a left of 8 becomes 8 * 6 / 4 = 12.
    const QSize units = dialogUnits(fontOf(window->font));
    rectangle->left = MulDiv(rectangle->left, units.width(), 4);
    rectangle->right = MulDiv(rectangle->right, units.width(), 4);
    rectangle->top = MulDiv(rectangle->top, units.height(), 8);
    rectangle->bottom = MulDiv(rectangle->bottom, units.height(), 8);
    return TRUE;
}
