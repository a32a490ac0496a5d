// Themes of controls.
#pragma once

#include <windef.h>

DECLARE_HANDLE(HTHEME);

enum THEMESIZE { TS_MIN, TS_TRUE, TS_DRAW };
struct MARGINS {
    int cxLeftWidth;
    int cxRightWidth;
    int cyTopHeight;
    int cyBottomHeight;
};

PLATFORM_API BOOL IsThemeActive();
PLATFORM_API HTHEME OpenThemeData(HWND window, LPCWSTR classes);
PLATFORM_API HRESULT CloseThemeData(HTHEME theme);
PLATFORM_API HRESULT DrawThemeBackground(HTHEME theme, HDC context, int part, int state,
                                         const RECT* rectangle, const RECT* clip);
PLATFORM_API HRESULT GetThemePartSize(HTHEME theme, HDC context, int part, int state,
                                      const RECT* rectangle, THEMESIZE kind, SIZE* size);
PLATFORM_API HRESULT GetThemeMargins(HTHEME theme, HDC context, int part, int state, int property,
                                     const RECT* rectangle, MARGINS* margins);
PLATFORM_API HRESULT SetWindowTheme(HWND window, LPCWSTR application, LPCWSTR classes);

inline constexpr DWORD ETDT_ENABLE = 0x2;
inline constexpr DWORD ETDT_USETABTEXTURE = 0x4;
inline constexpr DWORD ETDT_ENABLETAB = ETDT_ENABLE | ETDT_USETABTEXTURE;
PLATFORM_API HRESULT EnableThemeDialogTexture(HWND dialog, DWORD flags);
