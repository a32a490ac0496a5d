// The desktop's colours, for those who need them to see.
#pragma once

#include <QPalette>

namespace platform {

QPalette desktopPalette();
// Whether the colours are dark or differ strongly.
bool isForContrast(const QPalette& colours);

}  // namespace platform
