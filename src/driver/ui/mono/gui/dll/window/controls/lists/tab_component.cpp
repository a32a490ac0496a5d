#include "window/controls/lists/tab_component.h"

#include <commctrl.h>

#include <algorithm>

#include "window/controls/control_creation.h"

std::shared_ptr<TabComponent> TabComponent::create(const std::u16string& name,
                                                   const ComponentPlacement& placement,
                                                   HWND parentWindow,
                                                   const std::shared_ptr<Coordinator>& coordinator,
                                                   const std::shared_ptr<ControlIdPool>& idPool,
                                                   MetaDataIF* settings) {
    return createControl<TabComponent>(name, placement, parentWindow, coordinator, idPool,
                                       settings);
}

HWND TabComponent::createWindow() {
    return createChildWindow(WC_TABCONTROLW, u"", WS_TABSTOP);
}

bool TabComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                                       LRESULT& result) {
    if (GuiComponent::handleParentMessage(parent, message, wParam, lParam, result))
        return true;
    const bool isSelection = message == WM_NOTIFY && LOWORD(wParam) == getControlId() &&
                             isEnabled() &&
                             reinterpret_cast<const NMHDR*>(lParam)->code == TCN_SELCHANGE;
    if (isSelection)
        updateCoordinator();
    return isSelection;
}

void TabComponent::addTab(const std::u16string& name, const std::u16string& text) {
    std::u16string shown = text;
    TCITEMW item{};
    item.mask = TCIF_TEXT;
    item.pszText = shown.data();
    SendMessageW(getWindow(), TCM_INSERTITEMW, names_.size(), reinterpret_cast<LPARAM>(&item));
    names_.push_back(name);
}

void TabComponent::addTabByName(const std::u16string& name) {
    addTab(name, WordingLookup(settings()).elementWording(getName(), name));
}

void TabComponent::selectTab(const std::u16string& name) {
    const auto found = std::ranges::find(names_, name);
    const std::size_t index = found == names_.end() ? 0 : found - names_.begin();
    SendMessageW(getWindow(), TCM_SETCURSEL, index, 0);
}

std::u16string TabComponent::getSelectedTab() const {
    const LRESULT index = SendMessageW(getWindow(), TCM_GETCURSEL, 0, 0);
    const bool isKnown = index >= 0 && index < static_cast<LRESULT>(names_.size());
    return isKnown ? names_[index] : std::u16string();
}
