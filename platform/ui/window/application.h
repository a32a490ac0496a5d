// The thread that has the windows, and the toolkit behind them.
#pragma once

#include <functional>

namespace platform {

// Makes the calling thread the one that has the windows, and starts the toolkit. Fails, with the
// last error set, while another thread has windows and when there is no display.
bool startWindows();
// Whether the calling thread has the windows.
bool hasWindows();
// Lets go of the toolkit, so that another thread can have windows. Only when none is left, and no
// call of the toolkit's is running.
void endWindows();

// Runs the function on the thread that has the windows and waits for it. False when there is none.
bool runOnWindowThread(const std::function<void()>& function);

}  // namespace platform
