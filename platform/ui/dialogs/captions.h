#pragma once

#include <winuser.h>

namespace platform {

// What the system writes on its own buttons, in the user's language: IDOK, IDCANCEL and their like.
LPCWSTR captionOf(int button);
// The sheets' "Apply" has no number of its own.
inline constexpr int applyCaption = 0;

}  // namespace platform
