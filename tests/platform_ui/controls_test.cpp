// What the basic controls tell their parent, for what a person does and for what code does.
#include <commctrl.h>
#include <richedit.h>

#include "platform_ui/support/window_fixture.h"

using namespace platform;

namespace {

class ControlTest : public WindowTest {
protected:
    // What is told reads as id:code pairs, in order and parted by blanks; an empty text means that
    // the parent heard nothing.
    struct Step {
        const char* description;
        std::function<void()> act;
        const char* told;
    };
    void run(const std::vector<Step>& steps) {
        takeTold();
        for (const Step& step : steps) {
            step.act();
            letWindowsWork();
            EXPECT_EQ(takeTold(), step.told) << step.description;
        }
    }

    LRESULT send(HWND window, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) {
        return SendMessageW(window, message, wParam, lParam);
    }
    LRESULT sendText(HWND window, UINT message, const char16_t* text, WPARAM wParam = 0) {
        return SendMessageW(window, message, wParam, reinterpret_cast<LPARAM>(text));
    }
};

// The procedure that a test puts before a control's own, and what it does with messages.
std::function<bool(UINT message, WPARAM wParam)> swallows;
// Holds the procedure of one control, so the old one must be put back before replaceProcedure()
// goes to the next; otherwise messages of both would end in the procedure saved last.
WNDPROC previousProcedure;

LRESULT CALLBACK swallowingProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // swallows must hold a function before a message arrives, as calling an empty std::function
    // throws. True ends the message here with the answer 0.
    return swallows(message, wParam)
               ? 0
               : CallWindowProcW(previousProcedure, window, message, wParam, lParam);
}

void replaceProcedure(HWND window) {
    previousProcedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&swallowingProcedure)));
}

}  // namespace

TEST_F(ControlTest, editOfOneLine) {
    const HWND edit = add(u"Edit", u"", WS_TABSTOP | ES_AUTOHSCROLL, 5, {10, 10, 200, 32});
    const HWND button = add(u"Button", u"Next", WS_TABSTOP, 6, {10, 40, 100, 62});
    show();
    // 1024 is EN_UPDATE, 768 EN_CHANGE, 1281 EN_MAXTEXT, 512 EN_KILLFOCUS and 256 EN_SETFOCUS. In
    // an edit of one line, text from code is told like typed text, even when it is the same. The
    // limit of 4 holds for typing, not for SetWindowTextW.
    run({
        {"typing", [] { typeText(u"ab"); }, "5:1024 5:768 5:1024 5:768"},
        {"erasing", [] { pressKey(VK_BACK); }, "5:1024 5:768"},
        {"moving", [] { pressKey(VK_LEFT); }, ""},
        {"text from code", [&] { SetWindowTextW(edit, u"abc"); }, "5:1024 5:768"},
        {"the same text again", [&] { SetWindowTextW(edit, u"abc"); }, "5:1024 5:768"},
        {"a limit", [&] { send(edit, EM_LIMITTEXT, 4); }, ""},
        {"up to the limit", [&] { send(edit, EM_SETSEL, 3, 3), typeText(u"d"); }, "5:1024 5:768"},
        {"beyond the limit", [] { typeText(u"e"); }, "5:1281"},
        {"code may go beyond", [&] { SetWindowTextW(edit, u"abcdef"); }, "5:1024 5:768"},
        {"a character sent by code",
         [&] { send(edit, EM_SETSEL, 0, -1), send(edit, WM_CHAR, u'x'); }, "5:1024 5:768"},
        {"leaving", [] { pressKey(VK_TAB); }, "5:512"},
        {"coming back with a click", [&] { click(edit); }, "5:256"},
    });
    EXPECT_EQ(textOf(edit), u"x");
    EXPECT_NE(GetFocus(), button);
}

TEST_F(ControlTest, textIsRewrittenWhileItIsTyped) {
    const HWND edit = add(u"Edit", u"", WS_TABSTOP | ES_AUTOHSCROLL, 5, {10, 10, 200, 32});
    show();
    // As boxes do that take digits alone.
    whenTold = [&](int, int code) {
        std::u16string text = textOf(edit);
        // SetWindowTextW below causes another EN_UPDATE and so comes back in here; that inner call
        // finds nothing to erase and returns, which ends the recursion.
        if (code != EN_UPDATE ||
            std::erase_if(text, [](char16_t unit) { return unit > u'9'; }) == 0)
            return;
        DWORD caret = 0;
        send(edit, EM_GETSEL, reinterpret_cast<WPARAM>(&caret));
        SetWindowTextW(edit, text.c_str());
        // The erased character stood before the caret, so the caret goes back by one from where it
        // was before the text was replaced. This counts on characters that arrive one at a time.
        send(edit, EM_SETSEL, caret - 1, caret - 1);
    };
    // Left puts the caret between 1 and 2. The a makes 1a2 and is erased, with the caret back at
    // 1; the 3 gives 132, and the b goes the way of the a.
    typeText(u"12");
    pressKey(VK_LEFT);
    typeText(u"a3b");
    EXPECT_EQ(textOf(edit), u"132");
}

TEST_F(ControlTest, editOfSeveralLines) {
    const HWND edit = add(u"Edit", u"one\r\ntwo", WS_TABSTOP | ES_MULTILINE | ES_WANTRETURN, 5,
                          {10, 10, 200, 80});
    show();
    // With ES_MULTILINE, SetWindowTextW tells neither EN_UPDATE nor EN_CHANGE. Place 5 is the
    // start of the second line, as one and its line break take five units.
    run({
        {"text from code", [&] { SetWindowTextW(edit, u"one\r\ntwo"); }, ""},
        {"typing", [&] { send(edit, EM_SETSEL, 5, 5), typeText(u"x"); }, "5:1024 5:768"},
        {"Enter", [] { pressKey(VK_RETURN); }, "5:1024 5:768"},
        {"Tab leaves", [] { pressKey(VK_TAB); }, ""},
    });
    EXPECT_EQ(textOf(edit), u"one\r\nx\r\ntwo");
    // The x ends at 6 and the line break after it at 8. The low word is the start, the high word
    // the end; the whole text has 3 + 2 + 1 + 2 + 3 = 11 units.
    EXPECT_EQ(send(edit, EM_GETSEL), MAKELONG(8, 8));
    send(edit, EM_SETSEL, 0, -1);
    EXPECT_EQ(send(edit, EM_GETSEL), MAKELONG(0, 11));
}

TEST_F(ControlTest, readOnlyTextLeavesEnterToTheDialog) {
    for (const char16_t* className : {u"Edit", u"RICHEDIT50W"}) {
        const HWND text =
            add(className, u"text", WS_TABSTOP | ES_MULTILINE | ES_READONLY, 5, {10, 10, 200, 80});
        show();
        SetFocus(text);
        std::vector<WPARAM> keys;
        swallows = [&](UINT message, WPARAM wParam) {
            if (message == WM_KEYDOWN)
                keys.push_back(wParam);
            return false;
        };
        replaceProcedure(text);
        // The test adds no button, yet Enter and Escape reach the parent as the commands IDOK and
        // IDCANCEL, 1 and 2.
        run({
            {"typing", [] { typeText(u"x"); }, ""},
            {"Enter", [] { pressKey(VK_RETURN); }, "1:0"},
            {"Escape", [] { pressKey(VK_ESCAPE); }, "2:0"},
        });
        // The replaced procedure still sees the keys that the dialog acts on. X is a virtual key,
        // which has no case.
        EXPECT_EQ(keys, (std::vector<WPARAM>{'X', VK_RETURN, VK_ESCAPE}));
        EXPECT_EQ(textOf(text), u"text");
        DestroyWindow(text);
    }
}

TEST_F(ControlTest, replacedProcedureDecidesWhatTheControlGets) {
    const HWND edit = add(u"Edit", u"", WS_TABSTOP, 5, {10, 10, 200, 32});
    const HWND button = add(u"Button", u"Push", WS_TABSTOP, 6, {10, 40, 100, 62});
    show();
    replaceProcedure(edit);
    // WM_KEYDOWN of the same key goes through; the letter is lost because WM_CHAR is what inserts
    // it.
    swallows = [](UINT message, WPARAM wParam) { return message == WM_CHAR && wParam == u'b'; };
    typeText(u"abc");
    EXPECT_EQ(textOf(edit), u"ac");

    // Must come before the button's turn, since replaceProcedure() is about to overwrite
    // previousProcedure.
    SetWindowLongPtrW(edit, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(previousProcedure));
    replaceProcedure(button);
    swallows = [](UINT message, WPARAM) { return message == WM_LBUTTONDOWN; };
    run({{"click that is swallowed", [&] { click(button); }, ""}});
    swallows = [](UINT, WPARAM) { return false; };
    // The 5:512 comes only now: the press is also what moves the focus, so after the swallowed
    // click the edit still had it.
    run({{"click that goes on", [&] { click(button); }, "5:512 6:0"}});
}

TEST_F(ControlTest, buttons) {
    const HWND push = add(u"Button", u"&Push", WS_TABSTOP | WS_GROUP, 5, {10, 10, 100, 32});
    const HWND box =
        add(u"Button", u"&Box", WS_TABSTOP | WS_GROUP | BS_AUTOCHECKBOX, 6, {10, 40, 100, 56});
    const HWND first =
        add(u"Button", u"First", WS_TABSTOP | WS_GROUP | BS_AUTORADIOBUTTON, 7, {10, 60, 100, 76});
    // Without WS_GROUP it belongs to the group that First opens. Other opens a new one, so the
    // arrows stay between First and Second.
    const HWND second = add(u"Button", u"Second", BS_AUTORADIOBUTTON, 8, {10, 80, 100, 96});
    const HWND other =
        add(u"Button", u"Other", WS_GROUP | BS_AUTORADIOBUTTON, 9, {10, 100, 100, 116});
    show();
    const auto checked = [&] {
        std::string all;
        // The digits stand for the box, First, Second and Other, in this order.
        for (HWND window : {box, first, second, other})
            all += send(window, BM_GETCHECK) ? '1' : '0';
        return all;
    };
    // BM_CLICK is told like the click of a person, BM_SETCHECK is not.
    run({
        {"click", [&] { click(push); }, "5:0"},
        {"click by code", [&] { send(push, BM_CLICK); }, "5:0"},
        {"space", [] { pressKey(VK_SPACE); }, "5:0"},
        {"check by code", [&] { send(other, BM_SETCHECK, BST_CHECKED); }, ""},
        {"click on a check box", [&] { click(box); }, "6:0"},
        {"click on a radio button", [&] { click(first); }, "7:0"},
    });
    EXPECT_EQ(checked(), "1101");
    // A radio button tells a click even when it is already on. Up goes from Second to First and
    // from there round to Second; Alt+B turns the box off again, which leaves 0011.
    run({
        {"the next in the group", [&] { click(second); }, "8:0"},
        {"the same again", [&] { click(second); }, "8:0"},
        {"arrow", [] { pressKey(VK_UP); }, "7:0"},
        {"arrow round the group", [] { pressKey(VK_UP); }, "8:0"},
        {"access key", [] { pressKey('B', {.alt = true}); }, "6:0"},
    });
    EXPECT_EQ(checked(), "0011");
    EnableWindow(push, FALSE);
    run({
        {"click on a disabled button", [&] { click(push); }, ""},
        {"its access key", [] { pressKey('P', {.alt = true}); }, ""},
    });
}

TEST_F(ControlTest, dropDownList) {
    const HWND box = add(WC_COMBOBOXEXW, u"", WS_TABSTOP | CBS_DROPDOWNLIST, 5, {10, 10, 130, 522});
    const auto insert = [&](INT_PTR index, const char16_t* text) {
        COMBOBOXEXITEMW item{};
        item.mask = CBEIF_TEXT;
        item.iItem = index;
        item.pszText = const_cast<LPWSTR>(text);
        return send(box, CBEM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&item));
    };
    // -1 appends, and 0 goes before A4. With two items in the box, 3 lies beyond the end and is
    // refused, while 2 equals the count and appends, so the order is A3, A4, Letter.
    EXPECT_EQ(insert(-1, u"A4"), 0);
    EXPECT_EQ(insert(0, u"A3"), 0);
    EXPECT_EQ(insert(3, u"lost"), -1);
    EXPECT_EQ(insert(2, u"Letter"), 2);
    EXPECT_EQ(send(box, CB_GETCURSEL), CB_ERR);
    send(box, CB_SETITEMDATA, 2, 0x7FFFFFFF);
    EXPECT_EQ(send(box, CB_GETITEMDATA, 2), 0x7FFFFFFF);
    EXPECT_EQ(send(box, CB_GETITEMDATA, 3), CB_ERR);
    // The height that was asked for is that of the open list.
    RECT closed, open;
    GetWindowRect(box, &closed);
    send(box, CB_GETDROPPEDCONTROLRECT, 0, reinterpret_cast<LPARAM>(&open));
    EXPECT_EQ(closed.bottom - closed.top, 22);
    EXPECT_EQ(open.bottom - open.top, 512);

    show();
    // 7 is CBN_DROPDOWN, 8 CBN_CLOSEUP and 1 CBN_SELCHANGE, which comes only when a person changes
    // the choice. A key on the closed box changes it without opening the list: up goes from Letter
    // at 2 to A4 at 1.
    run({
        {"chosen by code", [&] { send(box, CB_SETCURSEL, 1); }, ""},
        {"chosen with the mouse", [&] { EXPECT_TRUE(choose(box, u"Letter")); }, "5:7 5:8 5:1"},
        {"the same again", [&] { EXPECT_TRUE(choose(box, u"Letter")); }, "5:7 5:8"},
        {"chosen with a key", [] { pressKey(VK_UP); }, "5:1"},
        {"given up", [&] { click(box), pressKey(VK_ESCAPE); }, "5:7 5:8"},
        {"chosen after that", [&] { EXPECT_TRUE(choose(box, u"A3")); }, "5:7 5:8 5:1"},
        {"looked for in vain", [&] { EXPECT_FALSE(choose(box, u"B5")); }, "5:7 5:8"},
        {"chosen after that", [&] { EXPECT_TRUE(choose(box, u"A4")); }, "5:7 5:8 5:1"},
        {"emptied", [&] { send(box, CB_RESETCONTENT); }, ""},
    });
    EXPECT_EQ(send(box, CB_GETCOUNT), 0);
}

TEST_F(ControlTest, listBox) {
    const HWND list =
        add(u"ListBox", u"", WS_TABSTOP | WS_VSCROLL | LBS_NOTIFY, 5, {10, 10, 130, 90});
    for (const char16_t* text : {u"One", u"Two", u"Three"})
        sendText(list, LB_ADDSTRING, text);
    send(list, LB_SETITEMDATA, 1, -7);
    EXPECT_EQ(send(list, LB_GETITEMDATA, 1), -7);
    EXPECT_EQ(send(list, LB_GETITEMDATA, 3), LB_ERR);
    EXPECT_EQ(send(list, LB_GETCURSEL), LB_ERR);
    show();
    // A list box has nothing to open or close, so choosing the same row again is silent.
    run({
        {"chosen by code", [&] { send(list, LB_SETCURSEL, 0); }, ""},
        {"chosen with the mouse", [&] { EXPECT_TRUE(choose(list, u"Three")); }, "5:1"},
        {"the same again", [&] { EXPECT_TRUE(choose(list, u"Three")); }, ""},
        {"chosen with a key", [] { pressKey(VK_UP); }, "5:1"},
        {"emptied", [&] { send(list, LB_RESETCONTENT); }, ""},
    });
    EXPECT_EQ(send(list, LB_GETCOUNT), 0);
}

TEST_F(ControlTest, scrollBarAsksForMovements) {
    const HWND bar = add(u"SCROLLBAR", u"", SBS_VERT, 5, {10, 10, 27, 210});
    SCROLLINFO info{};
    info.cbSize = sizeof info;
    info.fMask = SIF_RANGE | SIF_PAGE | SIF_DISABLENOSCROLL;
    info.nMax = 1000;
    info.nPage = 100;
    SetScrollInfo(bar, SB_CTL, &info, TRUE);
    std::vector<int> codes;
    answers[WM_VSCROLL] = [&](WPARAM wParam, LPARAM lParam) {
        EXPECT_EQ(reinterpret_cast<HWND>(lParam), bar);
        codes.push_back(LOWORD(wParam));
        return 0;
    };
    const auto position = [&] {
        // info is shared with the code around: from here on its mask is SIF_POS, so the later
        // SetScrollInfo() sets the position and leaves range and page as they are.
        info.fMask = SIF_POS;
        GetScrollInfo(bar, SB_CTL, &info);
        return info.nPos;
    };
    show();
    // The bar is 200 high: 195 hits the lower arrow, and 150 the track below the thumb, which
    // stands at the top. Letting go adds SB_ENDSCROLL.
    click(bar, {8, 195});
    EXPECT_EQ(codes, (std::vector<int>{SB_LINEDOWN, SB_ENDSCROLL}));
    codes.clear();
    click(bar, {8, 150});
    EXPECT_EQ(codes, (std::vector<int>{SB_PAGEDOWN, SB_ENDSCROLL}));
    // Whether it moves is the parent's decision.
    EXPECT_EQ(position(), 0);
    info.nPos = 5000;
    // The largest position is nMax - nPage + 1, here 1000 - 100 + 1 = 901, so 5000 is cut to that.
    EXPECT_EQ(SetScrollInfo(bar, SB_CTL, &info, TRUE), 901);
    EXPECT_EQ(position(), 901);
}
