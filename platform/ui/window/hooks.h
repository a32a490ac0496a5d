// Functions that see the messages of a thread's windows.
#pragma once

#include <winuser.h>

#include <functional>

namespace platform {

// After a window procedure returned.
void callProcedureHooks(const CWPRETSTRUCT& message);
// Before a mouse message is sent. Answers whether it shall be dropped.
bool callMouseHooks(UINT message, const MOUSEHOOKSTRUCTEX& record);
void removeHooks(const std::function<bool(const void*)>& isGone);

}  // namespace platform
