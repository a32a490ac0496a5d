#pragma once

#include <windows.h>

#include <memory>
#include <vector>

#include "window/gui_component.h"

// A window that serves its controls as a screen does.
class ControlWindow : public BuiltObject {
public:
    ControlWindow();
    ~ControlWindow();
    ControlWindow(const ControlWindow&) = delete;
    ControlWindow& operator=(const ControlWindow&) = delete;
    operator HWND() const { return window_; }

    // From here on the control is in the window.
    void show(const std::shared_ptr<GuiComponent>& component);
    void clear() { components_.clear(); }
    // Lets everything happen that waits for the window's next message.
    void settle();

private:
    static LRESULT CALLBACK windowProcedure(HWND window, UINT message, WPARAM wParam,
                                            LPARAM lParam);

    std::vector<std::shared_ptr<GuiComponent>> components_;
    HWND window_;
    LONG_PTR originalProcedure_;
};
