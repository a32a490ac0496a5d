#pragma once

#include <windef.h>

namespace platform {

// Sets the thread's last error; always FALSE.
BOOL failWith(DWORD code);

}  // namespace platform
