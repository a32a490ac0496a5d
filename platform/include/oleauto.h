// Texts and values whose ownership passes between components.
#pragma once

#include <windef.h>

// Its length stands before the first character.
using BSTR = WCHAR*;

PLATFORM_API BSTR SysAllocString(LPCWSTR text);
PLATFORM_API void SysFreeString(BSTR text);

inline constexpr USHORT VT_EMPTY = 0;
inline constexpr USHORT VT_NULL = 1;
inline constexpr USHORT VT_I4 = 3;
inline constexpr USHORT VT_BSTR = 8;

using VARIANT_BOOL = SHORT;
inline constexpr VARIANT_BOOL VARIANT_TRUE = -1;
inline constexpr VARIANT_BOOL VARIANT_FALSE = 0;

struct VARIANT {
    USHORT vt;
    union {
        LONG lVal;
        BSTR bstrVal;
    };
};
