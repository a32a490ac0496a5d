#include "ui/dialogs/toolkit_dialog.h"

#include "ui/gdi/surface.h"
#include "ui/window/loop.h"

namespace platform {

bool useDialog(const WindowClass& dialogClass, HWND owner,
               const std::function<void(Control&)>& function) {
    const HWND handle = CreateWindowExW(0, dialogClass.name, nullptr, WS_POPUP | WS_CAPTION, 0, 0,
                                        0, 0, owner, nullptr, nullptr, nullptr);
    const Window* window = handle ? Window::find(handle) : nullptr;
    if (!window)
        return false;
    function(*window->control);
    DestroyWindow(handle);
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
    QObject::disconnect(connection);
    return dialog.result() == QDialog::Accepted;
}

}  // namespace platform
