/*
 * Opens dialogs and message boxes and checks what they send, where the keyboard goes and which
 * value comes back. Some tests use the dialog of WindowTest; others open a small template whose
 * procedure hands its messages to the global work, which must therefore be set before the dialog
 * is opened. A modal call returns only after its dialog has ended, so whenDialogOpens() has to be
 * told beforehand what to do inside it.
 */
#include <platform/control.h>
#include <platform/display.h>

#include "platform_ui/support/window_fixture.h"
#include "support/dialog_description.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

using namespace platform;

namespace {

const DialogDescription small{
    {WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_SETFONT, WS_EX_CONTROLPARENT, 0, 0, 0, 100, 50}};

// A dialog procedure is a plain function pointer and can't capture anything, so the function of
// the current test waits here.
std::function<INT_PTR(HWND, UINT, WPARAM, LPARAM)> work;

INT_PTR CALLBACK callProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    return work(window, message, wParam, lParam);
}

INT_PTR openDialog(HWND owner) {
    return DialogBoxIndirectParamW(nullptr, &small.header, owner, callProcedure, 7);
}

INT_PTR endOnCommand(HWND window, UINT message, WPARAM wParam, LPARAM) {
    // Many procedures show the dialog themselves, once it stands in its place.
    if (message == WM_INITDIALOG)
        return SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_SHOWWINDOW);
    // The id of the command becomes the result of the dialog, so Escape, which sends IDCANCEL,
    // ends it with IDCANCEL.
    return message == WM_COMMAND && EndDialog(window, LOWORD(wParam));
}

}  // namespace

TEST_F(WindowTest, modalDialogKeepsItsOwnerWaiting) {
    const HWND button = add(u"Button", u"Open", WS_TABSTOP, 5, {10, 10, 100, 32});
    const HWND other = add(u"Button", u"Other", WS_TABSTOP, 6, {10, 40, 100, 62});
    show();
    INT_PTR result = 0;
    work = endOnCommand;
    whenTold = [&](int id, int code) {
        if (id != 5 || code != BN_CLICKED)
            return;
        whenDialogOpens([&](HWND inner) {
            EXPECT_EQ(GetParent(inner), dialog);
            takeTold();
            // The owner is disabled while the inner dialog is open, so this click reaches nobody.
            // The takeTold() before it drops what was told until then.
            click(other);
            EXPECT_EQ(takeTold(), "");
            pressKey(VK_ESCAPE);
        });
        result = openDialog(dialog);
        // The keyboard is where it was.
        EXPECT_EQ(GetFocus(), button);
    };
    click(button);
    EXPECT_EQ(result, IDCANCEL);
    whenTold = nullptr;
    click(other);
    EXPECT_EQ(takeTold(), "6:0");
}

TEST_F(WindowTest, aDisabledWindowIsNotClosed) {
    show();
    EnableWindow(dialog, FALSE);
    closeByTitleBar(dialog);
    EXPECT_EQ(takeTold(), "");
    EnableWindow(dialog, TRUE);
    closeByTitleBar(dialog);
    EXPECT_EQ(takeTold(), "2:0");
}

TEST(Dialog, mayEndBeforeItIsShown) {
    work = [](HWND window, UINT message, WPARAM, LPARAM lParam) -> INT_PTR {
        // lParam is the last argument of DialogBoxIndirectParamW, so the 7 from openDialog() comes
        // back as the result.
        return message == WM_INITDIALOG && EndDialog(window, lParam);
    };
    EXPECT_EQ(openDialog(nullptr), 7);
}

TEST(Dialog, isLargerOnAFinerScreen) {
    static RECT size;
    work = [](HWND window, UINT message, WPARAM, LPARAM) -> INT_PTR {
        if (message != WM_INITDIALOG)
            return FALSE;
        // 100 dialog units each way, which become pixels by the font of the dialog. Twice the
        // resolution gives about twice the pixels; the checks leave a quarter of the usual size as
        // leeway.
        size = {0, 0, 100, 100};
        return MapDialogRect(window, &size) && EndDialog(window, 1);
    };
    openDialog(nullptr);
    const RECT usual = size;
    setScreenResolution(192);
    openDialog(nullptr);
    setScreenResolution(96);
    EXPECT_NEAR(size.right, 2 * usual.right, usual.right / 4);
    EXPECT_NEAR(size.bottom, 2 * usual.bottom, usual.bottom / 4);
}

#ifdef __SANITIZE_ADDRESS__
TEST(Dialog, forgetsTheControlsThatItMadeAnew) {
    static std::size_t before, after;
    work = [](HWND window, UINT message, WPARAM round, LPARAM) -> INT_PTR {
        if (message != WM_INITDIALOG && message != WM_APP)
            return FALSE;
        // In the first round there is no control 5 yet: GetDlgItem() gives null, and
        // DestroyWindow() just fails.
        DestroyWindow(GetDlgItem(window, 5));
        CreateWindowExW(0, u"Edit", u"", WS_CHILD | WS_VISIBLE, 0, 0, 50, 100, window,
                        reinterpret_cast<HMENU>(5), nullptr, nullptr);
        // wParam of WM_INITDIALOG is a window handle, not a count.
        if (message == WM_INITDIALOG)
            round = 0;
        // What is set up once in the first rounds doesn't count. The 100 rounds after this one may
        // add less than 100,000 bytes, or 1,000 each, which is less than a kept edit control
        // takes.
        if (round == 20)
            before = __sanitizer_get_current_allocated_bytes();
        after = __sanitizer_get_current_allocated_bytes();
        // The next round is posted, not sent, so that this one is over before it begins.
        if (round == 120)
            EndDialog(window, 1);
        else
            PostMessageW(window, WM_APP, round + 1, 0);
        return TRUE;
    };
    openDialog(nullptr);
    // An edit control takes thousands of bytes.
    EXPECT_LT(after, before + 100'000);
}
#endif

TEST(Dialog, answersWithTheMessageResult) {
    work = [](HWND window, UINT message, WPARAM wParam, LPARAM) -> INT_PTR {
        // For this message the return value itself is the answer, not DWLP_MSGRESULT.
        if (message == WM_CTLCOLORSTATIC)
            return 5;
        if (message != WM_APP)
            return FALSE;
        // A message in between doesn't take the result away.
        SetWindowLongPtrW(window, DWLP_MSGRESULT, static_cast<LONG_PTR>(wParam));
        // The inner message stores 4 for itself, and the outer one must still answer 3.
        if (wParam == 3)
            SendMessageW(window, WM_APP, 4, 0);
        return TRUE;
    };
    const HWND dialog =
        CreateDialogIndirectParamW(nullptr, &small.header, nullptr, callProcedure, 0);
    EXPECT_EQ(SendMessageW(dialog, WM_APP, 3, 0), 3);
    EXPECT_EQ(SendMessageW(dialog, WM_CTLCOLORSTATIC, 0, 0), 5);
    EXPECT_EQ(SendMessageW(dialog, WM_APP + 1, 0, 0), 0);
    DestroyWindow(dialog);
}

TEST_F(WindowTest, tabFollowsTheWindowsNotTheOrderOfTheirMaking) {
    HWND first = add(u"Edit", u"", WS_TABSTOP, 1, {10, 10, 100, 32});
    const HWND area = add(u"Static", u"", WS_TABSTOP, 2, {10, 40, 200, 100}, WS_EX_CONTROLPARENT);
    const HWND inner = CreateWindowExW(0, u"Edit", u"", WS_CHILD | WS_VISIBLE | WS_TABSTOP, 0, 0,
                                       100, 22, area, reinterpret_cast<HMENU>(3), nullptr, nullptr);
    const HWND last = add(u"Edit", u"", WS_TABSTOP, 4, {10, 110, 100, 132});
    const HWND hidden = add(u"Edit", u"", WS_TABSTOP, 5, {10, 140, 100, 162});
    ShowWindow(hidden, SW_HIDE);
    show();

    // A control that is made anew takes the place of the old one.
    const HWND again = add(u"Edit", u"", WS_TABSTOP, 1, {10, 10, 100, 32});
    // Tab follows the Z order, in which a new child window stands last. This puts it right behind
    // first, and has to happen while first still exists.
    SetWindowPos(again, first, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    DestroyWindow(first);
    first = again;

    SetFocus(first);
    std::vector<HWND> visited;
    for (int i = 0; i < 3; ++i) {
        pressKey(VK_TAB);
        visited.push_back(GetFocus());
    }
    // area has WS_EX_CONTROLPARENT, so Tab enters it and stops at its child instead of at area
    // itself. hidden is passed over, and after last it goes round to first.
    EXPECT_EQ(visited, (std::vector<HWND>{inner, last, first}));
    pressKey(VK_TAB, {.shift = true});
    EXPECT_EQ(GetFocus(), last);
}

TEST_F(WindowTest, labelsLeadToTheControlBehindThem) {
    add(u"Static", u"&Name:", 0, 1, {10, 10, 60, 26});
    const HWND name = add(u"Edit", u"", WS_TABSTOP, 2, {70, 10, 200, 32});
    add(u"Static", u"&Place:", 0, 3, {10, 40, 60, 56});
    const HWND place = add(u"Edit", u"", WS_TABSTOP, 4, {70, 40, 200, 62});
    show();
    // A label can't take the keyboard, so its access key goes to the next control in window order
    // that can.
    pressKey('P', {.alt = true});
    EXPECT_EQ(GetFocus(), place);
    pressKey('N', {.alt = true});
    EXPECT_EQ(GetFocus(), name);
}

TEST_F(WindowTest, enterPressesTheDefaultButton) {
    const HWND edit = add(u"Edit", u"", WS_TABSTOP, 5, {10, 10, 100, 32});
    const HWND push = add(u"Button", u"Push", WS_TABSTOP, 6, {10, 40, 100, 62});
    add(u"Button", u"OK", WS_TABSTOP, IDOK, {10, 70, 100, 92});
    show();
    SetFocus(edit);
    takeTold();
    pressKey(VK_RETURN);
    // OK is found by its id, though it has no BS_DEFPUSHBUTTON. A push button that has the
    // keyboard is pressed itself instead, as below.
    EXPECT_EQ(takeTold(), "1:0");
    SetFocus(push);
    takeTold();
    pressKey(VK_RETURN);
    EXPECT_EQ(takeTold(), "6:0");
}

TEST_F(WindowTest, messageBoxesAreRealWindows) {
    add(u"Button", u"Open", WS_TABSTOP, 5, {10, 10, 100, 32});
    show();
    whenDialogOpens([&](HWND box) {
        EXPECT_EQ(textOf(box), u"Printer");
        EXPECT_TRUE(findControl(box, u"Really & truly?"));
        EXPECT_EQ(textOf(GetFocus()), u"&Yes");
        pressKey(VK_RIGHT);
        pressKey(VK_SPACE);
    });
    EXPECT_EQ(MessageBoxW(dialog, u"Really & truly?", u"Printer", MB_YESNO | MB_ICONWARNING), IDNO);
    // With OK as the only button, Escape answers IDOK and not IDCANCEL.
    whenDialogOpens([](HWND) { pressKey(VK_ESCAPE); });
    EXPECT_EQ(MessageBoxW(dialog, u"Done", u"Printer", MB_OK), IDOK);

    // The captions of the buttons follow this setting, which outlasts the call, so it is set to
    // English again afterwards.
    setUserInterfaceLanguage(0x0407);
    whenDialogOpens([](HWND box) { click(findControl(box, u"Nein")); });
    EXPECT_EQ(MessageBoxW(dialog, u"Wirklich?", u"Drucker", MB_YESNO), IDNO);
    setUserInterfaceLanguage(0x0409);

    // The handler's number is returned as it is, even though no button has the id 42. It stays in
    // force until it is taken away with nullptr.
    setMessageBoxHandler([](const MessageBoxCall&) { return 42; });
    EXPECT_EQ(MessageBoxW(dialog, u"Done", u"Printer", MB_OK), 42);
    setMessageBoxHandler(nullptr);
}
