// Controls have no visual styles to ask for: the widgets bring their look with them.
#include <uxtheme.h>
#include <winerror.h>

namespace {

constexpr HRESULT noTheme = HRESULT_FROM_WIN32(ERROR_INVALID_HANDLE);

}  // namespace

BOOL IsThemeActive() {
    return FALSE;
}

HTHEME OpenThemeData(HWND, LPCWSTR) {
    return nullptr;
}

HRESULT CloseThemeData(HTHEME) {
    return noTheme;
}

HRESULT DrawThemeBackground(HTHEME, HDC, int, int, const RECT*, const RECT*) {
    return noTheme;
}

HRESULT GetThemePartSize(HTHEME, HDC, int, int, const RECT*, THEMESIZE, SIZE*) {
    return noTheme;
}

HRESULT GetThemeMargins(HTHEME, HDC, int, int, int, const RECT*, MARGINS*) {
    return noTheme;
}

HRESULT SetWindowTheme(HWND, LPCWSTR, LPCWSTR) {
    return S_OK;
}

HRESULT EnableThemeDialogTexture(HWND, DWORD) {
    return S_OK;
}
