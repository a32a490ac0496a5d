// Which window has the keyboard.
#pragma once

#include <qnamespace.h>

#include "ui/window/window.h"

namespace platform {

// Sends WM_KILLFOCUS and WM_SETFOCUS. The reason decides whether the focus is drawn. Null takes the
// keyboard from all.
void moveFocus(Window* window, Qt::FocusReason reason = Qt::OtherFocusReason);
Window* focusedWindow();
// Before a window dies.
void forgetFocus(const Window& window);
// The toolkit moved the focus by itself: by a click, or with the desktop's active window.
void focusArrived(Window& window);
void focusLeft(const Window& window, Qt::FocusReason reason);

}  // namespace platform
