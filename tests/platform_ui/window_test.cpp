/*
 * Checks how windows behave from creation to destruction, including sibling order, mirrored
 * layout, forwarded and posted messages, hooks, threads and a missing display. Tests on the
 * fixture's dialog simulate input and compare the notifications it recorded. The others make
 * top-level windows and must destroy them themselves, because a window left over would keep other
 * threads from creating theirs.
 */
#include <errhandlingapi.h>
#include <processthreadsapi.h>
#include <winerror.h>
#include <wingdi.h>

#include <cstdlib>
#include <thread>

#include "platform_ui/support/window_fixture.h"

using namespace platform;

namespace {

// Gives null if creation fails, with the reason left in GetLastError; some tests count on that.
HWND makeTopLevel() {
    return CreateWindowExW(0, u"Static", u"alone", 0, 0, 0, 100, 100, nullptr, nullptr, nullptr,
                           nullptr);
}

// The rectangle is in screen coordinates, so tests compare differences rather than positions.
RECT placeOf(HWND window) {
    RECT place;
    GetWindowRect(window, &place);
    return place;
}

std::vector<std::string> messages;
// One variable serves both windows of the test, since both are of the class Static and so start
// with the same procedure.
WNDPROC previousProcedure;

LRESULT CALLBACK notingProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    messages.push_back(std::to_string(message));
    return CallWindowProcW(previousProcedure, window, message, wParam, lParam);
}

}  // namespace

TEST_F(WindowTest, destroyedControlsMayBeAtWork) {
    for (int round = 0; round < 3; ++round) {
        const HWND button = add(u"Button", u"Go", WS_TABSTOP, 5, {10, 10, 100, 32});
        const HWND edit = add(u"Edit", u"", WS_TABSTOP, 6, {10, 40, 100, 62});
        const HWND box =
            add(u"ComboBoxEx32", u"", WS_TABSTOP | CBS_DROPDOWNLIST, 7, {10, 70, 100, 300});
        // The extended combo box wraps a plain one as its child, and the plain one takes the
        // string.
        SendMessageW(GetWindow(box, GW_CHILD), CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(u"One"));
        show();
        // Runs inside the control's own notification, so the control is destroyed while its code
        // is still at work further up the call stack.
        whenTold = [&](int id, int) {
            DestroyWindow(GetDlgItem(dialog, id));
            EXPECT_FALSE(GetDlgItem(dialog, id));
        };
        click(button);
        // Gaining the focus is itself notified, so the edit is destroyed before the text is typed.
        SetFocus(edit);
        typeText(u"abc");
        choose(box, u"One");
        for (HWND window : {button, edit, box})
            EXPECT_FALSE(IsWindow(window));
        EXPECT_FALSE(SetWindowTextW(edit, u"late"));
        EXPECT_FALSE(DestroyWindow(button));
        // Otherwise a notification during the next round's show() would destroy the new controls
        // too early.
        whenTold = nullptr;
    }
}

TEST_F(WindowTest, aWindowMayDestroyItsDialog) {
    const HWND button = add(u"Button", u"Go", WS_TABSTOP, 5, {10, 10, 100, 32});
    show();
    // The dialog goes away inside its own procedure, which still uses the fixture afterwards; that
    // works because the fixture outlives the window.
    whenTold = [&](int, int) { DestroyWindow(dialog); };
    click(button);
    EXPECT_FALSE(IsWindow(dialog));
    EXPECT_FALSE(IsWindow(button));
}

TEST_F(WindowTest, hiddenControlsStayHiddenWhenTheirParentIsShown) {
    const HWND shown = add(u"Button", u"Shown", WS_TABSTOP, 5, {10, 10, 100, 32});
    // Made directly because add() sets WS_VISIBLE.
    const HWND hidden = CreateWindowExW(0, u"Button", u"Hidden", WS_CHILD, 10, 10, 90, 22, dialog,
                                        reinterpret_cast<HMENU>(6), nullptr, nullptr);
    show();
    EXPECT_FALSE(IsWindowVisible(hidden));
    click(shown);
    // Control 5 told BN_CLICKED, which is 0.
    EXPECT_EQ(takeTold(), "5:0");
}

TEST_F(WindowTest, siblingsKeepTheirOrder) {
    const HWND first = add(u"Static", u"", 0, 1, {0, 0, 10, 10});
    const HWND second = add(u"Static", u"", 0, 2, {0, 0, 10, 10});
    const HWND third = add(u"Static", u"", 0, 3, {0, 0, 10, 10});
    // Lists the children from the top of the stacking order to the bottom. New children go below
    // their elder siblings, so the list starts in order of creation.
    const auto order = [&] {
        std::vector<HWND> all;
        EnumChildWindows(
            dialog,
            [](HWND window, LPARAM list) -> BOOL {
                reinterpret_cast<std::vector<HWND>*>(list)->push_back(window);
                return TRUE;
            },
            reinterpret_cast<LPARAM>(&all));
        return all;
    };
    // Places the window directly below the other one; the flags make the zeros for position and
    // size count for nothing.
    const auto put = [](HWND window, HWND after) {
        SetWindowPos(window, after, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    };
    EXPECT_EQ(order(), (std::vector<HWND>{first, second, third}));
    put(first, third);
    EXPECT_EQ(order(), (std::vector<HWND>{second, third, first}));
    put(first, second);
    EXPECT_EQ(order(), (std::vector<HWND>{second, first, third}));
    put(third, HWND_TOP);
    EXPECT_EQ(order(), (std::vector<HWND>{third, second, first}));
    put(third, HWND_BOTTOM);
    EXPECT_EQ(order(), (std::vector<HWND>{second, first, third}));
    // The sibling before it is already the second window, so this move must change nothing.
    put(first, GetWindow(first, GW_HWNDPREV));
    EXPECT_EQ(order(), (std::vector<HWND>{second, first, third}));
}

TEST_F(WindowTest, rightToLeftWindowsMirrorTheirChildren) {
    const HWND area = CreateWindowExW(WS_EX_LAYOUTRTL, u"Static", u"", WS_CHILD | WS_VISIBLE, 50, 0,
                                      200, 100, dialog, nullptr, nullptr, nullptr);
    const HWND child = CreateWindowExW(0, u"Edit", u"", WS_CHILD | WS_VISIBLE, 10, 20, 50, 22, area,
                                       nullptr, nullptr, nullptr);
    // The child asked for no extended style; it inherits the mirrored layout from its parent.
    EXPECT_TRUE(GetWindowLongPtrW(child, GWL_EXSTYLE) & WS_EX_LAYOUTRTL);
    const LONG left = placeOf(area).left;
    // A mirrored child is placed from the right edge: 200 - 10 - 50 = 140.
    EXPECT_EQ(placeOf(child).left - left, 140);
    // Widening moves the child along with the right edge: 300 - 10 - 50 = 240.
    SetWindowPos(area, nullptr, 0, 0, 300, 100, SWP_NOMOVE | SWP_NOZORDER);
    EXPECT_EQ(placeOf(child).left - left, 240);

    RECT place = placeOf(child);
    // Two points are taken as a rectangle, whose sides are swapped so that left stays the smaller.
    // The edges at 240 and 290 from the left become 300 - 290 = 10 and 300 - 240 = 60.
    MapWindowPoints(nullptr, area, reinterpret_cast<POINT*>(&place), 2);
    EXPECT_EQ(place.left, 10);
    EXPECT_EQ(place.right, 60);
}

// What the driver's embedded screens do: all messages go to the window around them.
TEST_F(WindowTest, areasThatForwardTheirMessagesWork) {
    const HWND area = add(u"Static", u"", WS_TABSTOP, 2, {10, 10, 200, 100}, WS_EX_CONTROLPARENT);
    SetWindowLongPtrW(area, GWLP_WNDPROC,
                      reinterpret_cast<LONG_PTR>(
                          +[](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
                              PAINTSTRUCT paint;
                              // Painting can't be forwarded: until BeginPaint validates this
                              // window, WM_PAINT would come again and again.
                              if (message == WM_PAINT) {
                                  BeginPaint(window, &paint);
                                  EndPaint(window, &paint);
                                  return 0;
                              }
                              if (message == WM_ERASEBKGND) {
                                  const RECT all{0, 0, 200, 100};
                                  const HBRUSH brush = CreateSolidBrush(RGB(255, 0, 0));
                                  FillRect(reinterpret_cast<HDC>(wParam), &all, brush);
                                  DeleteObject(brush);
                                  return TRUE;
                              }
                              // The button's WM_COMMAND comes this way too, and so reaches the
                              // dialog's record as "9:0".
                              return SendMessageW(GetParent(window), message, wParam, lParam);
                          }));
    // The button is born in a disabled parent and must still work once the parent is enabled.
    EnableWindow(area, FALSE);
    const HWND button =
        CreateWindowExW(0, u"Button", u"In", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 10, 10, 80, 22,
                        area, reinterpret_cast<HMENU>(9), nullptr, nullptr);
    EnableWindow(area, TRUE);
    show();
    click(button);
    EXPECT_EQ(takeTold(), "9:0");
    // The point lies in the area but outside the button, so it shows the red background.
    EXPECT_EQ(pixelOf(dialog, {150, 60}), static_cast<COLORREF>(RGB(255, 0, 0)));
    // The button isn't disabled itself; its parent's state alone keeps the click away.
    EnableWindow(area, FALSE);
    click(button);
    EXPECT_EQ(takeTold(), "");
    EnableWindow(area, TRUE);
    ShowWindow(area, SW_HIDE);
    EXPECT_FALSE(IsWindowVisible(button));
    SetWindowPos(area, nullptr, 0, 0, 50, 50, SWP_NOZORDER);
    EXPECT_EQ(placeOf(area).right - placeOf(area).left, 50);
    DestroyWindow(area);
    EXPECT_FALSE(IsWindow(button));
}

TEST_F(WindowTest, postedMessagesWaitForTheirTurn) {
    std::vector<WPARAM> got;
    answers[WM_APP] = [&](WPARAM wParam, LPARAM) {
        got.push_back(wParam);
        return 0;
    };
    PostMessageW(dialog, WM_APP, 1, 0);
    PostMessageW(dialog, WM_APP, 2, 0);
    EXPECT_TRUE(got.empty());
    MSG message;
    // Taking a message from the queue doesn't deliver it: the first arrives with DispatchMessageW,
    // the second when letWindowsWork empties the queue.
    ASSERT_TRUE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE | PM_NOYIELD));
    EXPECT_EQ(message.wParam, 1u);
    EXPECT_TRUE(got.empty());
    DispatchMessageW(&message);
    letWindowsWork();
    EXPECT_EQ(got, (std::vector<WPARAM>{1, 2}));
    EXPECT_FALSE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE));
}

TEST_F(WindowTest, hooksSeeTheThreadsMouse) {
    // Static because a hook procedure is a plain function pointer, so the lambda can't capture.
    static std::vector<WPARAM> seen;
    static HHOOK hook;
    static WPARAM dropped;
    const HWND button = add(u"Button", u"Go", WS_TABSTOP, 5, {10, 10, 100, 32});
    const HWND edit = add(u"Edit", u"", WS_TABSTOP, 6, {10, 40, 100, 62});
    show();
    SetFocus(edit);
    takeTold();
    hook = SetWindowsHookExW(
        WH_MOUSE,
        [](int code, WPARAM message, LPARAM lParam) -> LRESULT {
            const auto& record = *reinterpret_cast<const MOUSEHOOKSTRUCTEX*>(lParam);
            // The high word of mouseData is the wheel's turn; one notch is WHEEL_DELTA.
            if (message == WM_MOUSEWHEEL)
                seen.push_back(HIWORD(record.mouseData));
            // A result other than zero swallows the message, and later hooks don't hear of it.
            return message == dropped || CallNextHookEx(hook, code, message, lParam);
        },
        nullptr, GetCurrentThreadId());
    turnWheel(button, 1);
    EXPECT_EQ(seen, (std::vector<WPARAM>{WHEEL_DELTA}));
    dropped = WM_LBUTTONDOWN;
    click(button);
    // Without the press the edit keeps the focus and the button isn't clicked. Once the hook is
    // gone, the edit first tells EN_KILLFOCUS (512), then the button BN_CLICKED.
    EXPECT_EQ(takeTold(), "");
    EXPECT_TRUE(UnhookWindowsHookEx(hook));
    click(button);
    EXPECT_EQ(takeTold(), "6:512 5:0");
}

TEST(Windows, tellTheirBeginningAndEnd) {
    const HWND window = makeTopLevel();
    const HWND child = CreateWindowExW(0, u"Static", u"", WS_CHILD, 0, 0, 10, 10, window, nullptr,
                                       nullptr, nullptr);
    messages.clear();
    for (HWND each : {window, child})
        previousProcedure = reinterpret_cast<WNDPROC>(
            SetWindowLongPtrW(each, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&notingProcedure)));
    // WM_DESTROY (2) goes from the window down to the child; WM_NCDESTROY (130) comes from the
    // child back up to the window.
    DestroyWindow(window);
    // The outer window hears of it first, and last that it is gone.
    EXPECT_EQ(messages, (std::vector<std::string>{"2", "2", "130", "130"}));
}

TEST(Windows, belongToOneThreadAtATime) {
    const HWND window = makeTopLevel();
    std::thread([&] {
        EXPECT_FALSE(makeTopLevel());
        EXPECT_EQ(GetLastError(), ERROR_BUSY);
        EXPECT_TRUE(IsWindow(window));
        // The message is handled after this thread has ended; its pointer still holds because it
        // leads to a string literal.
        EXPECT_TRUE(PostMessageW(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(u"posted")));
    }).join();
    letWindowsWork();
    EXPECT_EQ(textOf(window), u"posted");

    // SendMessageW blocks the sender until the owner of the window handles the message, so this
    // thread must keep working its queue before it joins; joining first would lock both.
    std::thread sender(
        [&] { SendMessageW(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(u"sent")); });
    while (textOf(window) != u"sent")
        letWindowsWork();
    sender.join();

    DestroyWindow(window);
    // Now another one may have them.
    for (int i = 0; i < 2; ++i)
        std::thread([] {
            const HWND other = makeTopLevel();
            EXPECT_TRUE(other);
            DestroyWindow(other);
        }).join();
}

TEST(Windows, needADisplay) {
    // Takes back the setting made when the program started.
    unsetenv("QT_QPA_PLATFORM");
    unsetenv("DISPLAY");
    EXPECT_FALSE(makeTopLevel());
    EXPECT_EQ(GetLastError(), ERROR_REQUIRES_INTERACTIVE_WINDOWSTATION);
    // A box that nobody can see is answered with its default button.
    EXPECT_EQ(MessageBoxW(nullptr, u"text", u"caption", MB_OK), IDOK);
    // A failed attempt must not spoil later ones: with the platform set again, windows can be
    // made.
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    const HWND window = makeTopLevel();
    EXPECT_TRUE(window);
    DestroyWindow(window);
}
