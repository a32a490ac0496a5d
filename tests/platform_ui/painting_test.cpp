// Controls whose parent has a hand in their look.
#include <commctrl.h>
#include <platform/display.h>
#include <wingdi.h>

#include "platform_ui/support/window_fixture.h"

using namespace platform;

namespace {

constexpr COLORREF red = RGB(255, 0, 0);
constexpr COLORREF blue = RGB(0, 0, 255);

void fill(HDC context, RECT area, COLORREF colour) {
    const HBRUSH brush = CreateSolidBrush(colour);
    FillRect(context, &area, brush);
    DeleteObject(brush);
}

// As the first base of ContrastTest it is constructed before WindowTest and destroyed after it, so
// the setting covers the whole life of the windows and is off again for the next test.
struct HighContrast {
    HighContrast() { setHighContrast(true); }
    ~HighContrast() { setHighContrast(false); }
};
// The colours are chosen when the first window comes up.
class ContrastTest : HighContrast, public WindowTest {};

}  // namespace

TEST_F(ContrastTest, whatIsNotTickedIsSeenOnBlack) {
    const HWND box = add(u"Button", u"", BS_AUTOCHECKBOX | WS_TABSTOP, 5, {10, 10, 30, 30});
    show();
    EXPECT_EQ(pixelOf(dialog, {5, 5}), 0);
    BYTE brightest = 0;
    // One row across the middle of the box has to cross its frame. If frame and ground were both
    // black, nothing would exceed 100.
    for (LONG x = 0; x < 20; ++x)
        brightest = std::max(brightest, GetGValue(pixelOf(box, {x, 10})));
    EXPECT_GT(brightest, 100);
}

TEST_F(WindowTest, parentsDrawWhatTheyOwn) {
    add(u"Static", u"", SS_OWNERDRAW, 5, {10, 10, 60, 40});
    const HWND button = add(u"Button", u"", BS_OWNERDRAW | WS_TABSTOP, 6, {100, 10, 150, 40});
    std::map<UINT, UINT> states;
    answers[WM_DRAWITEM] = [&](WPARAM id, LPARAM lParam) {
        const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(lParam);
        EXPECT_EQ(item.CtlID, id);
        EXPECT_EQ(item.hwndItem, GetDlgItem(dialog, static_cast<int>(id)));
        // Both controls are 50 wide, and the rectangle counts from the control's own corner.
        EXPECT_EQ(item.rcItem.right, 50);
        states[item.CtlID] = item.itemState;
        // Only the left half is painted. The point 20, 20 of the dialog is 10, 10 in the label and
        // red, while 50, 20 is 40, 10 and stays undrawn.
        fill(item.hDC, {0, 0, 25, 30}, item.CtlID == 5 ? red : blue);
        return TRUE;
    };
    show();
    EXPECT_EQ(pixelOf(dialog, {20, 20}), red);
    // What isn't drawn lets the dialog through.
    EXPECT_EQ(pixelOf(dialog, {50, 20}), pixelOf(dialog, {5, 5}));
    EXPECT_EQ(pixelOf(dialog, {110, 20}), blue);
    EXPECT_EQ(states[6], ODS_FOCUS);
    EnableWindow(button, FALSE);
    // The colour doesn't matter: the call is there to have the disabled button drawn, which
    // updates its state.
    pixelOf(dialog, {0, 0});
    EXPECT_EQ(states[6], ODS_DISABLED);
}

TEST_F(WindowTest, parentsDrawTheContentOfAButton) {
    add(u"Button", u"Text that is hidden", BS_BITMAP | WS_TABSTOP, 6, {100, 10, 200, 60});
    answers[WM_NOTIFY] = [&](WPARAM, LPARAM lParam) {
        const auto& draw = *reinterpret_cast<const NMCUSTOMDRAW*>(lParam);
        // The code is checked first, because only this notification carries the longer structure
        // with a stage.
        if (draw.hdr.code != NM_CUSTOMDRAW || draw.dwDrawStage != CDDS_PREPAINT)
            return FALSE;
        fill(draw.hdc, {40, 20, 60, 30}, red);
        // A dialog procedure returns whether it handled the message; the actual answer goes here.
        // This one keeps the button from drawing its text.
        SetWindowLongPtrW(dialog, DWLP_MSGRESULT, CDRF_SKIPDEFAULT);
        return TRUE;
    };
    show();
    EXPECT_EQ(pixelOf(dialog, {150, 35}), red);
    // The frame is the button's own.
    EXPECT_NE(pixelOf(dialog, {150, 10}), pixelOf(dialog, {5, 5}));
    EXPECT_NE(pixelOf(dialog, {110, 35}), red);
}

TEST_F(WindowTest, parentsColourLabels) {
    const HWND label = add(u"Static", u"", 0, 5, {10, 10, 60, 40});
    add(u"Button", u"", BS_AUTOCHECKBOX, 6, {10, 50, 60, 80});
    add(u"Edit", u"", ES_READONLY, 7, {10, 90, 60, 112});
    add(u"Edit", u"", 0, 8, {10, 120, 60, 142});
    const HBRUSH brush = CreateSolidBrush(red);
    // Labels, check boxes and read-only edit fields ask with this message. The edit field that can
    // be changed asks with another one and stays white.
    answers[WM_CTLCOLORSTATIC] = [&](WPARAM context, LPARAM) {
        // This colour is for the ground behind text, the returned brush for the rest. The brush
        // remains the test's own, so it is deleted only after the answers are cleared.
        SetBkColor(reinterpret_cast<HDC>(context), red);
        return reinterpret_cast<INT_PTR>(brush);
    };
    show();
    EXPECT_EQ(pixelOf(dialog, {30, 20}), red);
    EXPECT_EQ(pixelOf(dialog, {50, 60}), red);
    EXPECT_EQ(pixelOf(dialog, {40, 100}), red);
    EXPECT_EQ(pixelOf(dialog, {40, 130}), static_cast<COLORREF>(RGB(255, 255, 255)));
    answers.clear();
    InvalidateRect(label, nullptr, TRUE);
    EXPECT_EQ(pixelOf(dialog, {30, 20}), pixelOf(dialog, {5, 5}));
    DeleteObject(brush);
}
