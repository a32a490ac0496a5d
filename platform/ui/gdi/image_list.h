// The pictures beside a control's items.
#pragma once

#include <commctrl.h>

#include <QIcon>

namespace platform {

// Empty when the list or the picture doesn't exist.
QIcon iconOf(HIMAGELIST list, int index);
// Empty when the list doesn't exist.
QSize iconSizeOf(HIMAGELIST list);

}  // namespace platform
