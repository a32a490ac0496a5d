/*
 * Decides what a key press does in a dialog before the focused control gets it. takeDialogKey asks
 * the control through WM_GETDLGCODE whether it wants the key, and otherwise moves the focus,
 * clicks a button or sends the dialog a command. Tab and arrow moves are both worked out by
 * listing windows in their order, turning the list until it starts behind the current window, and
 * taking the first that qualifies. Nothing is remembered between keys: the lists are built anew
 * from the window tree and the current styles.
 */
#include "ui/dialogs/keyboard.h"

#include <QApplication>
#include <algorithm>

#include "ui/dialogs/dialog.h"
#include "ui/window/focus.h"
#include "ui/window/input.h"

namespace platform {
namespace {

// Disabled windows count as not shown, since they can't take the focus either.
bool isShown(const Window& window) {
    return window.isVisible() && !(window.style & WS_DISABLED);
}

bool isChecked(Window& window) {
    return window.send(BM_GETCHECK) == BST_CHECKED;
}

bool isRadioButton(Window& window) {
    return window.send(WM_GETDLGCODE) & DLGC_RADIOBUTTON;
}

// Everything that Tab may reach, in the order of the windows.
void collectStops(const Window& outer, std::vector<Window*>& stops) {
    // A hidden or disabled window takes all its children out of the order with it.
    for (Window* window : outer.children) {
        if (!isShown(*window))
            continue;
        // A control parent is no stop itself; its children stand in its place in the order.
        if (window->extendedStyle & WS_EX_CONTROLPARENT)
            collectStops(*window, stops);
        else if (window->style & WS_TABSTOP)
            stops.push_back(window);
    }
}

// Of radio buttons that belong together Tab reaches the checked one alone.
bool standsBack(Window& window) {
    // When no button of the group is checked, none stands back, so that Tab can still get into the
    // group.
    if (!isRadioButton(window) || isChecked(window))
        return false;
    const auto group = groupOf(window);
    return std::any_of(group.begin(), group.end(), [](Window* other) {
        return isShown(*other) && isRadioButton(*other) && isChecked(*other);
    });
}

// Unlike collectStops this enters each shown window and keeps labels too, because they carry
// access keys.
void collectAll(const Window& outer, std::vector<Window*>& all) {
    for (Window* window : outer.children)
        if (isShown(*window)) {
            all.push_back(window);
            collectAll(*window, all);
        }
}

// The letter behind a single "&"; 0 without one.
QChar accessKey(const std::u16string& text) {
    // In "Save && &Quit" the pair is stepped over as a written ampersand, and the key is Q. An "&"
    // at the very end has no letter behind it and is ignored.
    for (std::size_t i = 0; i + 1 < text.size(); ++i)
        if (text[i] == u'&') {
            if (text[i + 1] != u'&')
                return QChar(text[i + 1]).toUpper();
            ++i;
        }
    return {};
}

// Labels and group boxes lend their access key to the control after them.
void pressAccessKey(Window& dialog, Window* focused, QChar key) {
    std::vector<Window*> all;
    collectAll(dialog, all);
    // The search starts behind the focused control and comes to that control last, so that
    // pressing a key shared by several controls goes on to the next. If the focus isn't in the
    // list, it starts at the first window.
    if (const auto here = std::find(all.begin(), all.end(), focused); here != all.end())
        std::rotate(all.begin(), here + 1, all.end());
    for (std::size_t i = 0; i < all.size(); ++i) {
        const auto code = all[i]->send(WM_GETDLGCODE);
        // Only labels and buttons have access keys; an "&" in the text of an edit field means
        // nothing.
        if (!(code & (DLGC_STATIC | DLGC_BUTTON)) || accessKey(all[i]->control->shownText()) != key)
            continue;
        if (!(code & DLGC_STATIC)) {
            moveFocus(all[i], Qt::ShortcutFocusReason);
            all[i]->send(BM_CLICK);
            return;
        }
        // The list was turned, so a label near the end of the dialog can lead to a control at its
        // start.
        const auto next = std::find_if(
            all.begin() + static_cast<std::ptrdiff_t>(i) + 1, all.end(), [](const Window* window) {
                return window->style & WS_TABSTOP && !(window->extendedStyle & WS_EX_CONTROLPARENT);
            });
        if (next != all.end())
            moveFocus(*next, Qt::ShortcutFocusReason);
        return;
    }
}

// True even when the focus stays where it is: the arrow is used up and doesn't reach the control.
bool moveWithArrow(Window& window, bool backwards) {
    Window* next = nextInGroup(window, backwards);
    if (!next || next == &window)
        return true;
    moveFocus(next, Qt::TabFocusReason);
    // Among radio buttons the choice follows the focus; other controls are only focused.
    if (isRadioButton(*next) && !isChecked(*next))
        next->send(BM_CLICK);
    return true;
}

}  // namespace

// The group includes the window itself and hidden siblings. With siblings A, B, C, D and WS_GROUP
// on A and D, the group of C is A, B, C. Without such a style before it, the group starts at the
// first sibling.
std::vector<Window*> groupOf(const Window& window) {
    if (!window.parent)
        return {};
    const auto& siblings = window.parent->children;
    const auto startsGroup = [](const Window* other) { return (other->style & WS_GROUP) != 0; };
    auto first = std::find(siblings.begin(), siblings.end(), &window);
    while (first != siblings.begin() && !startsGroup(*first))
        --first;
    // The search begins one further on, or the first window's own WS_GROUP would end the group at
    // once.
    return {first, std::find_if(first + 1, siblings.end(), startsGroup)};
}

// Of stops A, B, C, coming from B, the turned list is C, A, B; backwards it is A, C, B. The
// starting stop comes last, so a dialog with a single stop returns that one.
Window* nextTabStop(Window& dialog, const Window* from, bool backwards) {
    std::vector<Window*> stops;
    collectStops(dialog, stops);
    if (backwards)
        std::reverse(stops.begin(), stops.end());
    // The keyboard may be in a part of a control.
    auto here = stops.end();
    // Climbs from the focused window through its parents until one is a stop. If none is, or from
    // is null, the list stays unturned and the search begins at its first entry.
    for (; from && here == stops.end(); from = from->parent)
        here = std::find(stops.begin(), stops.end(), from);
    if (here != stops.end())
        std::rotate(stops.begin(), here + 1, stops.end());
    const auto next = std::find_if_not(stops.begin(), stops.end(),
                                       [](Window* window) { return standsBack(*window); });
    return next == stops.end() ? nullptr : *next;
}

// The window must have a parent, as groupOf is empty otherwise and there would be nothing to turn;
// takeDialogKey keeps the top window away from here. The window itself comes last and is the
// result when no other qualifies.
Window* nextInGroup(Window& from, bool backwards) {
    std::vector<Window*> group = groupOf(from);
    if (backwards)
        std::reverse(group.begin(), group.end());
    std::rotate(group.begin(), std::find(group.begin(), group.end(), &from) + 1, group.end());
    const auto next = std::find_if(group.begin(), group.end(), [](Window* window) {
        return isShown(*window) && !(window->send(WM_GETDLGCODE) & DLGC_STATIC);
    });
    return next == group.end() ? nullptr : *next;
}

// Without a default button the window gets IDOK as a command. A default button that is hidden or
// disabled makes Enter do nothing.
void pressDefaultButton(Window& top) {
    Dialog* dialog = Dialog::of(top);
    Window* button = dialog ? dialog->defaultButton() : nullptr;
    if (!button)
        top.send(WM_COMMAND, IDOK);
    else if (isShown(*button))
        button->send(BM_CLICK);
}

// The command is sent even if there is no Cancel button, with a null handle; a message box with
// one button relies on this to close on Escape. A hidden or disabled Cancel button blocks it.
void cancelDialog(Window& top) {
    const Window* button = top.childWithId(IDCANCEL);
    if (!button || isShown(*button))
        top.send(WM_COMMAND, MAKEWPARAM(IDCANCEL, BN_CLICKED),
                 reinterpret_cast<LPARAM>(button ? button->handle : nullptr));
}

// The structure lives only as long as the send, so a receiver has to copy what it wants to keep.
void sendHelp(Window& window, QPoint point) {
    HELPINFO help{};
    help.cbSize = sizeof help;
    help.iContextType = HELPINFO_WINDOW;
    help.iCtrlId = static_cast<int>(window.id);
    help.hItemHandle = window.handle;
    help.MousePos = {point.x(), point.y()};
    window.send(WM_HELP, 0, reinterpret_cast<LPARAM>(&help));
}

bool takeDialogKey(Window& window, const QKeyEvent& event) {
    Window& top = window.topLevel();
    Dialog* dialog = Dialog::of(top);
    if (!dialog)
        return false;
    const int key = virtualKeyOf(event);
    // The key is passed along, so that a control can answer differently for different keys.
    const auto wants = [&](LRESULT codes) {
        return (window.send(WM_GETDLGCODE, static_cast<WPARAM>(key)) & codes) != 0;
    };
    const bool withShift = event.modifiers() & Qt::ShiftModifier;
    // Tested before Alt, so a key pressed with both goes to takeShortcut.
    if (event.modifiers() & Qt::ControlModifier)
        return dialog->takeShortcut(key, withShift);
    if (event.modifiers() & Qt::AltModifier) {
        // Keys that write nothing, such as Alt with an arrow, are left to the control.
        if (event.text().isEmpty() || !event.text().front().isPrint())
            return false;
        // A letter that nothing answers to isn't written either: a list would go to its entry.
        pressAccessKey(top, &window, QChar(event.key()).toUpper());
        return true;
    }
    switch (key) {
        case VK_TAB:
            if (wants(DLGC_WANTTAB))
                return false;
            // Qt reports Shift+Tab as a key of its own, Key_Backtab. The key is used up even when
            // there is no stop to go to.
            if (Window* next =
                    nextTabStop(top, &window, withShift || event.key() == Qt::Key_Backtab))
                moveFocus(next, Qt::TabFocusReason);
            return true;
        case VK_LEFT:
        case VK_UP:
        case VK_RIGHT:
        case VK_DOWN: {
            if (&window == &top || wants(DLGC_WANTARROWS | DLGC_WANTALLKEYS))
                return false;
            // In a right-to-left window the right arrow points to the start of the group.
            const bool isLeading = key == (top.isRightToLeft() ? VK_RIGHT : VK_LEFT);
            return moveWithArrow(window, key == VK_UP || isLeading);
        }
        case VK_RETURN:
            if (wants(DLGC_WANTALLKEYS))
                return false;
            pressDefaultButton(top);
            return true;
        case VK_ESCAPE:
            if (wants(DLGC_WANTALLKEYS))
                return false;
            cancelDialog(top);
            return true;
        case VK_F1:
            sendHelp(window, window.toScreen({}));
            return true;
        default:
            return false;
    }
}

}  // namespace platform
