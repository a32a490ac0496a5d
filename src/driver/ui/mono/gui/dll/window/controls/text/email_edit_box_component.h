/*
 * Declares a text field that replaces the base class's check of length with one of address form.
 * Typing is still filtered and cut by EditBoxComponent, and forbidden values still count.
 */
#pragma once

#include "window/controls/text/edit_box_component.h"

// An e-mail address, or the name alone that stands before the "@".
class EmailEditBoxComponent : public EditBoxComponent {
public:
    static std::shared_ptr<EmailEditBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, bool password);
    using EditBoxComponent::EditBoxComponent;

    EntryVerdict validate() override;
    std::u16string getClassName() const override { return u"EmailEditBoxComponent"; }
};
