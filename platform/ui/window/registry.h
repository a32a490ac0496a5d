// Making and destroying windows, behind the system's functions.
#pragma once

#include <functional>

#include "ui/window/window.h"

namespace platform {

// The parent, or owner, lives and belongs to this thread. Nothing is sent yet.
Window* addWindow(const WindowClass& windowClass, const CREATESTRUCTW& values);
// Starts the toolkit when it must, and sends the messages of the beginning. Null with the last
// error set.
Window* createWindow(const WindowClass& windowClass, CREATESTRUCTW values);
// Sends the messages of the end. The window, and those in it and owned by it, are dead then.
void destroyWindow(Window& window);
// From any thread.
bool isLiving(HWND handle);
// Destroyed ones count as long as their widgets aren't deleted.
bool anyWindows();
// From any thread. Windows whose procedures are gone go on with their class's.
void resetProcedures(const std::function<bool(const void*)>& isGone);

}  // namespace platform
