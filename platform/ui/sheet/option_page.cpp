/*
 * Shows a program's OPTITEMs as a property page: a tree with a line for each option that isn't
 * hidden and, below it, a control that changes the chosen one. Choosing a line sets current_, and
 * showControl fits the control to its type. A change there runs through takeFromControl into the
 * option, then tellChange tells the program and makes the tree anew. While the code fills the
 * controls itself, isFilling_ keeps their notices from being taken for the person's doing.
 * createPage hands out a pointer to this object, which must outlive the page.
 */
#include "ui/sheet/option_page.h"

#include <utility>

namespace platform {
namespace {

constexpr int choicesId = 100;
constexpr int textId = 101;

// In units of the dialog's font.
constexpr SHORT pageWidth = 252;
constexpr SHORT pageHeight = 218;
// Pixels, unlike the page's size.
constexpr int margin = 10;
constexpr int rowHeight = 22;

// A dialog template in memory: after the 18 bytes of the header come menu, class and title, all
// none, then the font that DS_SETFONT announces. The system reads by this order and expects no
// gaps, so no member may be put between.
struct PageTemplate {
    DLGTEMPLATE header{WS_CHILD | DS_SETFONT, 0, 0, 0, 0, pageWidth, pageHeight};
    WORD menuClassAndTitle[3] = {};
    WORD pointSize = 8;
    WCHAR face[7] = u"Tahoma";
};
// The page keeps a pointer to it until the dialog is made, so it must last.
const PageTemplate pageTemplate;

}  // namespace

OptionPage::OptionPage(const COMPROPSHEETUI& source)
    : source_(source), options_(source.pOptItem, source.cOptItem) {}

HPROPSHEETPAGE OptionPage::createPage() {
    PROPSHEETPAGEW page{};
    page.dwSize = sizeof page;
    page.dwFlags = PSP_DLGINDIRECT | PSP_USETITLE;
    page.pResource = &pageTemplate.header;
    page.pszTitle =
        source_.pDlgPage == CPSUI_PDLGPAGE_PRINTERPROP ? u"Device Settings" : u"Advanced";
    page.pfnDlgProc = procedure;
    page.lParam = reinterpret_cast<LPARAM>(this);
    return CreatePropertySheetPageW(&page);
}

INT_PTR CALLBACK OptionPage::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        auto* page =
            reinterpret_cast<OptionPage*>(reinterpret_cast<const PROPSHEETPAGEW*>(lParam)->lParam);
        // Set before the controls are made, as the notices that they send already come through
        // here.
        SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(page));
        page->page_ = window;
        page->createControls();
        return TRUE;
    }
    auto* page = reinterpret_cast<OptionPage*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    return page ? page->answer(message, wParam, lParam) : FALSE;
}

HWND OptionPage::add(LPCWSTR className, DWORD style, RECT area, DWORD extendedStyle) {
    const HWND control =
        CreateWindowExW(WS_EX_NOPARENTNOTIFY | extendedStyle, className, u"",
                        WS_CHILD | WS_GROUP | style, area.left, area.top, area.right - area.left,
                        area.bottom - area.top, page_, nullptr, nullptr, nullptr);
    SendMessageW(control, WM_SETFONT, static_cast<WPARAM>(SendMessageW(page_, WM_GETFONT, 0, 0)),
                 FALSE);
    return control;
}

void OptionPage::createControls() {
    RECT area;
    GetClientRect(page_, &area);
    // The row at the foot is laid out first and the tree gets the rest: in 400 by 350 pixels the
    // row begins at 318, the tree ends at 308, and the control spans 200 to 390.
    const int rowTop = area.bottom - margin - rowHeight;
    const int right = area.right - margin;
    const int middle = area.right / 2;
    textWidth_ = right - middle;
    tree_ = add(WC_TREEVIEWW, WS_VISIBLE | WS_TABSTOP | TVS_HASBUTTONS | TVS_LINESATROOT,
                {margin, margin, right, rowTop - margin}, WS_EX_CLIENTEDGE);
    label_ = add(WC_STATICW, WS_VISIBLE | SS_CENTERIMAGE | SS_NOPREFIX,
                 {margin, rowTop, middle - margin, rowTop + rowHeight});
    // Shares its place with the text field, as only one of them is shown at a time. The 300 pixels
    // include the dropped list.
    choices_ =
        add(WC_COMBOBOXW, WS_TABSTOP | CBS_DROPDOWNLIST, {middle, rowTop, right, rowTop + 300});
    text_ = add(WC_EDITW, WS_TABSTOP | ES_AUTOHSCROLL, {middle, rowTop, right, rowTop + rowHeight},
                WS_EX_CLIENTEDGE);
    arrows_ = add(UPDOWN_CLASSW, UDS_ALIGNRIGHT | UDS_ARROWKEYS, {0, 0, 0, 0});
    SetWindowLongPtrW(choices_, GWL_ID, choicesId);
    SetWindowLongPtrW(text_, GWL_ID, textId);
    // First the tree, which may clear current_, then the control, which depends on it.
    fillTree();
    showControl();
}

bool OptionPage::isType(BYTE type) const {
    return current_ && current_->pOptType && current_->pOptType->Type == type;
}

std::u16string OptionPage::valueOf(const OPTITEM& option) const {
    const OPTTYPE* type = option.pOptType;
    if (!type)
        return {};
    if (type->Type == TVOT_EDITBOX)
        return option.pSel ? option.pSel : u"";
    if (type->Type == TVOT_UDARROW) {
        const std::string number = std::to_string(option.Sel);
        return {number.begin(), number.end()};
    }
    // With 3 choices, Sel 0 to 2 has a text; -1 or 3 gives an empty one.
    const bool isChoice = option.Sel >= 0 && option.Sel < type->Count;
    const LPCWSTR text = isChoice ? type->pOptParam[option.Sel].pData : nullptr;
    return text ? text : u"";
}

// Each line tells its option's value. A change of one may hide others, so all are made anew.
void OptionPage::fillTree() {
    // Deleting and selecting lines may send TVN_SELCHANGEDW, which would otherwise change current_
    // halfway.
    isFilling_ = true;
    SendMessageW(tree_, TVM_DELETEITEM, 0, reinterpret_cast<LPARAM>(TVI_ROOT));
    const auto insert = [&](HTREEITEM parent, std::u16string text, LPARAM option) {
        TVINSERTSTRUCTW line{};
        line.hParent = parent;
        line.hInsertAfter = TVI_LAST;
        line.item.mask = TVIF_TEXT | TVIF_PARAM;
        line.item.pszText = text.data();
        // answerNotice takes this back as the chosen option; 0, for the root, means none.
        line.item.lParam = option;
        return reinterpret_cast<HTREEITEM>(
            SendMessageW(tree_, TVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&line)));
    };
    const HTREEITEM root = insert(TVI_ROOT, source_.pOptItemName ? source_.pOptItemName : u"", 0);
    HTREEITEM chosen = nullptr;
    for (OPTITEM& option : options_) {
        if (option.Flags & OPTIF_HIDE)
            continue;
        const std::u16string value = valueOf(option);
        // "Copies: 2", or just "Copies" when there is no value.
        const std::u16string text = option.pName + (value.empty() ? u"" : u": " + value);
        const HTREEITEM line = insert(root, text, reinterpret_cast<LPARAM>(&option));
        if (&option == current_)
            chosen = line;
    }
    SendMessageW(tree_, TVM_EXPAND, TVE_EXPAND, reinterpret_cast<LPARAM>(root));
    if (!chosen)
        current_ = nullptr;
    SendMessageW(tree_, TVM_SELECTITEM, TVGN_CARET,
                 reinterpret_cast<LPARAM>(chosen ? chosen : root));
    isFilling_ = false;
}

void OptionPage::showControl() {
    isFilling_ = true;
    const bool isNumber = isType(TVOT_UDARROW);
    const bool isText = isNumber || isType(TVOT_EDITBOX);
    const bool isList = current_ && current_->pOptType && !isText;
    SetWindowTextW(label_, current_ ? current_->pName : u"");
    for (const auto& [window, isShown] :
         {std::pair{choices_, isList}, {text_, isText}, {arrows_, isNumber}}) {
        ShowWindow(window, isShown ? SW_SHOWNORMAL : SW_HIDE);
        EnableWindow(window, current_ && !(current_->Flags & OPTIF_DISABLED));
    }
    if (isList) {
        SendMessageW(choices_, CB_RESETCONTENT, 0, 0);
        for (LONG i = 0; i < current_->pOptType->Count; ++i) {
            const OPTPARAM& choice = current_->pOptType->pOptParam[i];
            // A choice that can't be picked is left out, unless it is the present one, which the
            // list must be able to show.
            if (choice.Flags & (OPTPF_HIDE | OPTPF_DISABLED) && i != current_->Sel)
                continue;
            const LRESULT index =
                SendMessageW(choices_, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(choice.pData));
            // Places in the list differ from those in pOptParam once one is left out: without
            // choice 1, choice 2 stands at 1, so its number goes with it.
            SendMessageW(choices_, CB_SETITEMDATA, static_cast<WPARAM>(index), i);
            if (i == current_->Sel)
                SendMessageW(choices_, CB_SETCURSEL, static_cast<WPARAM>(index), 0);
        }
    }
    if (isText) {
        // The second OPTPARAM holds the limits: for a number, IconID is the lowest and lParam the
        // highest; for a text, IconID is the room with its closing zero, so 20 allows 19
        // characters.
        const OPTPARAM& limits = current_->pOptType->pOptParam[1];
        // The arrows take their room from the text.
        SetWindowPos(text_, nullptr, 0, 0, textWidth_, rowHeight, SWP_NOMOVE | SWP_NOZORDER);
        SendMessageW(text_, EM_LIMITTEXT, isNumber ? 0 : limits.IconID - 1, 0);
        SetWindowTextW(text_, valueOf(*current_).c_str());
        if (isNumber) {
            SendMessageW(arrows_, UDM_SETBUDDY, reinterpret_cast<WPARAM>(text_), 0);
            // The range comes before the position, which would otherwise be cut to the old range.
            SendMessageW(arrows_, UDM_SETRANGE32, limits.IconID, limits.lParam);
            SendMessageW(arrows_, UDM_SETPOS32, 0, current_->Sel);
        }
    }
    isFilling_ = false;
}

void OptionPage::takeNumber(LONG value) {
    const OPTPARAM& limits = current_->pOptType->pOptParam[1];
    // Half-typed numbers are passed over: with limits of 10 and 99, "5" changes nothing and "50"
    // does.
    if (value < static_cast<LONG>(limits.IconID) || value > static_cast<LONG>(limits.lParam) ||
        value == current_->Sel)
        return;
    tellChange(std::exchange(current_->Sel, value));
}

void OptionPage::takeFromControl() {
    if (isFilling_ || !current_)
        return;
    if (isType(TVOT_UDARROW)) {
        WCHAR digits[12];
        GetWindowTextW(text_, digits, std::size(digits));
        LONG value = 0;
        for (const WCHAR* digit = digits; *digit; ++digit) {
            // The limit is checked before the next digit, so value is at most 1'000'000'009 and
            // fits a LONG. An empty field gives 0, which takeNumber then checks.
            if (*digit < u'0' || *digit > u'9' || value > 100'000'000)
                return;
            value = value * 10 + (*digit - u'0');
        }
        takeNumber(value);
    } else if (isType(TVOT_EDITBOX)) {
        const auto size = static_cast<int>(current_->pOptType->pOptParam[1].IconID);
        GetWindowTextW(text_, current_->pSel, size);
        tellChange(0);
    } else {
        const LRESULT index = SendMessageW(choices_, CB_GETCURSEL, 0, 0);
        const LRESULT choice =
            SendMessageW(choices_, CB_GETITEMDATA, static_cast<WPARAM>(index), 0);
        if (index >= 0 && choice != current_->Sel)
            tellChange(std::exchange(current_->Sel, static_cast<LONG>(choice)));
    }
}

CPSUICBPARAM OptionPage::makeEvent(WORD reason) const {
    CPSUICBPARAM event{};
    event.cbSize = sizeof event;
    event.Reason = reason;
    event.hDlg = page_;
    event.pOptItem = source_.pOptItem;
    event.cOptItem = source_.cOptItem;
    event.UserData = source_.UserData;
    return event;
}

void OptionPage::tellChange(LONG formerChoice) {
    CPSUICBPARAM event = makeEvent(CPSUICB_REASON_SEL_CHANGED);
    event.pCurItem = current_;
    event.OldSel = formerChoice;
    if (source_.pfnCallBack && current_->Flags & OPTIF_CALLBACK)
        source_.pfnCallBack(&event);
    // Only after the call, in which the program may change or hide other options. current_ may be
    // null from here on.
    fillTree();
    SendMessageW(GetParent(page_), PSM_CHANGED, reinterpret_cast<WPARAM>(page_), 0);
}

INT_PTR OptionPage::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_NOTIFY)
        return answerNotice(*reinterpret_cast<const NMHDR*>(lParam));
    if (message == WM_COMMAND &&
        (wParam == MAKEWPARAM(choicesId, CBN_SELCHANGE) || wParam == MAKEWPARAM(textId, EN_CHANGE)))
        takeFromControl();
    return FALSE;
}

INT_PTR OptionPage::answerNotice(const NMHDR& header) {
    switch (header.code) {
        case TVN_SELCHANGEDW:
            if (isFilling_)
                return FALSE;
            current_ = reinterpret_cast<OPTITEM*>(
                reinterpret_cast<const NMTREEVIEWW&>(header).itemNew.lParam);
            showControl();
            return FALSE;
        case UDN_DELTAPOS: {
            const auto& move = reinterpret_cast<const NMUPDOWN&>(header);
            if (!isType(TVOT_UDARROW))
                return FALSE;
            // The number is moved here, not by the arrows: Sel 5 and a step of 1 give 6, and a
            // step past the limits does nothing. showControl then writes it, and the TRUE in
            // DWLP_MSGRESULT keeps the arrows from moving on their own.
            takeNumber(current_->Sel + move.iDelta);
            showControl();
            SetWindowLongPtrW(page_, DWLP_MSGRESULT, TRUE);
            return TRUE;
        }
        case PSN_APPLY: {
            // The options already hold the new values, since changes are written as they are made;
            // the program is only told to take them over.
            CPSUICBPARAM event = makeEvent(CPSUICB_REASON_APPLYNOW);
            if (source_.pfnCallBack)
                source_.pfnCallBack(&event);
            return FALSE;
        }
        default:
            return FALSE;
    }
}

}  // namespace platform
