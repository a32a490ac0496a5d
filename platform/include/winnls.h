// Code pages, languages and locales.
#pragma once

#include <windef.h>

inline constexpr UINT CP_ACP = 0;
inline constexpr UINT CP_THREAD_ACP = 3;
inline constexpr UINT CP_UTF8 = 65001;

inline constexpr DWORD MB_ERR_INVALID_CHARS = 0x08;
inline constexpr DWORD WC_ERR_INVALID_CHARS = 0x80;

// A length of -1 takes the text with its closing zero. A capacity of 0 asks for the size.
PLATFORM_API int MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR text, int length,
                                     LPWSTR output, int capacity);
PLATFORM_API int WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR text, int length,
                                     LPSTR output, int capacity, LPCSTR defaultCharacter,
                                     BOOL* usedDefault);

using LCTYPE = DWORD;
inline constexpr LCID LOCALE_USER_DEFAULT = 0x0400;
inline constexpr LCID LOCALE_SYSTEM_DEFAULT = 0x0800;
inline constexpr LCTYPE LOCALE_ICOUNTRY = 0x05;
inline constexpr LCTYPE LOCALE_IMEASURE = 0x0D;
inline constexpr LCTYPE LOCALE_SDECIMAL = 0x0E;
// The answer is a DWORD instead of its text; the capacity still counts characters.
inline constexpr LCTYPE LOCALE_RETURN_NUMBER = 0x20000000;

PLATFORM_API LANGID GetUserDefaultUILanguage();
PLATFORM_API LCID GetUserDefaultLCID();
PLATFORM_API int GetLocaleInfoW(LCID locale, LCTYPE type, LPWSTR text, int capacity);
