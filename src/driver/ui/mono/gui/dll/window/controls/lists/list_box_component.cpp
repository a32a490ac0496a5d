#include "window/controls/lists/list_box_component.h"

#include <commctrl.h>

#include "foundation/text/strings.h"
#include "window/controls/control_creation.h"
#include "window/gdi_objects.h"
#include "window/text_measure.h"

namespace {

constexpr LONG textMargin = 4;
constexpr LONG tabbedTextMargin = 50;

}  // namespace

std::shared_ptr<ListBoxComponent> ListBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings) {
    return createControl<ListBoxComponent>(name, placement, parentWindow, coordinator, idPool,
                                           settings);
}

ListBoxComponent::ListBoxComponent(const std::u16string& name, const ComponentPlacement& placement,
                                   WORD controlId, HWND parentWindow,
                                   const std::shared_ptr<Coordinator>& coordinator,
                                   const std::shared_ptr<ControlIdPool>& idPool,
                                   MetaDataIF* settings)
    : GuiComponent(name, placement, controlId, parentWindow, coordinator, idPool, settings),
      wordings_(settings) {}

HWND ListBoxComponent::createWindow() {
    const HWND window =
        createChildWindow(WC_LISTBOXW, u"",
                          WS_VSCROLL | WS_HSCROLL | WS_GROUP | WS_TABSTOP | LBS_NOTIFY |
                              LBS_HASSTRINGS | LBS_USETABSTOPS | LBS_NOINTEGRALHEIGHT,
                          WS_EX_CLIENTEDGE);
    // File names and versions read from left to right in every language.
    const LONG_PTR style = GetWindowLongPtrW(window, GWL_EXSTYLE);
    if (getName() == u"aboutinfo" && (style & WS_EX_LAYOUTRTL))
        SetWindowLongPtrW(window, GWL_EXSTYLE, style & ~LONG_PTR{WS_EX_LAYOUTRTL});
    return window;
}

void ListBoxComponent::clearItems() {
    SendMessageW(getWindow(), LB_RESETCONTENT, 0, 0);
    keys_.clear();
    resetExtent();
}

void ListBoxComponent::addItem(const std::u16string& value, const std::u16string& text) {
    const std::u16string shown = std::u16string(2 * indent_, u' ') + text;
    const LRESULT index =
        SendMessageW(getWindow(), LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(shown.c_str()));
    widenFor(shown);
    SendMessageW(getWindow(), LB_SETITEMDATA, index, keys_.idOf(value));
}

void ListBoxComponent::addValue(const std::u16string& value) {
    addItem(value, wordings_.elementWording(getName(), value));
}

void ListBoxComponent::addTextLines(const std::u16string& value, const std::u16string& text,
                                    const std::u16string& separator) {
    for (const std::u16string& line : splitString(text, separator, true))
        addItem(value + u"0", line);
}

void ListBoxComponent::selectValue(const std::u16string& value) {
    int selected = 0;
    if (!value.empty()) {
        const LONG key = keys_.idOf(value);
        const int count = static_cast<int>(SendMessageW(getWindow(), LB_GETCOUNT, 0, 0));
        for (int index = 0; index < count; ++index) {
            if (SendMessageW(getWindow(), LB_GETITEMDATA, index, 0) == key)
                selected = index;
        }
    }
    SendMessageW(getWindow(), LB_SETCURSEL, selected, 0);
}

std::u16string ListBoxComponent::selectedValue() const {
    const LRESULT index = SendMessageW(getWindow(), LB_GETCURSEL, 0, 0);
    return keys_.textOf(static_cast<LONG>(SendMessageW(getWindow(), LB_GETITEMDATA, index, 0)));
}

void ListBoxComponent::selectNext() {
    if (!coordinator() || !isEnabled())
        return;
    const LRESULT count = SendMessageW(getWindow(), LB_GETCOUNT, 0, 0);
    const LRESULT next = SendMessageW(getWindow(), LB_GETCURSEL, 0, 0) + 1;
    SendMessageW(getWindow(), LB_SETCURSEL, next < count ? next : 0, 0);
    setFocus();
    updateCoordinator();
}

void ListBoxComponent::setTabStops(const std::vector<INT>& stops) {
    SendMessageW(getWindow(), LB_SETTABSTOPS, stops.size(), reinterpret_cast<LPARAM>(stops.data()));
    tabStops_ = stops;
}

void ListBoxComponent::setHorizontalExtent(LONG extent, bool fix) {
    SendMessageW(getWindow(), LB_SETHORIZONTALEXTENT, extent, 0);
    extent_ = extent;
    extentFixed_ = extentFixed_ || fix;
}

void ListBoxComponent::widenFor(const std::u16string& text) {
    if (extentFixed_)
        return;
    const LONG width = tabStops_.empty()
                           ? measureTextExtent(text, getWindow(), false).cx + textMargin
                           : tabbedWidth(text) + tabbedTextMargin;
    if (width > extent_)
        setHorizontalExtent(width, false);
}

LONG ListBoxComponent::tabbedWidth(const std::u16string& text) const {
    const WindowContext context(getWindow());
    const HGDIOBJ previous = SelectObject(
        context, reinterpret_cast<HGDIOBJ>(SendMessageW(getWindow(), WM_GETFONT, 0, 0)));
    const DWORD extent = GetTabbedTextExtentW(context, text.c_str(), static_cast<int>(text.size()),
                                              static_cast<int>(tabStops_.size()), tabStops_.data());
    SelectObject(context, previous);
    return LOWORD(extent);
}

void ListBoxComponent::resetExtent() {
    if (!extentFixed_)
        setHorizontalExtent(0, false);
}

void ListBoxComponent::onCommand(WORD notification) {
    if (notification == LBN_SELCHANGE)
        updateCoordinator();
}
