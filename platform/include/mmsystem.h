// Playing films through command texts.
#pragma once

#include <windef.h>

using MCIERROR = DWORD;
PLATFORM_API MCIERROR mciSendStringW(LPCWSTR command, LPWSTR answer, UINT answerLength,
                                     HWND callback);
