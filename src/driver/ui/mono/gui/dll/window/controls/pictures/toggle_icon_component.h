/*
 * Declares an image box without a fixed picture, whose handler passes clicks on to a shared
 * accessor.
 */
#pragma once

#include "window/controls/pictures/image_box_component.h"
#include "window/controls/values/value_accessor.h"

// The picture of a setting's value; a click chooses the next value.
class ToggleIconComponent : public ImageBoxComponent {
public:
    // Without an accessor, clicks change nothing.
    static std::shared_ptr<ToggleIconComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings,
        const std::shared_ptr<LocalStorage>& storage,
        const std::shared_ptr<ValueAccessor>& accessor, bool transparent);
    using ImageBoxComponent::ImageBoxComponent;

    // Painting stays with the base class, which sees every message first.
    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    std::u16string getClassName() const override { return u"ToggleIconComponent"; }

    // Doesn't look at the enabled state or the pointer; the message handler has checked both
    // before it calls.
    void click();

private:
    // Set by create once the control is made; may be null.
    std::shared_ptr<ValueAccessor> accessor_;
};
