// What screen readers call the controls.
#pragma once

#include "ui/window/window.h"

namespace platform {

// Of a control that shows no text of its own: that of the label before it, else its window's, else
// the title above all. The name may change with the label, so it is given when the keyboard comes.
void giveSpokenName(Window& window);

// Readers look around without moving the keyboard, too: while one is at work, all that is shown
// gets its name. Called once for each application.
void nameControlsForReaders();
// Something was shown or has another text, so names may differ. They are given when all is in
// place.
void renewSpokenNames();

}  // namespace platform
