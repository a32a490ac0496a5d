// Property sheets and their pages.
#pragma once

#include <winuser.h>

DECLARE_HANDLE(HPROPSHEETPAGE);

struct PROPSHEETPAGEW;
using LPFNPSPCALLBACKW = UINT(CALLBACK*)(HWND window, UINT message, PROPSHEETPAGEW* page);

inline constexpr DWORD PSP_DLGINDIRECT = 0x0001;
inline constexpr DWORD PSP_USETITLE = 0x0008;
inline constexpr DWORD PSP_HASHELP = 0x0020;
inline constexpr DWORD PSP_USEFUSIONCONTEXT = 0x4000;
struct PROPSHEETPAGEW {
    DWORD dwSize;
    DWORD dwFlags;
    HINSTANCE hInstance;
    union {
        LPCWSTR pszTemplate;
        LPCDLGTEMPLATEW pResource;
    };
    union {
        HICON hIcon;
        LPCWSTR pszIcon;
    };
    LPCWSTR pszTitle;
    DLGPROC pfnDlgProc;
    LPARAM lParam;
    LPFNPSPCALLBACKW pfnCallback;
    UINT* pcRefParent;
    LPCWSTR pszHeaderTitle;
    LPCWSTR pszHeaderSubTitle;
    HANDLE hActCtx;
};
using LPCPROPSHEETPAGEW = const PROPSHEETPAGEW*;

using PFNPROPSHEETCALLBACK = int(CALLBACK*)(HWND sheet, UINT message, LPARAM parameter);

inline constexpr DWORD PSH_PROPTITLE = 0x0001;
inline constexpr DWORD PSH_PROPSHEETPAGE = 0x0008;
inline constexpr DWORD PSH_NOAPPLYNOW = 0x0080;
inline constexpr DWORD PSH_HASHELP = 0x0200;
inline constexpr DWORD PSH_RTLREADING = 0x0800;
inline constexpr DWORD PSH_NOCONTEXTHELP = 0x02000000;
struct PROPSHEETHEADERW {
    DWORD dwSize;
    DWORD dwFlags;
    HWND hwndParent;
    HINSTANCE hInstance;
    union {
        HICON hIcon;
        LPCWSTR pszIcon;
    };
    LPCWSTR pszCaption;
    UINT nPages;
    UINT nStartPage;
    union {
        LPCPROPSHEETPAGEW ppsp;
        HPROPSHEETPAGE* phpage;
    };
    PFNPROPSHEETCALLBACK pfnCallback;
};
using LPCPROPSHEETHEADERW = const PROPSHEETHEADERW*;

PLATFORM_API HPROPSHEETPAGE CreatePropertySheetPageW(LPCPROPSHEETPAGEW page);
// For pages that never came into a sheet; a sheet destroys its own.
PLATFORM_API BOOL DestroyPropertySheetPage(HPROPSHEETPAGE page);
// 1 when the user took the settings over, 0 when not, negative after a failure.
PLATFORM_API INT_PTR PropertySheetW(LPCPROPSHEETHEADERW header);

// What a sheet tells its pages, with WM_NOTIFY.
struct PSHNOTIFY {
    NMHDR hdr;
    LPARAM lParam;  // PSN_APPLY: whether OK was pressed
};
inline constexpr UINT PSN_SETACTIVE = static_cast<UINT>(-200);
inline constexpr UINT PSN_KILLACTIVE = static_cast<UINT>(-201);
inline constexpr UINT PSN_APPLY = static_cast<UINT>(-202);
inline constexpr UINT PSN_RESET = static_cast<UINT>(-203);
inline constexpr UINT PSN_HELP = static_cast<UINT>(-205);
inline constexpr LONG_PTR PSNRET_NOERROR = 0;
inline constexpr LONG_PTR PSNRET_INVALID = 1;
inline constexpr LONG_PTR PSNRET_INVALID_NOCHANGEPAGE = 2;

// What pages tell their sheet.
inline constexpr UINT PSM_SETCURSEL = WM_USER + 101;
inline constexpr UINT PSM_CHANGED = WM_USER + 104;
inline constexpr UINT PSM_UNCHANGED = WM_USER + 109;
inline constexpr UINT PSM_APPLY = WM_USER + 110;
inline constexpr UINT PSM_GETTABCONTROL = WM_USER + 116;
inline constexpr UINT PSM_GETCURRENTPAGEHWND = WM_USER + 118;
