/*
 * Makes the native button and turns a click on it into an update of the coordinator, taking care
 * of the keyboard focus before and after.
 */
#include "window/controls/buttons/push_button_component.h"

#include <commctrl.h>

std::shared_ptr<PushButtonComponent> PushButtonComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, WORD controlId) {
    return createButton<PushButtonComponent>(name, placement, parentWindow, coordinator, idPool,
                                             settings, controlId);
}

HWND PushButtonComponent::createButtonWindow(DWORD style) {
    // Each push button starts a group of its own, so the arrow keys don't lead from it to its
    // neighbours.
    return createChildWindow(WC_BUTTONW, text().c_str(), style | WS_GROUP | WS_TABSTOP);
}

void PushButtonComponent::onCommand(WORD notification) {
    if (notification != BN_CLICKED || !coordinator())
        return;
    // The focus goes to the button before the command runs. TRUE says that the first parameter is
    // a window handle and not a direction.
    SendMessageW(parentWindow(), WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(getWindow()), TRUE);
    updateCoordinator();
    // A command can disable its own button, which would leave the keyboard nowhere; it can end the
    // whole screen, too.
    if (!isEnabled() && IsWindow(getWindow()))
        focusNext({});
}
