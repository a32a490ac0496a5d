/*
 * Keeps the one handle that has the keyboard and holds the toolkit's focus in step with it.
 * SetFocus, clicks and the toolkit's own focus events end in moveFocus, which tells the old
 * window, moves the widget's focus and then tells the new window. A handle is stored, not a
 * pointer, so that Window::find decides whether the window still exists.
 */
#include "ui/window/focus.h"

#include <QApplication>
#include <utility>

#include "ui/dialogs/dialog.h"
#include "ui/window/application.h"
#include "ui/window/spoken_names.h"

namespace platform {
namespace {

HWND focused = nullptr;

HWND handleOf(const Window* window) {
    return window ? window->handle : nullptr;
}

}  // namespace

Window* focusedWindow() {
    return focused ? Window::find(focused) : nullptr;
}

void moveFocus(Window* window, Qt::FocusReason reason) {
    const HWND target = handleOf(window);
    if (focused == target)
        return;
    Window* old = focusedWindow();
    // The new handle is stored before anything is sent or moved. So GetFocus gives it within
    // WM_KILLFOCUS, and the FocusIn that setFocus causes comes back through focusArrived to a call
    // that returns at once.
    const HWND from = std::exchange(focused, target);
    if (old)
        old->send(WM_KILLFOCUS, reinterpret_cast<WPARAM>(target));
    // What was told may have moved the focus on, or destroyed the window.
    if (!target && old && old->handle) {
        old->control->widget().clearFocus();
        if (Dialog* dialog = Dialog::of(old->topLevel()))
            dialog->markDefaultButton(nullptr);
    }
    if (!target || focused != target)
        return;
    QWidget& widget = window->control->widget();
    QWidget* topLevel = widget.window();
    // With no active window of this application the desktop's focus is elsewhere, and it isn't
    // taken from there.
    if (QApplication::activeWindow() && !topLevel->isActiveWindow() && topLevel->isVisible())
        topLevel->activateWindow();
    giveSpokenName(*window);
    if (!widget.hasFocus())
        widget.setFocus(reason);
    if (Dialog* dialog = Dialog::of(window->topLevel()))
        dialog->rememberFocus(*window);
    if (focused == target)
        window->send(WM_SETFOCUS, reinterpret_cast<WPARAM>(from));
}

void forgetFocus(const Window& window) {
    if (focused == window.handle)
        focused = nullptr;
}

void focusArrived(Window& window) {
    moveFocus(&window);
}

void focusLeft(const Window& window, Qt::FocusReason reason) {
    // A list or menu that drops down belongs to its control.
    if (focused != window.handle || reason == Qt::PopupFocusReason)
        return;
    // When the focus went to another of these windows, its own FocusIn moves the handle; only a
    // focus outside them clears it.
    if (!Window::of(QApplication::focusWidget()))
        moveFocus(nullptr);
}

}  // namespace platform

using namespace platform;

HWND SetFocus(HWND handle) {
    const HWND before = GetFocus();
    if (!handle) {
        if (hasWindows())
            moveFocus(nullptr);
        return before;
    }
    Window* window = Window::find(handle);
    if (!window || !window->takesInput())
        return nullptr;
    moveFocus(window);
    return before;
}

HWND GetFocus() {
    return handleOf(hasWindows() ? focusedWindow() : nullptr);
}
