// Texts whose ownership passes between components.
#pragma once

#include <windef.h>

// Its length stands before the first character.
using BSTR = WCHAR*;

PLATFORM_API BSTR SysAllocString(LPCWSTR text);
PLATFORM_API void SysFreeString(BSTR text);
