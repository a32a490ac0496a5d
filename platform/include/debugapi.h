// Output for an attached debugger.
#pragma once

#include <windef.h>

PLATFORM_API void OutputDebugStringW(LPCWSTR text);
