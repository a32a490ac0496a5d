// Help files.
#pragma once

#include <windef.h>

// Shows a help file's topic through one call and command.
inline constexpr UINT HH_DISPLAY_TOPIC = 0x0000;
PLATFORM_API HWND HtmlHelpW(HWND owner, LPCWSTR file, UINT command, DWORD_PTR data);
