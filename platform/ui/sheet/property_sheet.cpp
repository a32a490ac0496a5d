/*
 * Builds and runs the window that shows pages behind tabs. PropertySheetW gathers the pages,
 * create makes and lays out the window, open enters the first page that agrees, and runModal runs
 * until press ends it. Tab clicks, shortcuts and PSM_SETCURSEL meet in switchTo, which asks the
 * shown page to let go before enterPage shows another. Pages run their own code when they are
 * notified and may close the sheet meanwhile, which is why record.handle is tested between steps.
 */
#include "ui/sheet/property_sheet.h"

#include <commctrl.h>
#include <errhandlingapi.h>
#include <winerror.h>

#include <algorithm>

#include "ui/dialogs/captions.h"
#include "ui/dialogs/create.h"
#include "ui/dialogs/keyboard.h"
#include "ui/gdi/stock.h"
#include "ui/window/focus.h"
#include "ui/window/registry.h"

namespace platform {
namespace {

constexpr int tabsId = 0x3020;
constexpr int applyId = 0x3021;

constexpr int margin = 7;
constexpr int buttonGap = 6;

QSize buttonSize() {
    return {scaledToScreen(80), scaledToScreen(23)};
}

// The factory makes nothing but a PropertySheet, which is what allows the cast in create.
const WindowClass sheetClass(
    dialogClassName,
    [](Window& window, QWidget* parent) {
        return std::unique_ptr<Control>(new PropertySheet(window, parent));
    },
    false);

void place(HWND window, const QRect& area) {
    SetWindowPos(window, nullptr, area.x(), area.y(), area.width(), area.height(), SWP_NOZORDER);
}

QRect toRect(const RECT& rect) {
    return {rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top};
}

}  // namespace

// Needs at least one page, since the first one helps to decide the reading direction;
// PropertySheetW turns an empty list away beforehand.
PropertySheet* PropertySheet::create(const PROPSHEETHEADERW& header,
                                     std::vector<std::shared_ptr<SheetPage>> pages) {
    std::u16string title = header.pszCaption ? header.pszCaption : u"";
    if (header.dwFlags & PSH_PROPTITLE)
        title = u"Properties for " + title;
    CREATESTRUCTW values{};
    values.hInstance = header.hInstance;
    values.hwndParent = header.hwndParent;
    values.style = static_cast<LONG>(WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_MODALFRAME);
    values.dwExStyle = WS_EX_CONTROLPARENT | WS_EX_DLGMODALFRAME;
    if (!(header.dwFlags & PSH_NOCONTEXTHELP))
        values.dwExStyle |= WS_EX_CONTEXTHELP;
    // It is read as its pages are.
    const auto first = pages.front()->dialogTemplate();
    if (header.dwFlags & PSH_RTLREADING || (first && first->extendedStyle & WS_EX_LAYOUTRTL))
        values.dwExStyle |= WS_EX_LAYOUTRTL;
    values.lpszName = title.c_str();
    Window* window = createWindow(sheetClass, values);
    if (!window)
        return nullptr;
    auto* sheet = static_cast<PropertySheet*>(window->control.get());
    sheet->pages_ = std::move(pages);
    // Comes before layOut, which passes record.font on to the tabs and the buttons.
    window->send(WM_SETFONT, reinterpret_cast<WPARAM>(dialogFont()), FALSE);
    sheet->layOut(header);
    return sheet;
}

// The largest page decides the size. The pages lie above the tabs' frame, and come first for the
// keyboard; the tabs come last.
void PropertySheet::layOut(const PROPSHEETHEADERW& header) {
    // Width and height grow separately: pages of 200 by 100 and 150 by 180 give 200 by 180. A page
    // whose template is missing adds nothing.
    QSize pageSize(0, 0);
    for (const auto& page : pages_)
        if (const auto source = page->dialogTemplate())
            pageSize = pageSize.expandedTo(clientSizeOf(*source));

    tabs_ = CreateWindowExW(
        WS_EX_NOPARENTNOTIFY, WC_TABCONTROLW, u"", WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_GROUP, 0,
        0, 0, 0, record.handle, reinterpret_cast<HMENU>(tabsId), record.instance, nullptr);
    SendMessageW(tabs_, WM_SETFONT, reinterpret_cast<WPARAM>(record.font), FALSE);
    for (std::size_t i = 0; i < pages_.size(); ++i) {
        std::u16string title = pages_[i]->title();
        TCITEMW item{};
        item.mask = TCIF_TEXT;
        item.pszText = title.data();
        SendMessageW(tabs_, TCM_INSERTITEMW, i, reinterpret_cast<LPARAM>(&item));
    }
    // TRUE turns the area wanted for a page into the size of the whole control. The tabs must be
    // in it by now, because their row takes part of the height. Only the size is used, as the
    // position may be negative.
    RECT around{0, 0, pageSize.width(), pageSize.height()};
    SendMessageW(tabs_, TCM_ADJUSTRECT, TRUE, reinterpret_cast<LPARAM>(&around));
    const QRect tabs({margin, margin}, toRect(around).size());
    place(tabs_, tabs);

    const int top = tabs.y() + tabs.height() + margin;
    const bool hasHelp = header.dwFlags & PSH_HASHELP ||
                         std::any_of(pages_.begin(), pages_.end(),
                                     [](auto& page) { return page->record.dwFlags & PSP_HASHELP; });
    const bool hasApply = !(header.dwFlags & PSH_NOAPPLYNOW);
    // These are right edges, reckoned from the end of the tabs so that the last button is flush
    // with them. With tabs from 7 to 407, buttons 80 wide, and both Help and Apply, this gives 235
    // for Cancel; one step of 86 back gives 149 for OK, and Apply and Help follow at 321 and 407.
    int right = tabs.x() + tabs.width() - (hasHelp + hasApply) * (buttonSize().width() + buttonGap);
    const auto next = [&] {
        const int here = right;
        right += buttonSize().width() + buttonGap;
        return here;
    };
    right -= buttonSize().width() + buttonGap;
    addButton(captionOf(IDOK), IDOK, next(), top);
    addButton(captionOf(IDCANCEL), IDCANCEL, next(), top);
    if (hasApply)
        applyButton_ = addButton(captionOf(applyCaption), applyId, next(), top);
    if (hasHelp)
        helpButton_ = addButton(captionOf(IDHELP), IDHELP, next(), top);
    EnableWindow(applyButton_, FALSE);
    // Made first, the tabs would otherwise stand before the buttons.
    SetWindowPos(tabs_, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    record.send(DM_SETDEFID, IDOK);

    // The client area is 7 wider than the tabs on each side; AdjustWindowRectEx then adds caption
    // and borders around it.
    RECT frame{0, 0, tabs.width() + 2 * margin, top + buttonSize().height() + margin};
    AdjustWindowRectEx(&frame, record.style, FALSE, record.extendedStyle);
    RECT around_owner;
    GetWindowRect(record.parent ? record.parent->handle : GetDesktopWindow(), &around_owner);
    QRect area = toRect(frame);
    area.moveCenter(toRect(around_owner).center());
    // Centred on a small owner near the corner, the sheet could begin outside the screen: at x =
    // -30 it moves 30 to the right, at x = 10 it stays.
    record.setPlace(area.translated(std::max(-area.x(), 0), std::max(-area.y(), 0)));
}

HWND PropertySheet::addButton(const char16_t* text, int id, int right, int top) {
    const HWND button = CreateWindowExW(
        WS_EX_NOPARENTNOTIFY, WC_BUTTONW, text, WS_CHILD | WS_VISIBLE | WS_TABSTOP | WS_GROUP,
        right - buttonSize().width(), top, buttonSize().width(), buttonSize().height(),
        record.handle, reinterpret_cast<HMENU>(static_cast<UINT_PTR>(id)), record.instance,
        nullptr);
    SendMessageW(button, WM_SETFONT, reinterpret_cast<WPARAM>(record.font), FALSE);
    return button;
}

// A start page past the end becomes the last one: 9 of 3 pages gives index 2. False means that no
// page could be made or none agreed, and the caller then destroys the window.
bool PropertySheet::open(std::size_t startPage) {
    if (!enterPage(std::min(startPage, pages_.size() - 1)))
        return false;
    if (SheetPage* page = shownPage())
        if (Window* window = Window::find(page->window))
            if (Window* first = nextTabStop(*window, nullptr, false))
                moveFocus(first);
    return true;
}

// shown_ is 0 even before a page was entered, so the window is tested too; a page without a dialog
// can't be notified.
SheetPage* PropertySheet::shownPage() {
    return shown_ < pages_.size() && pages_[shown_]->window ? pages_[shown_].get() : nullptr;
}

// Sent rather than posted, because the callers act on the answer. By the time it returns, the page
// may have closed the sheet.
LRESULT PropertySheet::notifyPage(SheetPage& page, UINT code, LPARAM parameter) {
    PSHNOTIFY notice{{record.handle, 0, code}, parameter};
    return SendMessageW(page.window, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&notice));
}

// PSNRET_NOERROR is 0, so a page that gives no answer of its own lets go. With no page shown there
// is nobody to ask.
bool PropertySheet::leavePage() {
    SheetPage* page = shownPage();
    return !page || notifyPage(*page, PSN_KILLACTIVE) == PSNRET_NOERROR;
}

// Its dialog is made the first time.
bool PropertySheet::showWindowOf(SheetPage& page) {
    if (!page.window) {
        auto source = page.dialogTemplate();
        if (!source)
            return false;
        // Of the page's own style only font and look survive. Caption and popup bits would make it
        // a window of its own, and without WS_VISIBLE it stays hidden until enterPage shows it.
        // DS_CONTROL lets the keyboard pass between the page and the sheet's buttons. The change
        // is made to a copy, not to the module's template.
        source->style = (source->style & (DS_SETFONT | DS_3DLOOK)) | WS_CHILD | DS_CONTROL;
        source->extendedStyle = (source->extendedStyle & WS_EX_LAYOUTRTL) | WS_EX_CONTROLPARENT;
        Dialog* dialog =
            createDialog(*source, page.record.hInstance, record.handle, page.record.pfnDlgProc,
                         reinterpret_cast<LPARAM>(&page.record));
        if (!dialog)
            return false;
        page.window = dialog->record.handle;
    }
    // FALSE goes the other way, from the control's size to the area left for a page. That area is
    // relative to the tabs, which lie at the margin, while the page is a child of the sheet: (4,
    // 24) becomes (11, 31).
    RECT inner{0, 0, Window::find(tabs_)->place.width(), Window::find(tabs_)->place.height()};
    SendMessageW(tabs_, TCM_ADJUSTRECT, FALSE, reinterpret_cast<LPARAM>(&inner));
    place(page.window, toRect(inner).translated(margin, margin));
    SetWindowPos(page.window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    return true;
}

// Tries each page at most once, going round at the end: of three pages, starting at 2, the order
// is 2, 0, 1. When all refuse, shown_ and the visible page stay as they were.
bool PropertySheet::enterPage(std::size_t index) {
    for (std::size_t tried = 0; tried < pages_.size();
         ++tried, index = (index + 1) % pages_.size()) {
        const auto page = pages_[index];
        if (!showWindowOf(*page))
            continue;
        // A page that doesn't want to be shown passes it on to the next.
        if (notifyPage(*page, PSN_SETACTIVE) != 0 || !IsWindow(page->window))
            continue;
        // The new page is shown before the old one is hidden, so the sheet is never bare in
        // between. Both can be the same page, when apply returns to the one that refused, and it
        // must not be hidden then.
        const auto before = std::exchange(shown_, index);
        ShowWindow(page->window, SW_SHOWNORMAL);
        if (before != index && pages_[before]->window)
            ShowWindow(pages_[before]->window, SW_HIDE);
        // The page that agreed may not be the one whose tab was clicked. Setting the selection
        // this way sends no TCN_SELCHANGE, so switchTo isn't entered again.
        SendMessageW(tabs_, TCM_SETCURSEL, index, 0);
        EnableWindow(helpButton_, (page->record.dwFlags & PSP_HASHELP) != 0);
        return true;
    }
    return false;
}

// The result tells whether the shown page let go, not which page came next. An index out of range
// is refused without asking the page; that includes the -1 of a control with no selection, which
// is huge as an unsigned number.
bool PropertySheet::switchTo(std::size_t index) {
    if (index == shown_ || index >= pages_.size())
        return index == shown_;
    const bool mayLeave = leavePage();
    // A click has already moved the selection, so it goes back when the page refuses.
    if (mayLeave && record.handle)
        enterPage(index);
    else if (record.handle)
        SendMessageW(tabs_, TCM_SETCURSEL, shown_, 0);
    return mayLeave;
}

bool PropertySheet::takeShortcut(int virtualKey, bool withShift) {
    if (virtualKey != VK_TAB && virtualKey != VK_PRIOR && virtualKey != VK_NEXT)
        return false;
    const bool backwards = virtualKey == VK_PRIOR || (virtualKey == VK_TAB && withShift);
    // Adding one less than the count steps back without going below zero: of 4 pages at index 0,
    // (0 + 3) % 4 is 3.
    const std::size_t step = backwards ? pages_.size() - 1 : 1;
    // Hiding the old page can leave the keyboard nowhere; WM_NEXTDLGCTL then finds it a control.
    // The key counts as taken even when the page refuses to let go.
    if (switchTo((shown_ + step) % pages_.size()) && !focusedWindow())
        record.send(WM_NEXTDLGCTL);
    return true;
}

// Only pages that were shown have something to apply.
bool PropertySheet::apply(bool isLast) {
    if (!leavePage())
        return false;
    for (std::size_t i = 0; i < pages_.size(); ++i) {
        const auto page = pages_[i];
        if (!page->window)
            continue;
        const LRESULT answer = notifyPage(*page, PSN_APPLY, isLast);
        if (!record.handle)
            return false;
        if (answer == PSNRET_INVALID)
            enterPage(i);
        if (answer != PSNRET_NOERROR)
            return false;
    }
    hasApplied_ = true;
    for (const auto& page : pages_)
        page->hasChanged = false;
    offerApply(false);
    // The shown page was left above.
    if (SheetPage* page = isLast ? nullptr : shownPage())
        notifyPage(*page, PSN_SETACTIVE);
    return true;
}

void PropertySheet::press(int button) {
    switch (button) {
        case IDOK:
            if (apply(true))
                end(1);
            return;
        case IDCANCEL:
            // Hidden pages hear of it too, if they have a dialog. The handle is tested for each,
            // since any of them may close the sheet.
            for (const auto& page : pages_)
                if (page->window && record.handle)
                    notifyPage(*page, PSN_RESET);
            end(0);
            return;
        case applyId:
            apply(false);
            return;
        case IDHELP:
            if (SheetPage* page = shownPage())
                notifyPage(*page, PSN_HELP);
            return;
        default:
            return;
    }
}

// The button stays on while at least one page has changes. Pages without a dialog have a null
// window, which a null argument must not match.
void PropertySheet::markChanged(HWND window, bool hasChanged) {
    for (const auto& page : pages_)
        if (page->window && page->window == window)
            page->hasChanged = hasChanged;
    const bool any = std::any_of(pages_.begin(), pages_.end(),
                                 [](const auto& page) { return page->hasChanged; });
    offerApply(any);
}

// The keyboard doesn't stay on a button that is off.
void PropertySheet::offerApply(bool isOffered) {
    if (!isOffered && applyButton_ && GetFocus() == applyButton_)
        SetFocus(GetDlgItem(record.handle, IDOK));
    EnableWindow(applyButton_, isOffered);
}

LRESULT PropertySheet::answerByDefault(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case WM_COMMAND:
            // The low word is the button's id.
            press(LOWORD(wParam));
            return 0;
        case WM_NOTIFY: {
            const auto& header = *reinterpret_cast<const NMHDR*>(lParam);
            if (header.hwndFrom == tabs_ && header.code == TCN_SELCHANGE)
                switchTo(static_cast<std::size_t>(SendMessageW(tabs_, TCM_GETCURSEL, 0, 0)));
            return 0;
        }
        case PSM_CHANGED:
            markChanged(reinterpret_cast<HWND>(wParam), true);
            return 0;
        case PSM_UNCHANGED:
            markChanged(reinterpret_cast<HWND>(wParam), false);
            return 0;
        case PSM_APPLY:
            return apply(false);
        case PSM_SETCURSEL:
            return switchTo(wParam);
        case PSM_GETTABCONTROL:
            return reinterpret_cast<LRESULT>(tabs_);
        case PSM_GETCURRENTPAGEHWND:
            return reinterpret_cast<LRESULT>(shownPage() ? shownPage()->window : nullptr);
        default:
            return Dialog::answerByDefault(message, wParam, lParam);
    }
}

}  // namespace platform

using namespace platform;

INT_PTR PropertySheetW(LPCPROPSHEETHEADERW header) {
    std::vector<std::shared_ptr<SheetPage>> pages;
    for (UINT i = 0; header && i < header->nPages; ++i) {
        // A page that couldn't be made gives a null handle, which take doesn't find, so it is left
        // out. A handle listed twice yields its page once.
        const HPROPSHEETPAGE handle = header->dwFlags & PSH_PROPSHEETPAGE
                                          ? CreatePropertySheetPageW(header->ppsp + i)
                                          : header->phpage[i];
        // From now on they are the sheet's.
        if (auto page = SheetPage::take(handle))
            pages.push_back(std::move(page));
    }
    if (pages.empty()) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return -1;
    }
    INT_PTR result = -1;
    if (PropertySheet* sheet = PropertySheet::create(*header, std::move(pages))) {
        if (sheet->open(header->nStartPage))
            result = sheet->runModal() > 0 || sheet->hasApplied();
        else
            DestroyWindow(sheet->record.handle);
    }
    cleanUpWindows();
    return result;
}
