#include "window/window_helpers.h"

#include <commctrl.h>
#include <platform/control.h>
#include <platform/person.h>

#include "support/window_fixture.h"

namespace {

TEST_F(WindowTest, theWheelTurnsWhatLiesUnderThePointer) {
    const HWND edit = add(u"Edit", u"", WS_TABSTOP, 5, {10, 10, 100, 32});
    const HWND picture = add(u"Static", u"", 0, 6, {10, 50, 110, 110});
    std::vector<int> turns;
    answers[WM_MOUSEWHEEL] = [&](WPARAM wParam, LPARAM) {
        turns.push_back(static_cast<SHORT>(HIWORD(wParam)));
        return TRUE;
    };
    show();
    SetFocus(edit);
    installMouseWheelHook();
    installMouseWheelHook();
    platform::turnWheel(picture, -1);
    removeMouseWheelHook();
    removeMouseWheelHook();
    EXPECT_EQ(turns, std::vector<int>{-120});
    EXPECT_EQ(GetFocus(), edit);
}

}  // namespace
