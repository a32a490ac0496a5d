// Dialogs that the toolkit brings itself. Each is a window like the others, so that programs can
// send to it.
#pragma once

#include <QDialog>
#include <functional>

#include "ui/window/control.h"

namespace platform {

template <class Widget>
class ToolkitDialogOf : public Widget, public Control {
public:
    ToolkitDialogOf(Window& owner, QWidget* parent) : Widget(parent), Control(owner) {}

    QWidget& widget() override { return *this; }
    // It finds its size and place itself.
    void useArea(const QRect&) override {}

protected:
    void passToWidget(QEvent& event) override { Widget::event(&event); }
};

// A window of its own, in front of its owner. Null with the last error set.
Window* openToolkitWindow(const WindowClass& windowClass, HWND owner);

// Makes a window of the class, which is one of the above, lets the function use it, and destroys
// it. False when it can't be made.
bool useDialog(const WindowClass& dialogClass, HWND owner,
               const std::function<void(Control& dialog)>& function);

// Shows the dialog over its owner until it ends; other windows stay usable. Answers whether it was
// accepted.
bool runDialog(QDialog& dialog, HWND handle);

}  // namespace platform
