// A module that leaves its functions with windows.
#include <processthreadsapi.h>
#include <winuser.h>

namespace {

WNDPROC previous;

LRESULT CALLBACK passOn(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return CallWindowProcW(previous, window, message, wParam, lParam);
}

INT_PTR CALLBACK refuse(HWND, UINT, WPARAM, LPARAM) {
    return FALSE;
}

LRESULT CALLBACK passHook(int code, WPARAM wParam, LPARAM lParam) {
    return CallNextHookEx(nullptr, code, wParam, lParam);
}

}  // namespace

MODULE_EXPORT void useWindow(HWND dialog, HWND control) {
    previous = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(control, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&passOn)));
    SetWindowLongPtrW(dialog, DWLP_DLGPROC, reinterpret_cast<LONG_PTR>(&refuse));
    SetWindowsHookExW(WH_MOUSE, passHook, nullptr, GetCurrentThreadId());
    SetWindowsHookExW(WH_CALLWNDPROCRET, passHook, nullptr, GetCurrentThreadId());
}
