/*
 * Checks that a typed device address is a whole number within limits given at creation, both
 * included, and isn't a forbidden value.
 */
#include "window/controls/text/deviceaddress_edit_box_component.h"

#include "foundation/text/strings.h"
#include "window/controls/control_creation.h"

std::shared_ptr<DeviceaddressEditBoxComponent> DeviceaddressEditBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, DWORD minimum, DWORD maximum) {
    auto component = createControl<DeviceaddressEditBoxComponent>(name, placement, parentWindow,
                                                                  coordinator, idPool, settings);
    component->minimum_ = minimum;
    component->maximum_ = maximum;
    return component;
}

EntryVerdict DeviceaddressEditBoxComponent::validate() {
    // A disabled field can't be corrected by the user, so its content isn't checked.
    if (isDisabled())
        return EntryVerdict::Acceptable;
    const std::u16string text = getValue();
    // An empty field counts as 0, so it passes the range only if the minimum is 0. Text that isn't
    // a number gives no address.
    const std::optional<DWORD> address = text.empty() ? 0 : parseWholeNumber<DWORD>(text);
    // The test for an address comes first, as the comparisons read it. With limits of 1 and 126,
    // 126 passes the range while 0 and 127 are Invalid. The forbidden values are checked against
    // the text, not the number.
    const bool valid =
        address && *address >= minimum_ && *address <= maximum_ && !isForbiddenValue(text);
    return valid ? EntryVerdict::Acceptable : EntryVerdict::Invalid;
}
