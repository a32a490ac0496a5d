/*
 * Declares a text field for page ranges that carries the bounds used to normalize its text. The
 * rewriting happens on EN_KILLFOCUS, not at each key, so a half-typed range is left alone.
 */
#pragma once

#include "window/controls/text/edit_box_component.h"

// Pages such as "1, 3-5", put in order when the user leaves the field.
class RangeEditBoxComponent : public EditBoxComponent {
public:
    static std::shared_ptr<RangeEditBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, LONG minimum,
        LONG maximum);
    using EditBoxComponent::EditBoxComponent;

    void onCommand(WORD notification) override;
    std::u16string getClassName() const override { return u"RangeEditBoxComponent"; }

    LONG minimum() const { return minimum_; }
    LONG maximum() const { return maximum_; }
    // When this is off, leaving the field neither rewrites the text nor sends the extra update.
    void setNormalizeOnLeave(bool normalize) { normalizeOnLeave_ = normalize; }

private:
    LONG minimum_ = 0;
    LONG maximum_ = 0;
    bool normalizeOnLeave_ = true;
};
