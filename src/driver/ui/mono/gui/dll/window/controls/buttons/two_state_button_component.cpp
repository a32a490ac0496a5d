/*
 * Wraps a native check box or radio button whose state lives in the window alone, so reading and
 * setting it are messages to that window. The check can change by a user's click, which arrives in
 * onCommand, or by toggle(), which imitates one; both then update the coordinator. Setting the
 * check directly only repaints.
 */
#include "window/controls/buttons/two_state_button_component.h"

#include <commctrl.h>

#include "foundation/capabilities/lang_db_if.h"
#include "window/controls/control_creation.h"
#include "window/controls/items/wording_lookup.h"

std::shared_ptr<TwoStateButtonComponent> TwoStateButtonComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings) {
    auto component = createControl<TwoStateButtonComponent>(name, placement, parentWindow,
                                                            coordinator, idPool, settings);
    component->setWordingVariant(true);
    return component;
}

HWND TwoStateButtonComponent::createWindow() {
    const bool isRadio = placement().style & BS_AUTORADIOBUTTON;
    return createChildWindow(
        WC_BUTTONW, text().c_str(),
        WS_TABSTOP | (isRadio ? BS_AUTORADIOBUTTON : WS_GROUP | BS_AUTOCHECKBOX));
}

void TwoStateButtonComponent::refreshLabel(const std::u16string& section) {
    // The window has to exist before it can be given its text.
    realize();
    const std::u16string label =
        WordingLookup(settings()).elementWording(section, getName(), rawWording);
    SetWindowTextW(getWindow(), label.c_str());
}

void TwoStateButtonComponent::setChecked(bool checked) {
    SendMessageW(getWindow(), BM_SETCHECK, checked ? BST_CHECKED : BST_UNCHECKED, 0);
    invalidate(true);
}

bool TwoStateButtonComponent::isChecked() const {
    return SendMessageW(getWindow(), BM_GETCHECK, 0, 0) == BST_CHECKED;
}

void TwoStateButtonComponent::toggle() {
    // A disabled button or one without a coordinator keeps its state, as a click would have no
    // effect to report.
    if (!coordinator() || !isEnabled())
        return;
    if (isChecked()) {
        uncheck();
    } else {
        check();
        setFocus();
    }
    // Comes after the change, so that the coordinator finds the new state.
    updateCoordinator();
}

void TwoStateButtonComponent::onCommand(WORD notification) {
    if (notification != BN_CLICKED)
        return;
    // The automatic styles have already changed the check when BN_CLICKED arrives, so it must not
    // be changed again here.
    updateCoordinator();
    invalidate(true);
}
