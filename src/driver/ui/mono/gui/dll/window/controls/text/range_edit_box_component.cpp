/*
 * Lets the user type page ranges freely and rewrites them against the two bounds once the focus
 * leaves. The base class sees each notification first, so its typed text is settled before this
 * step.
 */
#include "window/controls/text/range_edit_box_component.h"

#include "foundation/capabilities/page_ranges.h"
#include "window/controls/control_creation.h"

std::shared_ptr<RangeEditBoxComponent> RangeEditBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, LONG minimum, LONG maximum) {
    auto component = createControl<RangeEditBoxComponent>(name, placement, parentWindow,
                                                          coordinator, idPool, settings);
    component->minimum_ = minimum;
    component->maximum_ = maximum;
    return component;
}

void RangeEditBoxComponent::onCommand(WORD notification) {
    EditBoxComponent::onCommand(notification);
    if (notification != EN_KILLFOCUS || !normalizeOnLeave_ || !coordinator())
        return;
    // setText does not tell the coordinator of a change it makes itself, so updateCoordinator has
    // to follow.
    setText(normalizePageRangeText(getValue(), minimum_, maximum_));
    updateCoordinator();
}
