/*
 * Joins a pair of arrows to a number field so that both act as one control. The field holds the
 * number that counts: a click on the arrows arrives as UDN_DELTAPOS, is added to the field's
 * number and written back to both. Other parent messages that the arrows don't take are passed on
 * to the field. Moving, realizing and measuring cover both windows, and the field's window must
 * come first because the arrows attach to it when they are made.
 */
#include "window/controls/text/up_down_box_component.h"

#include <commctrl.h>

#include <algorithm>

#include "window/controls/bounds.h"
#include "window/controls/control_creation.h"

std::shared_ptr<UpDownBoxComponent> UpDownBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings) {
    const ComponentPlacement arrows{placement.x,      placement.y, placement.width,
                                    placement.height, 0,           {}};
    auto component = createControl<UpDownBoxComponent>(name, arrows, parentWindow, coordinator,
                                                       idPool, settings);
    // The field must be there before the arrows are realized, since realize and createWindow use
    // it without a check.
    component->buddy_ =
        ValueEditBoxComponent::create(name, placement, parentWindow, coordinator, idPool, settings);
    return component;
}

HWND UpDownBoxComponent::createWindow() {
    // Without UDS_SETBUDDYINT the arrows write no number into the field themselves; setPosition
    // does that.
    const HWND window = createChildWindow(
        UPDOWN_CLASSW, u"", WS_BORDER | UDS_ALIGNRIGHT | UDS_ARROWKEYS, WS_EX_CLIENTEDGE);
    if (window && buddy_->getWindow())
        SendMessageW(window, UDM_SETBUDDY, reinterpret_cast<WPARAM>(buddy_->getWindow()), 0);
    return window;
}

// The arrows have moved into the field's right end.
void UpDownBoxComponent::refreshText() {
    realize();
    buddy_->refreshText();
    RECT arrows;
    if (arrowsPlaced_ || !GetWindowRect(getWindow(), &arrows))
        return;
    ComponentPlacement place = placement();
    // With a field at x 10 that is 60 wide, arrows of 16 get x 54 and width 16. arrowsPlaced_
    // keeps a second refresh from shifting them again.
    const LONG width = arrows.right - arrows.left;
    place.x += place.width - width;
    place.width = width;
    setPlacement(place);
    arrowsPlaced_ = true;
}

bool UpDownBoxComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                             LPARAM lParam, LRESULT& result) {
    if (GuiComponent::handleParentMessage(parent, message, wParam, lParam, result))
        return true;
    if (message == WM_NOTIFY && LOWORD(wParam) == getControlId()) {
        const auto* change = reinterpret_cast<const NMUPDOWN*>(lParam);
        if (change->hdr.code == UDN_DELTAPOS) {
            onDeltaPos(change->iDelta);
            // Zero allows the arrows to go on with their own change. Their position may then
            // differ from the field's, but the next click starts from the field again.
            result = 0;
            return true;
        }
    }
    return buddy_->handleParentMessage(parent, message, wParam, lParam, result);
}

// The field's number counts: the arrows don't know what was typed.
void UpDownBoxComponent::onDeltaPos(LONG delta) {
    // The sum may leave the range; the field clamps it, so 99 + 1 stays 99 if 99 is the highest
    // number.
    setPosition(buddy_->getNumber() + delta);
    updateCoordinator();
    buddy_->selectAll();
}

void UpDownBoxComponent::setRange(LONG first, LONG second, DWORD decimals) {
    // The bounds may come in either order: 99 and 1 become 1 and 99. The field's clamp relies on
    // the lower one coming first.
    const auto [low, high] = std::minmax(first, second);
    SendMessageW(getWindow(), UDM_SETRANGE32, low, high);
    buddy_->setRange(low, high, decimals);
}

LONG UpDownBoxComponent::getPosition() const {
    return buddy_->getNumber();
}

void UpDownBoxComponent::setPosition(LONG position) {
    SendMessageW(getWindow(), UDM_SETPOS32, 0, position);
    buddy_->setNumber(position);
}

void UpDownBoxComponent::moveBy(LONG dx, LONG dy) {
    GuiComponent::moveBy(dx, dy);
    buddy_->moveBy(dx, dy);
}

void UpDownBoxComponent::realize() {
    buddy_->realize();
    GuiComponent::realize();
}

void UpDownBoxComponent::commitValue() {
    buddy_->commitValue();
}

RECT UpDownBoxComponent::getBounds() {
    // Once placed, the arrows cover only the right end, so the field's bounds have to be added.
    return uniteBounds(GuiComponent::getBounds(), buddy_->getBounds());
}
