// Making dialogs from templates.
#pragma once

#include "ui/dialogs/dialog.h"
#include "ui/dialogs/template.h"

namespace platform {

// Sends WM_INITDIALOG. The dialog isn't shown yet. Null with the last error set.
Dialog* createDialog(const DialogTemplate& source, HINSTANCE instance, HWND owner,
                     DLGPROC procedure, LPARAM parameter, bool isModal = false);
// The template's size in pixels, without a frame.
QSize clientSizeOf(const DialogTemplate& source);

}  // namespace platform
