// The mouse and the keyboard.
#pragma once

#include <QKeyEvent>
#include <QPoint>

#include "ui/window/window.h"

namespace platform {

// The innermost window at a place of the screen that takes clicks. Labels and disabled windows let
// them through.
Window* windowAt(QPoint screenPoint);

// Between the toolkit's keys and the system's codes; 0 for keys that have none.
int virtualKeyOf(const QKeyEvent& event);
Qt::Key toolkitKeyOf(int virtualKey);

}  // namespace platform
