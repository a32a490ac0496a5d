/*
 * Keeps the register of window classes by folded name and gives the answers that a control has
 * unless its class overrides them. controlProcedure finds the window of a handle and hands the
 * message to its control, where Control::answer first offers it to passInput and only then treats
 * texts, fonts, redrawing and closing. Texts go through showText and shownText, which a control
 * may override.
 */
#include "ui/window/control.h"

#include <algorithm>
#include <map>

#include "text/fold_name.h"
#include "ui/gdi/surface.h"
#include "ui/window/spoken_names.h"

namespace platform {
namespace {

// A static inside the function exists by the first call, whichever file's WindowClass object at
// namespace scope is constructed first.
std::map<std::u16string, const WindowClass*>& classes() {
    static std::map<std::u16string, const WindowClass*> all;
    return all;
}

LRESULT copyText(const std::u16string& text, WPARAM capacity, LPARAM buffer) {
    // The capacity counts the final zero: with 5, "Cancel" becomes "Canc" and the result is 4.
    // With 0 the buffer isn't touched, and capacity - 1 can't wrap around.
    if (!capacity)
        return 0;
    const std::size_t length = std::min<std::size_t>(text.size(), capacity - 1);
    auto* target = reinterpret_cast<WCHAR*>(buffer);
    std::copy_n(text.begin(), length, target);
    target[length] = 0;
    return static_cast<LRESULT>(length);
}

}  // namespace

WindowClass::WindowClass(const char16_t* className, Maker makeControl, bool isKnown)
    : name(className), make(makeControl) {
    if (isKnown)
        classes()[foldName(name)] = this;
}

const WindowClass* WindowClass::find(std::u16string_view name) {
    const auto found = classes().find(foldName(name));
    return found == classes().end() ? nullptr : found->second;
}

Control::~Control() = default;

void Control::useFont(const QFont& font) {
    if (widget().font() != font)
        widget().setFont(font);
}

LRESULT Control::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (passInput(message, wParam, lParam))
        return 0;
    switch (message) {
        case WM_NCCREATE:
        case WM_ERASEBKGND:
            return TRUE;
        case WM_SETTEXT:
            showText(lParam ? reinterpret_cast<LPCWSTR>(lParam) : u"");
            renewSpokenNames();
            return TRUE;
        case WM_GETTEXT:
            return copyText(shownText(), wParam, lParam);
        case WM_GETTEXTLENGTH:
            return static_cast<LRESULT>(shownText().size());
        case WM_SETFONT:
            record.font = reinterpret_cast<HFONT>(wParam);
            useFont(fontOf(record.font));
            return 0;
        case WM_GETFONT:
            return reinterpret_cast<LRESULT>(record.font);
        case WM_SETREDRAW:
            widget().setUpdatesEnabled(wParam);
            return 0;
        case WM_CLOSE:
            DestroyWindow(record.handle);
            return 0;
        // A child passes these up, so its parent's procedure can answer. At a top-level window the
        // result is 0, which lets askCursor restore the widget's own cursor.
        case WM_SETCURSOR:
        case WM_HELP:
            return record.isChild() ? record.parent->send(message, wParam, lParam) : 0;
        default:
            return 0;
    }
}

LRESULT controlProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    Window* window = Window::find(handle);
    return window && window->control ? window->control->answer(message, wParam, lParam) : 0;
}

}  // namespace platform
