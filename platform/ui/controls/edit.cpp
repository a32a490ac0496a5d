/*
 * Answers edit messages and colours edit widgets as the parent wishes. answerEdit returns true for
 * what it has dealt with, with the answer in result, and false for what the caller must handle
 * itself. It keeps the length limit and password character, and reaches the text through methods
 * such as selection and select. useEditColours reads the read-only style that EM_SETREADONLY
 * writes.
 */
#include "ui/controls/edit.h"

#include "ui/controls/text.h"
#include "ui/window/painting.h"

namespace platform {

bool EditMessages::answerEdit(Window& window, UINT message, WPARAM wParam, LPARAM lParam,
                              LRESULT& result) {
    result = 0;
    switch (message) {
        case EM_GETSEL: {
            const auto [start, end] = selection();
            if (wParam)
                *reinterpret_cast<DWORD*>(wParam) = static_cast<DWORD>(start);
            if (lParam)
                *reinterpret_cast<DWORD*>(lParam) = static_cast<DWORD>(end);
            // Each half holds 16 bits, so a position of 70000 is 4464 here; the pointers above get
            // it whole.
            result =
                static_cast<LRESULT>(MAKELONG(static_cast<WORD>(start), static_cast<WORD>(end)));
            return true;
        }
        case EM_SETSEL: {
            int start = static_cast<int>(wParam);
            int end = static_cast<int>(lParam);
            // A negative start drops the selection and leaves the caret at its end. A negative end
            // means the end of the text: 0 and -1 select all.
            if (start < 0)
                start = end = selection().end;
            else if (end < 0)
                end = length();
            select({std::min(start, length()), std::min(end, length())});
            return true;
        }
        case EM_REPLACESEL:
            replaceSelection(toQt(lParam));
            notifyChange(window);
            return true;
        case EM_LIMITTEXT:
            // 0 and numbers too large for an int both mean no limit.
            limit_ = wParam && wParam < static_cast<WPARAM>(std::numeric_limits<int>::max())
                         ? static_cast<int>(wParam)
                         : std::numeric_limits<int>::max();
            limitChanged();
            return true;
        case EM_GETLIMITTEXT:
            result = limit_;
            return true;
        case EM_SETREADONLY:
            window.style = wParam ? window.style | ES_READONLY : window.style & ~ES_READONLY;
            useReadOnly(wParam);
            result = TRUE;
            return true;
        case EM_SETPASSWORDCHAR:
            // Programs send it again and again.
            if (std::exchange(passwordCharacter_, static_cast<WCHAR>(wParam)) != wParam)
                usePasswordCharacter(passwordCharacter_);
            return true;
        case EM_GETPASSWORDCHAR:
            result = passwordCharacter_;
            return true;
        case WM_SETFOCUS:
            window.notifyParent(EN_SETFOCUS);
            return true;
        case WM_KILLFOCUS:
            window.notifyParent(EN_KILLFOCUS);
            return true;
        default:
            return false;
    }
}

void EditMessages::notifyChange(Window& window) {
    window.notifyParent(EN_UPDATE);
    window.notifyParent(EN_CHANGE);
}

void useEditColours(Control& control) {
    Window& window = control.record;
    QWidget& widget = control.widget();
    // Windows asks for a read-only or disabled edit's colours as for a static text's.
    const bool isStill = (window.style & ES_READONLY) || !widget.isEnabled();
    const ControlColours colours =
        askColours(window, isStill ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT);
    // The parent's palette, since the widget's own may still hold colours from an earlier call,
    // which must go when the parent no longer gives any.
    const QPalette plain = widget.parentWidget() ? widget.parentWidget()->palette() : QPalette();
    QPalette wanted = widget.palette();
    for (auto group : {QPalette::Active, QPalette::Inactive, QPalette::Disabled}) {
        const auto usual = isStill ? QPalette::Window : QPalette::Base;
        wanted.setBrush(group, QPalette::Base,
                        colours.background.style() != Qt::NoBrush ? colours.background
                                                                  : plain.brush(group, usual));
        if (group != QPalette::Disabled)
            wanted.setColor(
                group, QPalette::Text,
                colours.text.isValid() ? colours.text : plain.color(group, QPalette::Text));
    }
    // Setting a palette causes a change event and a repaint, so an equal one is left alone.
    if (wanted != widget.palette())
        widget.setPalette(wanted);
}

}  // namespace platform
