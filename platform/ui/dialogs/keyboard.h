// How the keyboard works in dialogs: Tab, arrows, access keys, Enter, Escape and F1.
#pragma once

#include <QKeyEvent>

#include "ui/window/window.h"

namespace platform {

// Whether the key was the dialog's and not the control's that has the focus.
bool takeDialogKey(Window& window, const QKeyEvent& event);

// What Enter and Escape do when no control wants them.
void pressDefaultButton(Window& dialog);
void cancelDialog(Window& dialog);

// Asks for help on a control: WM_HELP.
void sendHelp(Window& window, QPoint screenPoint);

// The next control that Tab goes to, round the dialog; null when none takes the focus.
Window* nextTabStop(Window& dialog, const Window* from, bool backwards);
// The next control of the same group.
Window* nextInGroup(Window& from, bool backwards);
// The controls from one with WS_GROUP up to the next.
std::vector<Window*> groupOf(const Window& window);

}  // namespace platform
