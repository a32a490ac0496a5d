#include "coordinator/control_window.h"

#include <commctrl.h>
#include <platform/person.h>

#include "window/window_object.h"

ControlWindow::ControlWindow()
    : window_(CreateWindowExW(WS_EX_CONTROLPARENT, WC_STATICW, u"Controls", WS_POPUP | WS_VISIBLE,
                              0, 0, 600, 400, nullptr, nullptr, nullptr, nullptr)),
      originalProcedure_(
          SetWindowLongPtrW(window_, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(windowProcedure))) {
    setWindowObject(window_, this);
}

ControlWindow::~ControlWindow() {
    clear();
    DestroyWindow(window_);
}

void ControlWindow::show(const std::shared_ptr<GuiComponent>& component) {
    components_.push_back(component);
    component->refreshText();
}

void ControlWindow::settle() {
    platform::letWindowsWork();
    SendMessageW(window_, WM_NULL, 0, 0);
    platform::letWindowsWork();
}

LRESULT CALLBACK ControlWindow::windowProcedure(HWND window, UINT message, WPARAM wParam,
                                                LPARAM lParam) {
    auto* const self = getWindowObject<ControlWindow>(window);
    if (!self)
        return DefWindowProcW(window, message, wParam, lParam);
    LRESULT result = 0;
    for (const std::shared_ptr<GuiComponent>& component : std::vector(self->components_)) {
        if (component->handleParentMessage(window, message, wParam, lParam, result))
            return result;
    }
    return CallWindowProcW(reinterpret_cast<WNDPROC>(self->originalProcedure_), window, message,
                           wParam, lParam);
}
