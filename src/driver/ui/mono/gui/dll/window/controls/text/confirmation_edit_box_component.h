#pragma once

#include "window/controls/text/edit_box_component.h"
#include "window/controls/with_buddy.h"

// A text that must be typed twice. What happens to the first field happens to the second; a text
// that comes from the settings, which was confirmed when it was typed, fills both.
class ConfirmationEditBoxComponent : public WithBuddy<EditBoxComponent, EditBoxComponent> {
public:
    static std::shared_ptr<ConfirmationEditBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement,
        const ComponentPlacement& twinPlacement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, bool password);
    using WithBuddy::WithBuddy;

    // The second field's label, after which the second field comes in the order of keys.
    void setConfirmationField(std::shared_ptr<GuiComponent> component) {
        companion_ = std::move(component);
    }

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void refreshText() override;
    void setText(const std::u16string& text) override;
    void moveBy(LONG dx, LONG dy) override;
    void restoreDefaults() override;
    bool setFocus() override;
    RECT getBounds() override;
    // Different entries empty the second field.
    EntryVerdict validate() override;
    std::u16string getClassName() const override { return u"ConfirmationEditBoxComponent"; }

    void setLengthRange(DWORD minimum, DWORD maximum) override;
    void setCharType(const std::u16string& specification) override;
    void setCheckEmpty(bool check) override;

private:
    std::shared_ptr<GuiComponent> companion_;
};
