/*
 * Lets window procedures choose the cursor on a widget. askCursor sends WM_SETCURSOR and notes the
 * asking control in a global, and a SetCursor call during that message changes this control's
 * surface; at other times SetCursor only records the handle.
 */
#include <QCursor>
#include <QWidget>
#include <utility>

#include "ui/window/control.h"

namespace platform {
namespace {

// The window below the mouse, while it's asked for its cursor.
Control* asked = nullptr;

Qt::CursorShape shapeOf(HCURSOR cursor) {
    const auto number = reinterpret_cast<LPCWSTR>(cursor);
    return number == IDC_HAND   ? Qt::PointingHandCursor
           : number == IDC_WAIT ? Qt::WaitCursor
                                : Qt::ArrowCursor;
}

}  // namespace

void Control::askCursor(Window& target, UINT message) {
    // The asking control owns the widget below the mouse, even when the target is a window beneath
    // it. The outer value comes back afterwards, since such messages can nest.
    Control* outer = std::exchange(asked, this);
    const bool isSet = target.send(WM_SETCURSOR, reinterpret_cast<WPARAM>(target.handle),
                                   MAKELPARAM(1, static_cast<WORD>(message)));
    asked = outer;
    if (!isSet && std::exchange(hasOtherCursor_, false))
        surface().setCursor(ownCursor_);
}

void Control::useCursor(const QCursor& cursor) {
    // Only the first change saves the widget's own cursor; a second one would save the
    // replacement.
    if (!std::exchange(hasOtherCursor_, true))
        ownCursor_ = surface().cursor();
    surface().setCursor(cursor);
}

}  // namespace platform

using namespace platform;

// The system's own cursors are known by their numbers.
HCURSOR LoadCursorW(HINSTANCE, LPCWSTR name) {
    return IS_INTRESOURCE(name) ? reinterpret_cast<HCURSOR>(const_cast<LPWSTR>(name)) : nullptr;
}

HCURSOR SetCursor(HCURSOR cursor) {
    static HCURSOR current = nullptr;
    if (asked)
        asked->useCursor(shapeOf(cursor));
    return std::exchange(current, cursor);
}
