// What a window's frame and edges take of its size. The real frame is the desktop's; these sizes
// are what the system tells programs, so that what they compute with them fits together.
#pragma once

#include <winuser.h>

#include <QMargins>

namespace platform {

inline constexpr int captionHeight = 22;
inline constexpr int frameWidth = 3;
inline constexpr int edgeWidth = 2;

QMargins frameMargins(DWORD style, DWORD extendedStyle);

}  // namespace platform
