#pragma once

#include <windef.h>

#include <memory>

#include "window/gui_container.h"

// A dialog that serves its controls as a screen does.
class ControlWindow {
public:
    explicit ControlWindow(bool visible = true);
    ~ControlWindow();
    ControlWindow(const ControlWindow&) = delete;
    ControlWindow& operator=(const ControlWindow&) = delete;
    operator HWND() const { return window_; }

    // From here on the control is in the window.
    void show(const std::shared_ptr<GuiComponent>& component);
    void clear() { root_.reset(); }
    // Lets everything happen that waits for the window's next message.
    void settle();

private:
    static INT_PTR CALLBACK procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    HWND window_;
    std::shared_ptr<GuiContainer> root_;
};
