// What screen readers call the controls.
#pragma once

#include "ui/window/window.h"

namespace platform {

// Of a control that shows no text of its own: that of the label before it, else its window's, else
// the title above all. The name may change with the label, so it is given when the keyboard comes.
void giveSpokenName(Window& window);

// Gives the names, too, when a reader looks around without moving the keyboard.
void nameControlsForReaders();

}  // namespace platform
