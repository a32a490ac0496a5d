#include "window/centered_message_box.h"

#include <libloaderapi.h>
#include <winuser.h>

#include "window/thread_value.h"

namespace {

// Of the calling thread, while its message box is being made.
ThreadValue<HHOOK> creationHook;
ThreadValue<WNDPROC> boxProcedure;

// Not through this module's import, which leads back here.
auto findSystemMessageBox() {
    return reinterpret_cast<decltype(&MessageBoxW)>(
        GetProcAddress(LoadLibraryW(u"user32.dll"), "MessageBoxW"));
}

void removeCreationHook() {
    if (const HHOOK hook = creationHook.exchange(nullptr))
        UnhookWindowsHookEx(hook);
}

// Moves the box when it knows its size, and leaves it alone from then on.
LRESULT CALLBACK centerOnce(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const WNDPROC procedure = boxProcedure;
    const LRESULT result = CallWindowProcW(procedure, window, message, wParam, lParam);
    if (message == WM_INITDIALOG) {
        centerWindowOnParent(window);
        SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(procedure));
    }
    return result;
}

// The first window that comes into being is the box.
LRESULT CALLBACK catchBox(int code, WPARAM wParam, LPARAM lParam) {
    const auto* call = reinterpret_cast<const CWPRETSTRUCT*>(lParam);
    if (code < 0 || call->message != WM_NCCREATE)
        return CallNextHookEx(creationHook, code, wParam, lParam);
    removeCreationHook();
    boxProcedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(call->hwnd, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(centerOnce)));
    return 0;
}

}  // namespace

int WINAPI messageBoxCentered(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
    static const auto systemMessageBox = findSystemMessageBox();
    if (!creationHook)
        creationHook =
            SetWindowsHookExW(WH_CALLWNDPROCRET, catchBox, nullptr, GetCurrentThreadId());
    const int answer = systemMessageBox(owner, text, caption, type);
    // Still there when no box could be shown.
    removeCreationHook();
    return answer;
}

void centerWindowOnParent(HWND window) {
    const HWND parent = GetParent(window);
    RECT inner;
    RECT outer;
    if (!parent || !GetWindowRect(window, &inner) || !GetWindowRect(parent, &outer))
        return;
    SetWindowPos(window, nullptr, (outer.left + outer.right - (inner.right - inner.left)) / 2,
                 (outer.top + outer.bottom - (inner.bottom - inner.top)) / 2, 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER);
}
