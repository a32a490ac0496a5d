// The system's functions over windows.
#include <errhandlingapi.h>
#include <winerror.h>

#include <QApplication>
#include <algorithm>

#include "ui/window/application.h"
#include "ui/window/control.h"
#include "ui/window/focus.h"
#include "ui/window/loop.h"
#include "ui/window/registry.h"
#include "ui/window/spoken_names.h"

namespace platform {

Window* createWindow(const WindowClass& windowClass, CREATESTRUCTW values) {
    if (!startWindows())
        return nullptr;
    const auto style = static_cast<DWORD>(values.style);
    if ((style & WS_CHILD || values.hwndParent) && !Window::find(values.hwndParent)) {
        SetLastError(values.hwndParent ? ERROR_INVALID_WINDOW_HANDLE : ERROR_TLW_WITH_WSCHILD);
        cleanUpWindows();
        return nullptr;
    }
    if (values.x == CW_USEDEFAULT)
        values.x = values.y = 0;
    if (values.cx == CW_USEDEFAULT)
        values.cx = values.cy = 0;
    // It becomes visible when it stands in its place.
    values.style = static_cast<LONG>(style & ~WS_VISIBLE);
    Window& window = *addWindow(windowClass, values);
    const HWND handle = window.handle;
    values.style = static_cast<LONG>(style);
    const auto details = reinterpret_cast<LPARAM>(&values);
    if (!window.send(WM_NCCREATE, 0, details) || window.send(WM_CREATE, 0, details) == -1) {
        DestroyWindow(handle);
        return nullptr;
    }
    QWidget& widget = window.control->widget();
    if (window.isRightToLeft() && !(window.isChild() && window.parent->isRightToLeft()))
        widget.setLayoutDirection(Qt::RightToLeft);
    if (style & WS_DISABLED)
        widget.setEnabled(false);
    window.setPlace({values.x, values.y, std::max(values.cx, 0), std::max(values.cy, 0)});
    if (style & WS_VISIBLE && window.handle)
        ShowWindow(handle, SW_SHOWNA);
    else
        // Else the toolkit would show it together with its parent.
        widget.hide();
    return window.handle ? &window : nullptr;
}

}  // namespace platform

using namespace platform;

namespace {

HWND handleOf(const Window* window) {
    return window ? window->handle : nullptr;
}

template <class Value>
Value failWith(DWORD error) {
    SetLastError(error);
    return {};
}

void changeStyle(Window& window, DWORD style) {
    const DWORD changed = std::exchange(window.style, style) ^ style;
    if (changed)
        window.control->styleChanged(changed);
}

void changeExtendedStyle(Window& window, DWORD style) {
    const DWORD changed = std::exchange(window.extendedStyle, style) ^ style;
    if (changed & WS_EX_LAYOUTRTL)
        window.control->widget().setLayoutDirection(window.isRightToLeft() ? Qt::RightToLeft
                                                                           : Qt::LeftToRight);
}

// A window's procedure is answered at once, the others' windows at their own time.
LRESULT sendFromOutside(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!isLiving(handle))
        return failWith<LRESULT>(ERROR_INVALID_WINDOW_HANDLE);
    LRESULT result = 0;
    runOnWindowThread([&] { result = SendMessageW(handle, message, wParam, lParam); });
    return result;
}

}  // namespace

HWND CreateWindowExW(DWORD extendedStyle, LPCWSTR className, LPCWSTR text, DWORD style, int x,
                     int y, int width, int height, HWND parent, HMENU menuOrId, HINSTANCE instance,
                     LPVOID parameter) {
    const WindowClass* windowClass =
        IS_INTRESOURCE(className) ? nullptr : WindowClass::find(className);
    if (!windowClass)
        return failWith<HWND>(ERROR_CANNOT_FIND_WND_CLASS);
    return handleOf(
        createWindow(*windowClass, {parameter, instance, menuOrId, parent, height, width, y, x,
                                    static_cast<LONG>(style), text, className, extendedStyle}));
}

BOOL DestroyWindow(HWND handle) {
    Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    destroyWindow(*window);
    cleanUpWindows();
    return TRUE;
}

BOOL IsWindow(HWND handle) {
    return isLiving(handle);
}

int GetClassNameW(HWND handle, LPWSTR name, int capacity) {
    const Window* window = Window::find(handle);
    if (!window || capacity <= 0)
        return 0;
    const std::u16string_view text = window->windowClass.name;
    const auto length = std::min<std::size_t>(text.size(), static_cast<std::size_t>(capacity) - 1);
    *std::copy_n(text.begin(), length, name) = 0;
    return static_cast<int>(length);
}

LRESULT SendMessageW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    if (!hasWindows())
        return sendFromOutside(handle, message, wParam, lParam);
    Window* window = Window::find(handle);
    return window ? window->send(message, wParam, lParam) : 0;
}

LRESULT CallWindowProcW(WNDPROC procedure, HWND window, UINT message, WPARAM wParam,
                        LPARAM lParam) {
    return procedure ? procedure(window, message, wParam, lParam) : 0;
}

LRESULT DefWindowProcW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    Window* window = Window::find(handle);
    return window ? window->control->Control::answer(message, wParam, lParam) : 0;
}

LONG_PTR GetWindowLongPtrW(HWND handle, int index) {
    const Window* window = Window::find(handle);
    if (!window)
        return 0;
    switch (index) {
        case GWLP_WNDPROC:
            return reinterpret_cast<LONG_PTR>(window->procedure);
        case GWLP_HINSTANCE:
            return reinterpret_cast<LONG_PTR>(window->instance);
        case GWLP_HWNDPARENT:
            return reinterpret_cast<LONG_PTR>(handleOf(window->parent));
        case GWL_ID:
            return static_cast<LONG_PTR>(window->id);
        case GWL_STYLE:
            return static_cast<LONG_PTR>(window->style);
        case GWL_EXSTYLE:
            return static_cast<LONG_PTR>(window->extendedStyle);
        case GWLP_USERDATA:
            return window->userData;
        case DWLP_MSGRESULT:
            return window->messageResult;
        case DWLP_DLGPROC:
            return reinterpret_cast<LONG_PTR>(window->dialogProcedure);
        case DWLP_USER:
            return window->dialogData;
        default:
            return failWith<LONG_PTR>(ERROR_INVALID_INDEX);
    }
}

LONG_PTR SetWindowLongPtrW(HWND handle, int index, LONG_PTR value) {
    Window* window = Window::find(handle);
    if (!window)
        return 0;
    const LONG_PTR before = GetWindowLongPtrW(handle, index);
    switch (index) {
        case GWLP_WNDPROC:
            window->procedure = reinterpret_cast<WNDPROC>(value);
            break;
        case GWLP_HINSTANCE:
            window->instance = reinterpret_cast<HINSTANCE>(value);
            break;
        case GWL_ID:
            window->id = static_cast<UINT_PTR>(value);
            break;
        case GWL_STYLE:
            changeStyle(*window, static_cast<DWORD>(value));
            break;
        case GWL_EXSTYLE:
            changeExtendedStyle(*window, static_cast<DWORD>(value));
            break;
        case GWLP_USERDATA:
            window->userData = value;
            break;
        case DWLP_MSGRESULT:
            window->messageResult = value;
            break;
        case DWLP_DLGPROC:
            window->dialogProcedure = reinterpret_cast<DLGPROC>(value);
            break;
        case DWLP_USER:
            window->dialogData = value;
            break;
        default:
            SetLastError(ERROR_INVALID_INDEX);
    }
    return before;
}

HWND GetParent(HWND handle) {
    const Window* window = Window::find(handle);
    return window ? handleOf(window->parent) : nullptr;
}

HWND GetWindow(HWND handle, UINT relation) {
    const Window* window = Window::find(handle);
    if (!window)
        return nullptr;
    if (relation == GW_CHILD)
        return window->children.empty() ? nullptr : window->children.front()->handle;
    if (relation == GW_OWNER)
        return window->isChild() ? nullptr : handleOf(window->parent);
    const auto& siblings = window->isChild() ? window->parent->children : Window::topLevels();
    const auto here = std::find(siblings.begin(), siblings.end(), window);
    switch (relation) {
        case GW_HWNDFIRST:
            return siblings.front()->handle;
        case GW_HWNDLAST:
            return siblings.back()->handle;
        case GW_HWNDNEXT:
            return here + 1 == siblings.end() ? nullptr : here[1]->handle;
        case GW_HWNDPREV:
            return here == siblings.begin() ? nullptr : here[-1]->handle;
        default:
            return failWith<HWND>(ERROR_INVALID_PARAMETER);
    }
}

BOOL IsChild(HWND parentHandle, HWND handle) {
    const Window* parent = Window::find(parentHandle);
    const Window* window = Window::find(handle);
    return parent && window && window->isWithin(*parent);
}

// All windows within, each before its own children. The procedure may destroy some of them.
BOOL EnumChildWindows(HWND parent, WNDENUMPROC procedure, LPARAM parameter) {
    const Window* window = Window::find(parent);
    if (!window)
        return FALSE;
    std::vector<HWND> handles;
    const auto collect = [&](const auto& self, const Window& outer) -> void {
        for (const Window* child : outer.children) {
            handles.push_back(child->handle);
            self(self, *child);
        }
    };
    collect(collect, *window);
    ProcedureCall call;
    for (HWND handle : handles)
        if (IsWindow(handle) && !procedure(handle, parameter))
            return FALSE;
    return TRUE;
}

HWND GetForegroundWindow() {
    if (!hasWindows())
        return nullptr;
    return handleOf(Window::of(QApplication::activeWindow()));
}

BOOL ShowWindow(HWND handle, int command) {
    Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    const bool wasVisible = window->isVisible();
    const bool isShown = command != SW_HIDE;
    if (isShown == wasVisible)
        return wasVisible;
    if (isShown)
        window->style |= WS_VISIBLE;
    else
        window->style &= ~WS_VISIBLE;
    window->send(WM_SHOWWINDOW, isShown);
    if (!window->handle)
        return wasVisible;
    if (!isShown && focusedWindow() &&
        (focusedWindow() == window || focusedWindow()->isWithin(*window)))
        moveFocus(nullptr);
    window->control->widget().setVisible(isShown);
    renewSpokenNames();
    return wasVisible;
}

BOOL IsWindowVisible(HWND handle) {
    const Window* window = Window::find(handle);
    while (window && window->isVisible() && window->isChild())
        window = window->parent;
    return window && window->isVisible();
}

// Answers whether the window was disabled before.
BOOL EnableWindow(HWND handle, BOOL enable) {
    Window* window = Window::find(handle);
    if (!window)
        return FALSE;
    const bool wasDisabled = window->style & WS_DISABLED;
    if (wasDisabled == !enable)
        return wasDisabled;
    if (enable)
        window->style &= ~WS_DISABLED;
    else
        window->style |= WS_DISABLED;
    // A window with others in it keeps input from them, but they look as before.
    // What was disabled while it had none is enabled with them.
    if (enable || (window->children.empty() && window->isChild()))
        window->control->widget().setEnabled(enable);
    if (!enable && focusedWindow() == window)
        moveFocus(nullptr);
    window->send(WM_ENABLE, static_cast<WPARAM>(enable != 0));
    return wasDisabled;
}

BOOL IsWindowEnabled(HWND handle) {
    const Window* window = Window::find(handle);
    return window && !(window->style & WS_DISABLED);
}

BOOL SetWindowTextW(HWND handle, LPCWSTR text) {
    Window* window = Window::find(handle);
    return window && window->send(WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)) > 0;
}

int GetWindowTextW(HWND handle, LPWSTR text, int capacity) {
    Window* window = Window::find(handle);
    if (capacity > 0)
        *text = 0;
    if (!window || capacity <= 0)
        return 0;
    return static_cast<int>(
        window->send(WM_GETTEXT, static_cast<WPARAM>(capacity), reinterpret_cast<LPARAM>(text)));
}

int GetWindowTextLengthW(HWND handle) {
    Window* window = Window::find(handle);
    return window ? static_cast<int>(window->send(WM_GETTEXTLENGTH)) : 0;
}

BOOL MessageBeep(UINT) {
    if (hasWindows())
        QApplication::beep();
    return TRUE;
}
