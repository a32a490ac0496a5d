/*
 * Turns mouse messages of the parent window into steps through a setting's values. Each message
 * goes to the image box first, which does the painting. After that, an enabled icon under the
 * pointer shows the hand, and releasing the left button over it calls click.
 */
#include "window/controls/pictures/toggle_icon_component.h"

#include "window/controls/control_creation.h"
#include "window/controls/pictures/hand_cursor.h"

std::shared_ptr<ToggleIconComponent> ToggleIconComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage,
    const std::shared_ptr<ValueAccessor>& accessor, bool transparent) {
    auto component = createControl<ToggleIconComponent>(name, placement, parentWindow, coordinator,
                                                        idPool, settings);
    // The empty name leaves the drawing to the coordinator, and without keepAspect the pictures
    // keep their own size.
    component->setPicture(storage, u"", transparent, false);
    component->accessor_ = accessor;
    return component;
}

// The icon's window lets the mouse through to the screen, whose client coordinates count here.
bool ToggleIconComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                              LPARAM lParam, LRESULT& result) {
    const bool handled =
        ImageBoxComponent::handleParentMessage(parent, message, wParam, lParam, result);
    if (message == WM_SETCURSOR) {
        // WM_SETCURSOR carries no position, so the pointer's is asked for. Answering TRUE ends the
        // cursor handling, which would otherwise put the arrow back in place of the hand.
        POINT point;
        if (!GetCursorPos(&point) || !ScreenToClient(parentWindow(), &point) || !isEnabled() ||
            !hitTest(point.x, point.y))
            return handled;
        result = TRUE;
        return true;
    }
    if (message < WM_MOUSEMOVE || message > WM_RBUTTONDBLCLK)
        return handled;
    result = 0;
    if (!isEnabled() || !hitTest(GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)))
        return false;
    showHandCursor();
    if (message == WM_LBUTTONUP)
        click();
    // Even a click is reported as not handled, so the caller is free to offer the message
    // elsewhere.
    return false;
}

void ToggleIconComponent::click() {
    if (accessor_)
        accessor_->selectNext();
}
