// The common property sheet: a sheet whose pages come from several makers, and its tree of options.
#pragma once

#include <prsht.h>
#include <windef.h>

// What a maker asks of the sheet.
using PFNCOMPROPSHEET = LONG_PTR(CALLBACK*)(HANDLE sheet, UINT function, LPARAM parameter1,
                                            LPARAM parameter2);
inline constexpr UINT CPSFUNC_ADD_HPROPSHEETPAGE = 0;
inline constexpr UINT CPSFUNC_ADD_PROPSHEETPAGEW = 1;
inline constexpr UINT CPSFUNC_ADD_PCOMPROPSHEETUIW = 3;
inline constexpr UINT CPSFUNC_ADD_PFNPROPSHEETUIW = 5;
inline constexpr UINT CPSFUNC_SET_HSTARTPAGE = 7;
inline constexpr UINT CPSFUNC_GET_PAGECOUNT = 8;
inline constexpr UINT CPSFUNC_SET_RESULT = 9;

inline constexpr LONG_PTR CPSUI_CANCEL = 0;
inline constexpr LONG_PTR CPSUI_OK = 1;

// What the sheet asks of a maker.
struct PROPSHEETUI_INFO {
    WORD cbSize;
    WORD Version;
    WORD Flags;
    WORD Reason;
    HANDLE hComPropSheet;
    PFNCOMPROPSHEET pfnComPropSheet;
    LPARAM lParamInit;
    ULONG_PTR UserData;
    ULONG_PTR Result;
};
using PPROPSHEETUI_INFO = PROPSHEETUI_INFO*;
inline constexpr WORD PROPSHEETUI_INFO_VERSION = 0x0100;

inline constexpr WORD PROPSHEETUI_REASON_INIT = 0;
inline constexpr WORD PROPSHEETUI_REASON_GET_INFO_HEADER = 1;
inline constexpr WORD PROPSHEETUI_REASON_DESTROY = 2;
inline constexpr WORD PROPSHEETUI_REASON_SET_RESULT = 3;
inline constexpr WORD PROPSHEETUI_REASON_GET_ICON = 4;
inline constexpr WORD PROPSHEETUI_REASON_BEFORE_INIT = 5;

using PFNPROPSHEETUI = LONG(CALLBACK*)(PROPSHEETUI_INFO* info, LPARAM parameter);

// Lets the maker put a sheet together and shows it. The result is what makers set: CPSUI_OK and its
// like. Answers a negative number when there was no sheet to show.
PLATFORM_API LONG CommonPropertySheetUIW(HWND owner, PFNPROPSHEETUI maker, LPARAM parameter,
                                         LPDWORD result);

struct PROPSHEETUI_INFO_HEADER {
    WORD cbSize;
    WORD Flags;
    LPWSTR pTitle;
    HWND hWndParent;
    HINSTANCE hInst;
    union {
        HICON hIcon;
        ULONG_PTR IconID;
    };
};

// One choice of an option.
struct OPTPARAM {
    WORD cbSize;
    BYTE Flags;
    BYTE Style;
    LPWSTR pData;
    ULONG_PTR IconID;
    LPARAM lParam;
    ULONG_PTR dwReserved[2];
};
using POPTPARAM = OPTPARAM*;
inline constexpr BYTE OPTPF_HIDE = 1;
inline constexpr BYTE OPTPF_DISABLED = 2;
inline constexpr BYTE OPTPF_OVERLAY_WARNING_ICON = 8;

// The control that shows an option, and its choices.
struct OPTTYPE {
    WORD cbSize;
    BYTE Type;
    BYTE Flags;
    WORD Count;
    WORD BegCtrlID;
    POPTPARAM pOptParam;
    WORD Style;
    WORD wReserved[3];
    ULONG_PTR dwReserved[3];
};
using POPTTYPE = OPTTYPE*;
inline constexpr BYTE TVOT_UDARROW = 2;
inline constexpr BYTE TVOT_LISTBOX = 5;
inline constexpr BYTE TVOT_EDITBOX = 7;

struct EXTCHKBOX;
struct OIEXT;

// An option, a line of the tree.
struct OPTITEM {
    WORD cbSize;
    BYTE Level;
    BYTE DlgPageIdx;
    DWORD Flags;
    ULONG_PTR UserData;
    LPWSTR pName;
    union {
        LONG Sel;
        LPWSTR pSel;
    };
    EXTCHKBOX* pExtChkBox;
    POPTTYPE pOptType;
    DWORD HelpIndex;
    BYTE DMPubID;
    BYTE UserItemID;
    WORD wReserved;
    OIEXT* pOIExt;
    ULONG_PTR dwReserved[3];
};
using POPTITEM = OPTITEM*;
inline constexpr DWORD OPTIF_HIDE = 0x2;
inline constexpr DWORD OPTIF_CALLBACK = 0x4;
inline constexpr DWORD OPTIF_CHANGED = 0x8;
inline constexpr DWORD OPTIF_DISABLED = 0x20;
inline constexpr DWORD OPTIF_OVERLAY_WARNING_ICON = 0x1000;
inline constexpr DWORD OPTIF_OVERLAY_STOP_ICON = 0x2000;

// Tells the options' owner what the user did.
struct CPSUICBPARAM {
    WORD cbSize;
    WORD Reason;
    HWND hDlg;
    POPTITEM pOptItem;
    WORD cOptItem;
    WORD Flags;
    POPTITEM pCurItem;
    union {
        LONG OldSel;
        LPWSTR pOldSel;
    };
    ULONG_PTR UserData;
    ULONG_PTR Result;
};
using _CPSUICALLBACK = LONG(CALLBACK*)(CPSUICBPARAM* parameter);
inline constexpr WORD CPSUICB_REASON_SEL_CHANGED = 0;
inline constexpr WORD CPSUICB_REASON_APPLYNOW = 6;

inline constexpr LONG CPSUICB_ACTION_NONE = 0;
inline constexpr LONG CPSUICB_ACTION_OPTIF_CHANGED = 1;

struct DLGPAGE;

struct COMPROPSHEETUI {
    WORD cbSize;
    WORD Flags;
    HINSTANCE hInstCaller;
    LPWSTR pCallerName;
    ULONG_PTR UserData;
    LPWSTR pHelpFile;
    _CPSUICALLBACK pfnCallBack;
    POPTITEM pOptItem;
    DLGPAGE* pDlgPage;
    WORD cOptItem;
    WORD cDlgPage;
    ULONG_PTR IconID;
    LPWSTR pOptItemName;
    WORD CallerVersion;
    WORD OptItemVersion;
    ULONG_PTR dwReserved[4];
};
inline constexpr WORD CPSUIF_UPDATE_PERMISSION = 1;

// Sheets with ready-made pages, in place of a list of pages.
#define CPSUI_PDLGPAGE_ADVDOCPROP (reinterpret_cast<DLGPAGE*>(2))
#define CPSUI_PDLGPAGE_PRINTERPROP (reinterpret_cast<DLGPAGE*>(3))
