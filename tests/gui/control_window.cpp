/*
 * Hosts controls under test in a real dialog built from a template in memory. The dialog procedure
 * finds its object through DWLP_USER and passes messages on to the root container, which answers
 * for its controls.
 */
#include "gui/control_window.h"

#include <platform/person.h>

#include "support/dialog_description.h"

ControlWindow::ControlWindow(bool visible) {
    const DialogDescription description{
        {WS_POPUP | WS_CAPTION | DS_SETFONT, WS_EX_CONTROLPARENT, 0, 0, 0, 400, 246}};
    window_ = CreateDialogIndirectParamW(nullptr, &description.header, nullptr, procedure,
                                         reinterpret_cast<LPARAM>(this));
    root_ = GuiContainer::create(u"root", window_);
    if (visible)
        ShowWindow(window_, SW_SHOWNORMAL);
}

ControlWindow::~ControlWindow() {
    clear();
    DestroyWindow(window_);
}

void ControlWindow::show(const std::shared_ptr<GuiComponent>& component) {
    root_->addChild(component);
    component->refreshText();
}

void ControlWindow::settle() {
    platform::letWindowsWork();
    SendMessageW(window_, WM_NULL, 0, 0);
    platform::letWindowsWork();
}

INT_PTR CALLBACK ControlWindow::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLongPtrW(window, DWLP_USER, lParam);
        return TRUE;
    }
    const auto* self = reinterpret_cast<ControlWindow*>(GetWindowLongPtrW(window, DWLP_USER));
    // This copy keeps the container alive if handling the message leads to clear(). It is null for
    // messages that arrive before the constructor has set root_.
    const std::shared_ptr<GuiContainer> root = self ? self->root_ : nullptr;
    LRESULT result = 0;
    if (!root || !root->handleParentMessage(window, message, wParam, lParam, result))
        return FALSE;
    // A dialog procedure returns the brush for this message directly; other results go through
    // DWLP_MSGRESULT.
    if (message == WM_CTLCOLORSTATIC)
        return result;
    SetWindowLongPtrW(window, DWLP_MSGRESULT, result);
    return TRUE;
}
