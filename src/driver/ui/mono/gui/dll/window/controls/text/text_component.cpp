/*
 * Shows read-only, multi-line text in a plain or a rich edit window. Both kinds are built by
 * createText, which keeps the text and ties the Enter and Escape keys to their handlers. When
 * autoScroll_ is set, setText measures the text after writing it and, if the need for scroll bars
 * has changed, puts a new window in place of the old one. The rich variant also takes over the
 * parent's font before each new text. Window handles must therefore not be held across setText.
 */
#include "window/controls/text/text_component.h"

#include <commctrl.h>
#include <richedit.h>
#include <winbase.h>

#include <algorithm>

#include "window/controls/control_creation.h"
#include "window/gdi_objects.h"
#include "window/text_measure.h"

namespace {

// Of the text that makes room for a scroll bar.
constexpr LONG scrollBarWidth = 17;

bool isEnterKey(UINT message, WPARAM wParam, LPARAM) {
    return message == WM_KEYDOWN && wParam == VK_RETURN;
}

bool isEscapeKey(UINT message, WPARAM wParam, LPARAM) {
    return message == WM_KEYDOWN && wParam == VK_ESCAPE;
}

}  // namespace

// The body stands in this source file, so the create methods that instantiate it have to stand
// here as well.
template <class Component>
std::shared_ptr<Component> TextComponent::createText(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
    const std::shared_ptr<Updatable>& enter, const std::shared_ptr<Updatable>& escape,
    bool autoScroll, const std::u16string& text, const std::shared_ptr<Coordinator>& coordinator) {
    // A border is drawn as a sunken edge.
    ComponentPlacement place = placement;
    place.style &= ~WS_BORDER;
    auto component =
        createControl<Component>(name, place, parentWindow, coordinator, idPool, settings);
    // This asks the caller's placement, since the border has already been removed from the copy.
    // createTextWindow turns the flag into WS_EX_CLIENTEDGE.
    component->framed_ = placement.style & WS_BORDER;
    component->autoScroll_ = autoScroll;
    component->keepText(text);
    if (enter)
        component->addMessageHandler(isEnterKey, enter);
    if (escape)
        component->addMessageHandler(isEscapeKey, escape);
    return component;
}

std::shared_ptr<TextComponent> TextComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
    const std::shared_ptr<Updatable>& enter, const std::shared_ptr<Updatable>& escape,
    bool autoScroll, const std::u16string& text, const std::shared_ptr<Coordinator>& coordinator) {
    return createText<TextComponent>(name, placement, parentWindow, idPool, settings, enter, escape,
                                     autoScroll, text, coordinator);
}

std::shared_ptr<RichTextComponent> RichTextComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
    const std::shared_ptr<Updatable>& enter, const std::shared_ptr<Updatable>& escape,
    bool autoScroll, const std::u16string& text, const std::shared_ptr<Coordinator>& coordinator) {
    return createText<RichTextComponent>(name, placement, parentWindow, idPool, settings, enter,
                                         escape, autoScroll, text, coordinator);
}

HWND TextComponent::createWindow() {
    return createTextWindow(WC_EDITW, 0);
}

// The class MSFTEDIT_CLASS exists only once Msftedit.dll is loaded; without it no window can be
// made. ES_SAVESEL keeps the selection when the focus goes and returns.
HWND RichTextComponent::createWindow() {
    return createTextWindow(MSFTEDIT_CLASS, ES_SAVESEL);
}

HWND TextComponent::createTextWindow(const WCHAR* windowClass, DWORD style) {
    return createChildWindow(windowClass, u"",
                             style | WS_GROUP | WS_TABSTOP | ES_MULTILINE | ES_READONLY,
                             framed_ ? WS_EX_CLIENTEDGE : 0);
}

// The text is a value: it has no wording.
void TextComponent::refreshText() {
    realize();
}

void TextComponent::setText(const std::u16string& text) {
    GuiComponent::setText(text);
    if (autoScroll_ && getWindow())
        fitScrollBars(text);
}

void TextComponent::fitScrollBars(const std::u16string& text) {
    ComponentPlacement place = placement();
    const bool horizontalWanted = place.style & ES_AUTOHSCROLL;
    const bool verticalWanted = place.style & ES_AUTOVSCROLL;
    if (!horizontalWanted && !verticalWanted)
        return;

    const SIZE extent = measureTextExtent(text, getWindow(), true);
    // In a field of 200 by 100, a text of 190 by 120 first needs only the vertical bar. That bar
    // takes 17, and 190 + 17 exceeds 200, so the horizontal one is needed too. The later tests
    // only add to the extent, so they never take back a bar already found necessary.
    bool horizontal = horizontalWanted && extent.cx > place.width;
    bool vertical = verticalWanted && extent.cy > place.height;
    // Each bar takes room from the other direction.
    if (horizontal)
        vertical = verticalWanted && extent.cy + scrollBarWidth > place.height;
    if (vertical)
        horizontal = horizontalWanted && extent.cx + scrollBarWidth > place.width;
    // Making a new window loses the selection and the scroll position, so it is done only when a
    // bar comes or goes.
    if (horizontal == horizontalBar_ && vertical == verticalBar_)
        return;

    horizontalBar_ = horizontal;
    verticalBar_ = vertical;
    place.style &= ~(WS_HSCROLL | WS_VSCROLL);
    place.style |= (horizontal ? WS_HSCROLL : 0) | (vertical ? WS_VSCROLL : 0);
    // The new styles must be in the placement before renewWindow makes the window.
    setPlacement(place);
    renewWindow();
}

// Scroll bars can only be had when a window is made.
void TextComponent::renewWindow() {
    const HWND old = getWindow();
    const HWND renewed = createWindow();
    // If no new window can be made, the old one stays in use with its text.
    if (!renewed)
        return;
    // A new window starts with the system font, so it is given the parent's.
    SendMessageW(renewed, WM_SETFONT, SendMessageW(parentWindow(), WM_GETFONT, 0, 0), TRUE);
    // Placed right behind the old window, the new one keeps its turn in the tab order.
    SetWindowPos(renewed, old, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
    // This is asked while the old window is still there and visible, because hiding or destroying
    // it could move the focus.
    const bool hadFocus = GetFocus() == old;
    // The old window must be released before its handle is replaced, and the new one hooked only
    // afterwards, as both steps work on the current window.
    unsubclass();
    replaceWindow(renewed);
    subclass();
    if (isActive())
        applyDisplayState();
    else
        ShowWindow(renewed, SW_HIDE);
    // The base version is called so that the text is not measured again, which would lead back
    // into this method.
    GuiComponent::setText(text());
    if (hadFocus)
        SetFocus(renewed);
    // The old window goes last, when neither the component nor the focus depends on it.
    DestroyWindow(old);
}

void RichTextComponent::setText(const std::u16string& text) {
    // The font is read anew each time, so a change of the parent's font shows with the next text.
    applyParentFont();
    TextComponent::setText(text);
}

void RichTextComponent::applyParentFont() {
    const auto font = reinterpret_cast<HFONT>(SendMessageW(parentWindow(), WM_GETFONT, 0, 0));
    LOGFONTW description{};
    if (!font || !GetObjectW(font, sizeof(description), &description))
        return;

    // At 96 dots per inch a font height of -13 makes -10 points after rounding, and times -20 a
    // yHeight of 200.
    CHARFORMATW format{};
    format.cbSize = sizeof(format);
    format.dwMask = CFM_BOLD | CFM_ITALIC | CFM_UNDERLINE | CFM_STRIKEOUT | CFM_PROTECTED |
                    CFM_CHARSET | CFM_FACE | CFM_COLOR | CFM_SIZE;
    // An effect that is named in the mask but missing here is switched off, so the text is not
    // bold even if the parent's font is.
    format.dwEffects = CFE_AUTOCOLOR;
    // In twentieths of a point; the font's height is negative.
    format.yHeight =
        MulDiv(description.lfHeight, 72, GetDeviceCaps(WindowContext(getWindow()), LOGPIXELSY)) *
        -20;
    format.bCharSet = description.lfCharSet;
    format.bPitchAndFamily = description.lfPitchAndFamily;
    std::ranges::copy(description.lfFaceName, format.szFaceName);
    SendMessageW(getWindow(), EM_SETCHARFORMAT, SCF_ALL, reinterpret_cast<LPARAM>(&format));
}

void RichTextComponent::setTransparent() {
    TextComponent::setTransparent();
    // The system's colours have not changed; the message is sent by hand to make the control look
    // at its background again.
    SendMessageW(getWindow(), WM_SYSCOLORCHANGE, 0, 0);
}

void RichTextComponent::clearTransparent() {
    TextComponent::clearTransparent();
    SendMessageW(getWindow(), WM_SYSCOLORCHANGE, 0, 0);
}
