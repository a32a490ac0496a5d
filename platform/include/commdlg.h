// File dialogs.
#pragma once

#include <winuser.h>

using LPOFNHOOKPROC = UINT_PTR(CALLBACK*)(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);
// Windows conventions govern the fields. lpstrFilter holds pairs of label and pattern, each ending
// in a null, with one more null after the last pair; nFilterIndex counts those pairs from 1.
// nMaxFile counts characters, not bytes.
struct OPENFILENAMEW {
    DWORD lStructSize;
    HWND hwndOwner;
    HINSTANCE hInstance;
    LPCWSTR lpstrFilter;
    LPWSTR lpstrCustomFilter;
    DWORD nMaxCustFilter;
    DWORD nFilterIndex;
    LPWSTR lpstrFile;
    DWORD nMaxFile;
    LPWSTR lpstrFileTitle;
    DWORD nMaxFileTitle;
    LPCWSTR lpstrInitialDir;
    LPCWSTR lpstrTitle;
    DWORD Flags;
    // Index into lpstrFile where the name begins, as nFileExtension is for the extension: for
    // C:\a\b.txt they are 5 and 7.
    WORD nFileOffset;
    WORD nFileExtension;
    LPCWSTR lpstrDefExt;
    LPARAM lCustData;
    LPOFNHOOKPROC lpfnHook;
    LPCWSTR lpTemplateName;
    void* pvReserved;
    DWORD dwReserved;
    DWORD FlagsEx;
};
using LPOPENFILENAMEW = OPENFILENAMEW*;
inline constexpr DWORD OFN_OVERWRITEPROMPT = 0x00000002;
inline constexpr DWORD OFN_HIDEREADONLY = 0x00000004;
inline constexpr DWORD OFN_NOCHANGEDIR = 0x00000008;
inline constexpr DWORD OFN_PATHMUSTEXIST = 0x00000800;
inline constexpr DWORD OFN_FILEMUSTEXIST = 0x00001000;
inline constexpr DWORD OFN_NOREADONLYRETURN = 0x00008000;
// A CommDlgExtendedError code: lpstrFile was too small for the chosen path.
inline constexpr DWORD FNERR_BUFFERTOOSMALL = 0x3003;
PLATFORM_API BOOL GetOpenFileNameW(LPOPENFILENAMEW dialog);
PLATFORM_API BOOL GetSaveFileNameW(LPOPENFILENAMEW dialog);
// Why the last file dialog failed; 0 when the user cancelled it.
PLATFORM_API DWORD CommDlgExtendedError();
