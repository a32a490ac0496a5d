/*
 * Works property sheets the way a user would and checks what their pages are told, in which order,
 * and what the sheet returns. The SheetTest fixture makes three pages whose shared procedure
 * records each notification as a word with the page's first letter, such as "leaveB", and looks up
 * the answer to it in answers_. As a sheet blocks its caller, the steps of a test run in a
 * function that is called once the sheet opens. Later tests reach the same sheet through
 * CommonPropertySheetUIW, with callbacks that add pages or a list of printer options.
 */
#include <commctrl.h>
#include <compstui.h>

#include "platform_ui/support/window_fixture.h"
#include "support/dialog_description.h"

using namespace platform;

namespace {

constexpr int boxId = 100;

const DialogDescription pageTemplate{{WS_CHILD | DS_SETFONT, 0, 0, 0, 0, 280, 200}};

// Codes without a name appear as numbers, so an unexpected notification shows up in the comparison
// instead of getting lost.
std::string noticeName(UINT code) {
    switch (code) {
        case PSN_SETACTIVE:
            return "show";
        case PSN_KILLACTIVE:
            return "leave";
        case PSN_APPLY:
            return "apply";
        case PSN_RESET:
            return "reset";
        case PSN_HELP:
            return "help";
        default:
            return std::to_string(code);
    }
}

// A sheet of three pages, each with a check box that marks the page as changed.
class SheetTest : public ::testing::Test {
protected:
    // Only descriptions are made here; a page's window comes into being when it is first shown.
    // The fixture travels in lParam, since the procedure is static and has no other way to it.
    SheetTest() {
        const char16_t* titles[] = {u"Basic", u"Finishing", u"Quality"};
        for (int i = 0; i < 3; ++i) {
            PROPSHEETPAGEW page{};
            page.dwSize = sizeof page;
            page.dwFlags = PSP_DLGINDIRECT | PSP_USETITLE;
            page.pResource = &pageTemplate.header;
            page.pszTitle = titles[i];
            page.pfnDlgProc = procedure;
            page.lParam = reinterpret_cast<LPARAM>(this);
            pages_[i] = CreatePropertySheetPageW(&page);
        }
    }

    // The function works the sheet.
    INT_PTR open(std::function<void(HWND)> function, UINT startPage = 0) {
        PROPSHEETHEADERW header{};
        header.dwSize = sizeof header;
        header.pszCaption = u"Printer";
        header.nPages = 3;
        header.nStartPage = startPage;
        header.phpage = pages_;
        // Has to be set up before PropertySheetW, which returns only after the sheet has closed.
        // It also sets sheet_, which change(), press(), turnTo() and mayApply() search.
        whenDialogOpens([=, this](HWND sheet) {
            sheet_ = sheet;
            function(sheet);
        });
        return PropertySheetW(&header);
    }

    // Hands out the record and empties it, so each comparison covers only what happened since the
    // last one.
    std::string takeTold() { return std::exchange(told_, {}); }
    void change() { click(findControl(sheet_, boxId)); }
    void press(const char16_t* button) { click(findControl(sheet_, button)); }
    void turnTo(const char16_t* page) {
        choose(reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETTABCONTROL, 0, 0)), page);
    }
    bool mayApply() { return IsWindowEnabled(findControl(sheet_, u"Apply")); }

    HPROPSHEETPAGE pages_[3];
    HWND sheet_ = nullptr;
    // What a page answers to a notification.
    std::map<std::string, LONG_PTR> answers_;

private:
    static INT_PTR CALLBACK procedure(HWND page, UINT message, WPARAM, LPARAM lParam) {
        if (message == WM_INITDIALOG) {
            // With WM_INITDIALOG a page receives its own description, from which the fixture and
            // the title are taken.
            const auto& record = *reinterpret_cast<const PROPSHEETPAGEW*>(lParam);
            auto* test = reinterpret_cast<SheetTest*>(record.lParam);
            // Later messages don't carry the description, so the fixture is kept with the window.
            SetWindowLongPtrW(page, GWLP_USERDATA, record.lParam);
            // The title has to be set before tell(), which takes its first letter.
            SetWindowTextW(page, record.pszTitle);
            test->tell(page, "init");
            CreateWindowExW(WS_EX_NOPARENTNOTIFY, u"Button", u"Change",
                            WS_CHILD | WS_VISIBLE | WS_TABSTOP | BS_AUTOCHECKBOX, 20, 20, 100, 16,
                            page, reinterpret_cast<HMENU>(boxId), nullptr, nullptr);
            return TRUE;
        }
        auto* test = reinterpret_cast<SheetTest*>(GetWindowLongPtrW(page, GWLP_USERDATA));
        // Messages that arrive before WM_INITDIALOG find no fixture yet and are left to the
        // default handling.
        if (!test)
            return FALSE;
        // The check box is the only control, so a command means that it was clicked. The sheet
        // then offers Apply.
        if (message == WM_COMMAND)
            SendMessageW(GetParent(page), PSM_CHANGED, reinterpret_cast<WPARAM>(page), 0);
        if (message != WM_NOTIFY)
            return FALSE;
        const std::string name = noticeName(reinterpret_cast<const NMHDR*>(lParam)->code);
        const auto answer = test->answers_.find(test->tell(page, name));
        // Written each time, also as 0 for consent, because an earlier refusal would otherwise
        // remain in place as the answer.
        SetWindowLongPtrW(page, DWLP_MSGRESULT,
                          answer == test->answers_.end() ? 0 : answer->second);
        return TRUE;
    }

    std::string tell(HWND page, const std::string& what) {
        const std::u16string title = textOf(page);
        // One letter is enough, as B, F and Q differ.
        const std::string line = what + char(title[0]);
        told_ += (told_.empty() ? "" : " ") + line;
        return line;
    }

    std::string told_;
};

}  // namespace

TEST_F(SheetTest, pagesAreMadeWhenTheyAreShownAndOnlyTheyAreAsked) {
    EXPECT_EQ(open([this](HWND) {
                  EXPECT_EQ(takeTold(), "initB showB");
                  EXPECT_FALSE(mayApply());
                  turnTo(u"Quality");
                  EXPECT_EQ(takeTold(), "leaveB initQ showQ");
                  turnTo(u"Basic");
                  // Basic is shown again without a second "init", since its window was kept.
                  EXPECT_EQ(takeTold(), "leaveQ showB");
                  press(u"OK");
              }),
              1);
    // Only the page in view is asked to leave, then the pages that were made are applied in their
    // order. Finishing was never shown and hears nothing.
    EXPECT_EQ(takeTold(), "leaveB applyB applyQ");
}

// The process may end with them.
TEST_F(SheetTest, pagesMayStayWithoutASheet) {
    for (const HPROPSHEETPAGE page : pages_)
        EXPECT_TRUE(page);
}

TEST_F(SheetTest, cancelTellsThePagesThatWereShown) {
    EXPECT_EQ(open(
                  [this](HWND) {
                      EXPECT_EQ(takeTold(), "initF showF");
                      pressKey(VK_ESCAPE);
                  },
                  1),
              0);
    EXPECT_EQ(takeTold(), "resetF");
}

TEST_F(SheetTest, applyIsOfferedWhileSomethingIsChanged) {
    EXPECT_EQ(open([this](HWND) {
                  change();
                  EXPECT_TRUE(mayApply());
                  takeTold();
                  press(u"Apply");
                  // Apply runs the same steps as OK, but the page is shown again because the sheet
                  // stays open.
                  EXPECT_EQ(takeTold(), "leaveB applyB showB");
                  EXPECT_FALSE(mayApply());
                  // The sheet still returns 1 after Cancel, because the changes were applied
                  // before.
                  press(u"Cancel");
              }),
              1);
}

TEST_F(SheetTest, aPageThatRefusesStays) {
    answers_["leaveB"] = PSNRET_INVALID_NOCHANGEPAGE;
    open([this](HWND sheet) {
        takeTold();
        turnTo(u"Quality");
        press(u"OK");
        // Both turning the page and OK begin by asking the page to leave. Its refusal ends them
        // there, so nothing is applied and no other page is made.
        EXPECT_EQ(takeTold(), "leaveB leaveB");
        EXPECT_EQ(textOf(reinterpret_cast<HWND>(SendMessageW(sheet, PSM_GETCURRENTPAGEHWND, 0, 0))),
                  u"Basic");
        EXPECT_EQ(SendMessageW(reinterpret_cast<HWND>(SendMessageW(sheet, PSM_GETTABCONTROL, 0, 0)),
                               TCM_GETCURSEL, 0, 0),
                  0);

        // Replaces the whole map, so leaving Basic is allowed again and only applying it fails.
        answers_ = {{"applyB", PSNRET_INVALID}};
        turnTo(u"Quality");
        takeTold();
        press(u"OK");
        // The page that was wrong is shown.
        EXPECT_EQ(takeTold(), "leaveQ applyB showB");
        EXPECT_TRUE(IsWindow(sheet));
        press(u"Cancel");
    });
}

TEST_F(SheetTest, keysReachAllPagesAndButtons) {
    open([this](HWND) {
        EXPECT_EQ(textOf(GetFocus()), u"Change");
        pressKey(VK_TAB);
        EXPECT_EQ(textOf(GetFocus()), u"OK");
        pressKey(VK_TAB, {.shift = true});
        EXPECT_EQ(textOf(GetFocus()), u"Change");
        takeTold();
        pressKey(VK_TAB, {.control = true});
        EXPECT_EQ(takeTold(), "leaveB initF showF");
        EXPECT_EQ(textOf(GetFocus()), u"Change");
        pressKey(VK_SPACE);
        EXPECT_TRUE(mayApply());
        pressKey('A', {.alt = true});
        // Alt and A presses Apply, which leaves nothing changed; Return then stands for OK and
        // closes the sheet.
        EXPECT_FALSE(mayApply());
        pressKey(VK_RETURN);
    });
    EXPECT_FALSE(IsWindow(sheet_));
}

namespace {

std::vector<int> reasons;
HPROPSHEETPAGE* madePages;

LONG CALLBACK innerMaker(PROPSHEETUI_INFO* info, LPARAM) {
    // The 10 tells the calls of this function from those of outerMaker in the common record.
    reasons.push_back(10 + info->Reason);
    if (info->Reason == PROPSHEETUI_REASON_INIT) {
        LONG_PTR added = 0;
        for (int i = 0; i < 3; ++i)
            added = info->pfnComPropSheet(info->hComPropSheet, CPSFUNC_ADD_HPROPSHEETPAGE,
                                          reinterpret_cast<LPARAM>(madePages[i]), 0);
        // The variable holds the answer for the page added last, so the sheet starts with Quality.
        EXPECT_TRUE(info->pfnComPropSheet(info->hComPropSheet, CPSFUNC_SET_HSTARTPAGE, added, 0));
    } else if (info->Reason == PROPSHEETUI_REASON_DESTROY) {
        info->pfnComPropSheet(info->hComPropSheet, CPSFUNC_SET_RESULT, 0, CPSUI_OK);
    }
    return 1;
}

// Names the sheet, and leaves its pages to another one.
LONG CALLBACK outerMaker(PROPSHEETUI_INFO* info, LPARAM parameter) {
    reasons.push_back(info->Reason);
    if (info->Reason == PROPSHEETUI_REASON_GET_INFO_HEADER)
        reinterpret_cast<PROPSHEETUI_INFO_HEADER*>(parameter)->pTitle =
            const_cast<LPWSTR>(u"Preferences");
    // Adding innerMaker calls it at once, within this call. The comparison turns its answer into
    // success or failure of this function.
    if (info->Reason == PROPSHEETUI_REASON_INIT)
        return info->pfnComPropSheet(info->hComPropSheet, CPSFUNC_ADD_PFNPROPSHEETUIW,
                                     reinterpret_cast<LPARAM>(&innerMaker), 0) != 0;
    return 1;
}

}  // namespace

TEST_F(SheetTest, commonSheetTakesPagesOfSeveralMakers) {
    madePages = pages_;
    reasons.clear();
    DWORD result = 0;
    // This sheet isn't opened by open(), so sheet_ is not set and the helpers that search it can't
    // be used here.
    whenDialogOpens([this](HWND sheet) {
        EXPECT_EQ(textOf(sheet), u"Preferences");
        EXPECT_EQ(takeTold(), "initQ showQ");
        pressKey(VK_RETURN);
    });
    EXPECT_GT(CommonPropertySheetUIW(nullptr, outerMaker, 0, &result), 0);
    EXPECT_EQ(result, static_cast<DWORD>(CPSUI_OK));
    // Read from left to right: the outer function starts (0), the inner one within it (10), the
    // outer one is asked for the title (1), then the inner (12) and the outer one (2) are taken
    // down.
    EXPECT_EQ(reasons, (std::vector<int>{0, 10, 1, 12, 2}));
}

namespace {

// The options of a printer without pages of its own: a choice, a number, a text and a hidden one.
struct Options {
    WCHAR code[9] = u"0815";
    OPTPARAM sizes[3] = {
        {sizeof(OPTPARAM), 0, 0, const_cast<LPWSTR>(u"A4"), 0, 0, {}},
        {sizeof(OPTPARAM), 0, 0, const_cast<LPWSTR>(u"A3"), 0, 0, {}},
        {sizeof(OPTPARAM), OPTPF_DISABLED, 0, const_cast<LPWSTR>(u"B5"), 0, 0, {}}};
    // The limits are in the second entry: 1 is the lowest number and 9 the highest.
    OPTPARAM numbers[2] = {{}, {sizeof(OPTPARAM), 0, 0, nullptr, 1, 9, {}}};
    // The 9 is the room for the text with its closing zero, the length of code.
    OPTPARAM texts[2] = {{}, {sizeof(OPTPARAM), 0, 0, nullptr, 9, 0, {}}};
    OPTTYPE types[3] = {{sizeof(OPTTYPE), TVOT_LISTBOX, 0, 3, 0, sizes, 0, {}, {}},
                        {sizeof(OPTTYPE), TVOT_UDARROW, 0, 2, 0, numbers, 0, {}, {}},
                        {sizeof(OPTTYPE), TVOT_EDITBOX, 0, 2, 0, texts, 0, {}, {}}};
    OPTITEM lines[4] = {};
    std::vector<std::pair<WORD, OPTITEM*>> events;

    Options() {
        const char16_t* names[] = {u"Size", u"Copies", u"Code", u"Secret"};
        for (int i = 0; i < 4; ++i) {
            lines[i].cbSize = sizeof(OPTITEM);
            lines[i].Flags = OPTIF_CALLBACK | (i == 3 ? OPTIF_HIDE : 0);
            lines[i].pName = const_cast<LPWSTR>(names[i]);
            // The hidden line is the fourth and has no type, as there are only three.
            lines[i].pOptType = i < 3 ? &types[i] : nullptr;
        }
        lines[1].Sel = 2;
        // The text is edited in place, so code itself shows the result.
        lines[2].pSel = code;
    }
};

LONG CALLBACK optionMaker(PROPSHEETUI_INFO* info, LPARAM parameter) {
    // The options are added once, at the start; every other call is merely confirmed.
    if (info->Reason != PROPSHEETUI_REASON_INIT)
        return 1;
    auto& options = *reinterpret_cast<Options*>(parameter);
    COMPROPSHEETUI source{};
    source.cbSize = sizeof source;
    source.UserData = static_cast<ULONG_PTR>(parameter);
    // Without captures the lambda can serve as a plain function pointer. It finds the options
    // through UserData instead.
    source.pfnCallBack = [](CPSUICBPARAM* event) -> LONG {
        reinterpret_cast<Options*>(event->UserData)
            ->events.push_back({event->Reason, event->pCurItem});
        return CPSUICB_ACTION_NONE;
    };
    source.pOptItem = options.lines;
    source.cOptItem = 4;
    source.pDlgPage = CPSUI_PDLGPAGE_ADVDOCPROP;
    source.pOptItemName = const_cast<LPWSTR>(u"Printer");
    return info->pfnComPropSheet(info->hComPropSheet, CPSFUNC_ADD_PCOMPROPSHEETUIW,
                                 reinterpret_cast<LPARAM>(&source), 0) != 0;
}

}  // namespace

TEST(OptionPage, changesTheOptionsOfItsMaker) {
    Options options;
    whenDialogOpens([&](HWND sheet) {
        const HWND page = reinterpret_cast<HWND>(SendMessageW(sheet, PSM_GETCURRENTPAGEHWND, 0, 0));
        // The tree is the first child of the page. The fields 100 and 101 beside it serve
        // whichever line is selected in the tree.
        const HWND tree = GetWindow(page, GW_CHILD);
        const HWND choices = GetDlgItem(page, 100);
        const HWND text = GetDlgItem(page, 101);
        EXPECT_FALSE(choose(tree, u"Secret"));
        // The tree shows each line as name and value, so the texts searched here also check the
        // current values.
        ASSERT_TRUE(choose(tree, u"Size: A4"));
        // B5 is in the list but disabled, so it can't be chosen.
        EXPECT_FALSE(choose(choices, u"B5"));
        ASSERT_TRUE(choose(choices, u"A3"));
        ASSERT_TRUE(choose(tree, u"Copies: 2"));
        SetFocus(text);
        pressKey(VK_UP);
        // Selects the whole number, so the typed digits replace it. The 1 is accepted, but 12
        // would exceed 9.
        SendMessageW(text, EM_SETSEL, 0, -1);
        typeText(u"12");
        ASSERT_TRUE(choose(tree, u"Code: 0815"));
        SetFocus(text);
        pressKey(VK_END);
        pressKey(VK_BACK);
        ASSERT_TRUE(choose(tree, u"Size: A3"));
        pressKey(VK_RETURN);
    });
    EXPECT_GT(
        CommonPropertySheetUIW(nullptr, optionMaker, reinterpret_cast<LPARAM>(&options), nullptr),
        0);
    EXPECT_EQ(options.lines[0].Sel, 1);
    // Of the number that was too large the part counts that wasn't.
    EXPECT_EQ(options.lines[1].Sel, 1);
    EXPECT_EQ(options.code, std::u16string(u"081"));
    OPTITEM* lines = options.lines;
    // Copies appears twice, once for the Up key and once for the 1; the rejected 2 reports
    // nothing. The last event comes from OK and concerns no single line, so its item is null.
    EXPECT_EQ(options.events,
              (std::vector<std::pair<WORD, OPTITEM*>>{{CPSUICB_REASON_SEL_CHANGED, &lines[0]},
                                                      {CPSUICB_REASON_SEL_CHANGED, &lines[1]},
                                                      {CPSUICB_REASON_SEL_CHANGED, &lines[1]},
                                                      {CPSUICB_REASON_SEL_CHANGED, &lines[2]},
                                                      {CPSUICB_REASON_APPLYNOW, nullptr}}));
}
