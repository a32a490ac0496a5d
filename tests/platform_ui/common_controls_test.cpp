/*
 * Drives list views, trees, tabs, up-down controls and tooltips as a person and as code would, and
 * checks what their parent gets to hear. A handler for WM_NOTIFY turns the notices it knows into
 * short words and collects them; run() does a step, lets the windows work and compares the words
 * of that step with the expected ones. The steps of a run build on each other, so each begins with
 * the state that the last one left. A test can also set whenNotified to answer a notice, for
 * example to refuse a change.
 */
#include <commctrl.h>

#include <functional>

#include "platform_ui/support/window_fixture.h"

using namespace platform;

namespace {

// Writes down what lists, trees and tabs tell their parent.
class CommonControlTest : public WindowTest {
protected:
    struct Step {
        const char* description;
        std::function<void()> act;
        std::string told;
    };

    CommonControlTest() {
        answers[WM_NOTIFY] = [this](WPARAM, LPARAM lParam) {
            const auto* header = reinterpret_cast<const NMHDR*>(lParam);
            // Codes that describe() doesn't know give an empty line and leave no trace, so an
            // expected empty string doesn't mean that no WM_NOTIFY came.
            if (std::string line = describe(*header); !line.empty())
                notices_ += (notices_.empty() ? "" : " ") + line;
            // Comes after the line is written, since the callback may destroy the control, and
            // describe() still has to ask a tab control for its choice.
            return whenNotified ? whenNotified(*header) : 0;
        };
    }

    std::string takeNotices() { return std::exchange(notices_, {}); }
    void run(const std::vector<Step>& steps) {
        // Drops what the setup and show() caused, so that the first step answers for its own
        // notices alone.
        takeNotices();
        for (const Step& step : steps) {
            step.act();
            letWindowsWork();
            EXPECT_EQ(step.told, takeNotices()) << step.description;
        }
    }

    std::function<INT_PTR(const NMHDR&)> whenNotified;

private:
    // The code decides which record the header begins, so a cast is valid only under its own case.
    static std::string describe(const NMHDR& header) {
        const auto number = [](auto value) { return std::to_string(value); };
        switch (header.code) {
            case LVN_ITEMCHANGED: {
                // Reads row/parameter:old state>new state. In the states 1 is the focus and 2 the
                // selection, so item1/11:0>3 says that row 1 with parameter 11 got both.
                const auto& change = reinterpret_cast<const NMLISTVIEW&>(header);
                return "item" + number(change.iItem) + "/" + number(change.lParam) + ":" +
                       number(change.uOldState) + ">" + number(change.uNewState);
            }
            case NM_CLICK:
                return "click" + number(reinterpret_cast<const NMITEMACTIVATE&>(header).iItem);
            case NM_DBLCLK:
                return "double" + number(reinterpret_cast<const NMITEMACTIVATE&>(header).iItem);
            case TVN_SELCHANGEDW: {
                // Items are named by their parameter, as handles can differ from run to run. 0
                // stands for no item, so the parameters in the tree test start at 1.
                const auto& change = reinterpret_cast<const NMTREEVIEWW&>(header);
                return "tree" + number(change.itemOld.lParam) + ">" + number(change.itemNew.lParam);
            }
            case TCN_SELCHANGE:
                // The record carries no index, and by the time of this notice the choice has
                // already changed, so the control is asked.
                return "tab" + number(SendMessageW(header.hwndFrom, TCM_GETCURSEL, 0, 0));
            case UDN_DELTAPOS: {
                // iPos is the position before the change and iDelta the proposed step, which the
                // parent can still refuse.
                const auto& change = reinterpret_cast<const NMUPDOWN&>(header);
                return "delta" + number(change.iPos) + "," + number(change.iDelta);
            }
        }
        return {};
    }

    std::string notices_;
};

class ListViewTest : public CommonControlTest {
protected:
    HWND addList(DWORD style) {
        const HWND list = add(WC_LISTVIEWW, nullptr,
                              style | WS_TABSTOP | WS_BORDER | LVS_SINGLESEL | LVS_SHAREIMAGELISTS |
                                  LVS_SHOWSELALWAYS,
                              1, {10, 10, 310, 80});
        for (const char16_t* title : {u"Name", u"Value"}) {
            LVCOLUMNW column{};
            column.mask = LVCF_TEXT | LVCF_WIDTH | LVCF_SUBITEM;
            column.cx = 120;
            column.pszText = const_cast<LPWSTR>(title);
            send(list, LVM_INSERTCOLUMNW, columns_++, &column);
        }
        for (const char16_t* text : {u"first", u"second", u"third"})
            insert(list, text);
        return list;
    }
    LRESULT insert(HWND list, const char16_t* text) {
        LVITEMW item{};
        item.mask = LVIF_TEXT | LVIF_PARAM;
        // Beyond the end, so the row is appended; the message gives back the index that the row
        // really got.
        item.iItem = 100;
        item.pszText = const_cast<LPWSTR>(text);
        // Ten more than the number of rows before the insertion: the rows of addList() get 10, 11
        // and 12.
        item.lParam = 10 + SendMessageW(list, LVM_GETITEMCOUNT, 0, 0);
        return send(list, LVM_INSERTITEMW, 0, &item);
    }
    static LRESULT send(HWND list, UINT message, WPARAM wParam, void* record) {
        return SendMessageW(list, message, wParam, reinterpret_cast<LPARAM>(record));
    }
    static void setState(HWND list, int row, UINT state) {
        LVITEMW item{};
        // The mask names both bits, so state 0 clears both. Row -1 means all rows.
        item.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
        item.state = state;
        send(list, LVM_SETITEMSTATE, static_cast<WPARAM>(row), &item);
    }
    static int selected(HWND list) {
        return static_cast<int>(
            SendMessageW(list, LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED));
    }

private:
    WPARAM columns_ = 0;
};

TEST_F(ListViewTest, TellsEachChangeOfItsRowsOnce) {
    const HWND list = addList(LVS_REPORT);
    show();
    // Row 0 has the focus without the selection before the first click, hence 1>0. The row that
    // loses its state is told before the one that gains it, and setting a state that a row already
    // has tells nothing.
    run({
        {"a click", [&] { choose(list, u"second"); }, "item0/10:1>0 item1/11:0>3 click1"},
        {"the next row by key", [&] { pressKey(VK_DOWN); }, "item1/11:3>0 item2/12:0>3"},
        {"by code", [&] { setState(list, 0, LVIS_SELECTED | LVIS_FOCUSED); },
         "item2/12:3>0 item0/10:0>3"},
        {"by code again", [&] { setState(list, 0, LVIS_SELECTED | LVIS_FOCUSED); }, ""},
        {"a double click", [&] { doubleClick(list); }, "item0/10:3>0 item1/11:0>3 click1 double1"},
        {"a click beside all rows",
         [&] {
             // The two columns of 120 end at 240, so x 290 hits no row: the selection goes, the
             // focus stays, and the click carries index -1.
             click(list, {290, 30});
         },
         "item1/11:3>1 click-1"},
        {"an insertion", [&] { EXPECT_EQ(3, insert(list, u"fourth")); }, ""},
        {"a deletion", [&] { EXPECT_TRUE(SendMessageW(list, LVM_DELETEITEM, 3, 0)); }, ""},
        {"all rows lose their state", [&] { setState(list, -1, 0); }, "item1/11:1>0"},
    });
}

TEST_F(ListViewTest, DeletingTheChosenRowChoosesNoOther) {
    const HWND list = addList(LVS_REPORT);
    setState(list, 1, LVIS_SELECTED | LVIS_FOCUSED);
    EXPECT_EQ(1, selected(list));
    EXPECT_TRUE(SendMessageW(list, LVM_DELETEITEM, 1, 0));
    EXPECT_EQ(-1, selected(list));
    EXPECT_FALSE(SendMessageW(list, LVM_DELETEITEM, 2, 0));
    EXPECT_TRUE(SendMessageW(list, LVM_DELETEALLITEMS, 0, 0));
    EXPECT_EQ(0, SendMessageW(list, LVM_GETITEMCOUNT, 0, 0));
    EXPECT_EQ(0, insert(list, u"new"));
    EXPECT_EQ(-1, selected(list));
}

TEST_F(ListViewTest, BothViewsShowTheSameRows) {
    const HWND list = addList(LVS_REPORT);
    show();
    choose(list, u"third");
    const LONG_PTR style = GetWindowLongPtrW(list, GWL_STYLE);
    // LVS_ICON is 0, so the bits of the type must be cleared first; adding it alone would leave
    // the report view on.
    SetWindowLongPtrW(list, GWL_STYLE, (style & ~LVS_TYPEMASK) | LVS_ICON | LVS_AUTOARRANGE);
    EXPECT_EQ(2, selected(list));
    SendMessageW(list, LVM_SETICONSPACING, 0, MAKELONG(90, 60));
    letWindowsWork();
    EXPECT_TRUE(choose(list, u"first"));
    EXPECT_EQ(0, selected(list));
    SetWindowLongPtrW(list, GWL_STYLE, style);
    EXPECT_EQ(0, selected(list));

    WCHAR text[4];
    LVITEMW cell{};
    cell.iSubItem = 1;
    cell.pszText = const_cast<LPWSTR>(u"value");
    EXPECT_TRUE(send(list, LVM_SETITEMTEXTW, 0, &cell));
    cell.pszText = text;
    // The limit counts the closing zero: value is cut to val, while the answer 3 leaves the zero
    // out.
    cell.cchTextMax = 4;
    EXPECT_EQ(3, send(list, LVM_GETITEMTEXTW, 0, &cell));
    EXPECT_EQ(std::u16string(u"val"), text);
}

TEST_F(ListViewTest, MayBeDestroyedWhileItTells) {
    const HWND list = addList(LVS_REPORT);
    show();
    // Set after show(), so that the click sets it off. A click changes two rows before it is told
    // itself, so the list is destroyed in the middle of its own work and must not touch its data
    // once the notice returns.
    whenNotified = [&](const NMHDR& header) {
        if (header.code == LVN_ITEMCHANGED)
            DestroyWindow(list);
        return 0;
    };
    choose(list, u"second");
    letWindowsWork();
    EXPECT_FALSE(IsWindow(list));
}

TEST_F(ListViewTest, TheProgramWritesTheTipsOfItsRows) {
    const HWND list = addList(LVS_REPORT);
    SendMessageW(list, LVM_SETEXTENDEDLISTVIEWSTYLE, 0, LVS_EX_INFOTIP | LVS_EX_FULLROWSELECT);
    show();
    constexpr POINT secondRow{20, 38};
    EXPECT_EQ(u"", restMouse(list, secondRow));
    whenNotified = [&](const NMHDR& header) {
        if (header.code == LVN_GETINFOTIPW) {
            // The record is const here, but the text it points to is not. One digit is enough up
            // to row 9; row 1 gives the text expected below.
            const auto& tip = reinterpret_cast<const NMLVGETINFOTIPW&>(header);
            *tip.pszText = static_cast<WCHAR>(u'0' + tip.iItem);
        }
        return 0;
    };
    EXPECT_EQ(u"1", restMouse(list, secondRow));
    EXPECT_TRUE(IsWindow(reinterpret_cast<HWND>(SendMessageW(list, LVM_GETTOOLTIPS, 0, 0))));
}

WNDPROC listProcedure;

// Takes the mouse away from the list.
LRESULT CALLBACK ignoreClicks(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // Only the press is held back, as the list chooses its row on that; other messages must go on
    // to the old procedure.
    return message == WM_LBUTTONDOWN
               ? 0
               : CallWindowProcW(listProcedure, window, message, wParam, lParam);
}

TEST_F(ListViewTest, AnswersToAnotherProcedure) {
    const HWND list = addList(LVS_REPORT);
    show();
    listProcedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(list, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(ignoreClicks)));
    // The key moves from row 0 to row 1, which shows that the swallowed click left the focus
    // alone; had it worked, the key would go from row 1 to row 2.
    run({
        {"a click is swallowed", [&] { choose(list, u"second"); }, ""},
        {"a key goes through", [&] { pressKey(VK_DOWN); }, "item0/10:1>0 item1/11:0>3"},
    });
}

TEST_F(CommonControlTest, TipsBelongToPlacesOfAWindow) {
    const HWND picture = add(WC_STATICW, u"", SS_OWNERDRAW, 1, {10, 10, 110, 60});
    const HWND tips = CreateWindowExW(0, TOOLTIPS_CLASSW, nullptr, TTS_NOANIMATE | TTS_NOFADE,
                                      CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT,
                                      dialog, nullptr, nullptr, nullptr);
    TOOLINFOW tool{};
    tool.cbSize = sizeof tool;
    tool.uFlags = TTF_SUBCLASS;
    tool.hwnd = picture;
    tool.uId = 7;
    // In client coordinates of the picture, which is 100 by 50: x 20 lies inside this place, x 70
    // beside it. TTF_SUBCLASS lets the tips watch the picture's mouse messages themselves.
    tool.rect = {0, 0, 50, 50};
    tool.lpszText = const_cast<LPWSTR>(u"<b>Duplex");
    EXPECT_TRUE(SendMessageW(tips, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool)));
    show();
    // The tip comes back as markup, so the angle brackets of the plain text are escaped and don't
    // turn into a bold tag.
    EXPECT_NE(std::u16string::npos, restMouse(picture, {20, 20}).find(u"&lt;b&gt;Duplex"));
    EXPECT_EQ(u"", restMouse(picture, {70, 20}));
    SendMessageW(tips, TTM_DELTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    EXPECT_EQ(u"", restMouse(picture, {20, 20}));
}

class TreeViewTest : public CommonControlTest {
protected:
    static HTREEITEM insert(HWND tree, HTREEITEM parent, const char16_t* text, LPARAM parameter) {
        TVINSERTSTRUCTW insertion{};
        insertion.hParent = parent;
        insertion.hInsertAfter = TVI_LAST;
        insertion.item.mask = TVIF_TEXT | TVIF_PARAM;
        insertion.item.pszText = const_cast<LPWSTR>(text);
        insertion.item.lParam = parameter;
        return reinterpret_cast<HTREEITEM>(
            SendMessageW(tree, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&insertion)));
    }
};

TEST_F(TreeViewTest, TellsWhateverChangesTheChosenItem) {
    const HWND tree = add(WC_TREEVIEWW, nullptr, WS_TABSTOP | TVS_HASBUTTONS | TVS_LINESATROOT, 1,
                          {10, 10, 210, 160});
    const HTREEITEM basic = insert(tree, TVI_ROOT, u"Basic", 1);
    insert(tree, basic, u"Paper", 2);
    insert(tree, basic, u"Tray", 3);
    insert(tree, nullptr, u"Finishing", 4);
    const auto caret = [&] { return SendMessageW(tree, TVM_GETNEXTITEM, TVGN_CARET, 0); };
    const auto remove = [&](HTREEITEM item) {
        return SendMessageW(tree, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(item));
    };
    EXPECT_FALSE(caret());
    SendMessageW(tree, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(basic));
    // The keyboard's arrival chooses the first item. Removing basic takes Paper, the chosen one,
    // along, and the choice falls on Finishing, so 2>4. The second removal passes a handle that is
    // gone, which the tree has to turn down without following it.
    run({
        {"the keyboard comes", [&] { show(); }, "tree0>1"},
        {"a click", [&] { choose(tree, u"Tray"); }, "tree1>3"},
        {"by code",
         [&] { SendMessageW(tree, TVM_SELECTITEM, TVGN_CARET, reinterpret_cast<LPARAM>(basic)); },
         "tree3>1"},
        {"a click again", [&] { choose(tree, u"Tray"); }, "tree1>3"},
        {"a key", [&] { pressKey(VK_UP); }, "tree3>2"},
        {"what holds the chosen item goes", [&] { EXPECT_TRUE(remove(basic)); }, "tree2>4"},
        {"it is gone", [&] { EXPECT_FALSE(remove(basic)); }, ""},
        {"all go", [&] { EXPECT_TRUE(remove(TVI_ROOT)); }, "tree4>0"},
    });
    EXPECT_FALSE(caret());
}

TEST_F(CommonControlTest, TabsTellOnlyWhatAPersonChooses) {
    const HWND tabs = add(WC_TABCONTROLW, nullptr, WS_TABSTOP, 1, {10, 10, 310, 160});
    for (const char16_t* text : {u"Basic", u"Paper", u"Q&A"}) {
        TCITEMW item{};
        item.mask = TCIF_TEXT;
        item.pszText = const_cast<LPWSTR>(text);
        SendMessageW(tabs, TCM_INSERTITEMW, 9, reinterpret_cast<LPARAM>(&item));
    }
    show();
    run({
        {"by code", [&] { EXPECT_EQ(0, SendMessageW(tabs, TCM_SETCURSEL, 1, 0)); }, ""},
        {"a click", [&] { choose(tabs, u"Basic"); }, "tab0"},
        {"a click on the chosen one", [&] { choose(tabs, u"Basic"); }, ""},
        {"a key", [&] { pressKey(VK_RIGHT); }, "tab1"},
        {"refused",
         [&] {
             whenNotified = [&](const NMHDR& header) -> INT_PTR {
                 // A dialog procedure answers WM_NOTIFY through DWLP_MSGRESULT, which counts when
                 // the procedure returns TRUE, so refusing takes both.
                 if (header.code == TCN_SELCHANGING)
                     SetWindowLongPtrW(dialog, DWLP_MSGRESULT, TRUE);
                 return header.code == TCN_SELCHANGING;
             };
             choose(tabs, u"Basic");
         },
         ""},
    });
    EXPECT_EQ(1, SendMessageW(tabs, TCM_GETCURSEL, 0, 0));
    RECT area{0, 0, 300, 150};
    // FALSE turns the rectangle of the control into the area for the pages, whose top lies below
    // the row of tabs; TRUE goes the other way and gives 0 and 150 back.
    SendMessageW(tabs, TCM_ADJUSTRECT, FALSE, reinterpret_cast<LPARAM>(&area));
    EXPECT_GT(area.top, area.left);
    SendMessageW(tabs, TCM_ADJUSTRECT, TRUE, reinterpret_cast<LPARAM>(&area));
    EXPECT_EQ(0, area.top);
    EXPECT_EQ(150, area.bottom);
}

TEST_F(CommonControlTest, ArrowsCountUnlessTheProgramDoes) {
    const HWND field = add(WC_EDITW, u"", WS_TABSTOP, 1, {10, 10, 110, 33});
    const HWND arrows = add(UPDOWN_CLASSW, nullptr, UDS_ALIGNRIGHT | UDS_ARROWKEYS, 2, {});
    // The arrows take their room from the field: together the two still span its 100 pixels.
    SendMessageW(arrows, UDM_SETBUDDY, reinterpret_cast<WPARAM>(field), 0);
    SendMessageW(arrows, UDM_SETRANGE32, static_cast<WPARAM>(-1), 1);
    const auto position = [&] { return SendMessageW(arrows, UDM_GETPOS32, 0, 0); };
    show();
    RECT place;
    GetWindowRect(arrows, &place);
    RECT fieldPlace;
    GetWindowRect(field, &fieldPlace);
    EXPECT_EQ(fieldPlace.right, place.left);
    EXPECT_EQ(100, place.right - fieldPlace.left);
    // The notice comes even when the range stops the step: up at 1 tells delta1,1 but stays at 1,
    // as the delta1,-1 after it shows. In a field 23 high, y 3 hits the upper arrow and y 20 the
    // lower. The -5 set by code ends at -1, the low end of the range.
    run({
        {"up",
         [&] {
             click(arrows, {5, 3});
         },
         "delta0,1"},
        {"up at the end",
         [&] {
             click(arrows, {5, 3});
         },
         "delta1,1"},
        {"down by key", [&] { pressKey(VK_DOWN); }, "delta1,-1"},
        {"refused",
         [&] {
             whenNotified = [&](const NMHDR& header) -> INT_PTR {
                 if (header.code == UDN_DELTAPOS)
                     SetWindowLongPtrW(dialog, DWLP_MSGRESULT, TRUE);
                 return header.code == UDN_DELTAPOS;
             };
             click(arrows, {5, 20});
         },
         "delta0,-1"},
        {"by code", [&] { SendMessageW(arrows, UDM_SETPOS32, 0, -5); }, ""},
    });
    EXPECT_EQ(-1, position());
}

}  // namespace
