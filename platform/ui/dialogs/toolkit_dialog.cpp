/*
 * Gives the toolkit's own dialogs a window for as long as they are used, and runs them modally.
 * useDialog creates the window, hands its control to the function and destroys it afterwards;
 * runDialog is meant to be called from within that function.
 */
#include "ui/dialogs/toolkit_dialog.h"

#include "ui/gdi/surface.h"
#include "ui/window/loop.h"
#include "ui/window/registry.h"

namespace platform {

Window* openToolkitWindow(const WindowClass& windowClass, HWND owner) {
    CREATESTRUCTW values{};
    values.hwndParent = IsWindow(owner) ? owner : nullptr;
    values.style = static_cast<LONG>(WS_POPUP | WS_CAPTION | WS_SYSMENU);
    return createWindow(windowClass, values);
}

bool useDialog(const WindowClass& dialogClass, HWND owner,
               const std::function<void(Control&)>& function) {
    const Window* window = openToolkitWindow(dialogClass, owner);
    if (!window)
        return false;
    const HWND handle = window->handle;
    function(*window->control);
    DestroyWindow(handle);
    // The owner is looked up only now, since it may have been destroyed while the dialog was open.
    if (Window* before = owner ? Window::find(owner) : nullptr; before && before->isVisible())
        before->topLevel().control->widget().activateWindow();
    return true;
}

bool runDialog(QDialog& dialog, HWND handle) {
    dialog.setFont(fontOf(dialogFont()));
    dialog.setWindowModality(Qt::WindowModal);
    dialog.show();
    ModalLoop loop(handle);
    const auto connection =
        QObject::connect(&dialog, &QDialog::finished, &dialog, [&loop] { loop.end(); });
    loop.run();
    // The lambda refers to the local loop, so it mustn't stay connected after the return.
    QObject::disconnect(connection);
    return dialog.result() == QDialog::Accepted;
}

}  // namespace platform
