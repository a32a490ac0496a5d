// Waiting for input, and messages that wait for their turn.
#pragma once

#include <winuser.h>

#include <QEventLoop>

namespace platform {

// Lets a dialog's windows work until it ends. Other windows go on, too.
class ModalLoop {
public:
    // The window that it waits for, when there is one.
    explicit ModalLoop(HWND window = nullptr);
    ~ModalLoop();
    ModalLoop(const ModalLoop&) = delete;
    ModalLoop& operator=(const ModalLoop&) = delete;

    void run() { loop_.exec(); }
    void end() { loop_.exit(); }

private:
    QEventLoop loop_;
    QMetaObject::Connection cleaning_;
};

// Deletes what died, and lets go of the toolkit when no window is left. For the end of functions
// that programs call.
void cleanUpWindows();

}  // namespace platform
