/*
 * Declares a field for a number that is given a lower and an upper bound at creation. It replaces
 * the base field's verdict on the entry, while filtering, length and messages still come from
 * EditBoxComponent.
 */
#pragma once

#include "window/controls/text/edit_box_component.h"

// The number by which a device is addressed.
class DeviceaddressEditBoxComponent : public EditBoxComponent {
public:
    static std::shared_ptr<DeviceaddressEditBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, DWORD minimum,
        DWORD maximum);
    using EditBoxComponent::EditBoxComponent;

    EntryVerdict validate() override;
    std::u16string getClassName() const override { return u"DeviceaddressEditBoxComponent"; }

private:
    DWORD minimum_ = 0;
    DWORD maximum_ = 0;
};
