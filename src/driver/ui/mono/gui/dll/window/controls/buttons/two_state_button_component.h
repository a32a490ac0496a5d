#pragma once

#include "window/gui_component.h"

// A check box, or a radio button when its style says so.
class TwoStateButtonComponent : public GuiComponent {
public:
    static std::shared_ptr<TwoStateButtonComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings);
    using GuiComponent::GuiComponent;

    void onCommand(WORD notification) override;
    std::u16string getClassName() const override { return u"TwoStateButtonComponent"; }

    // The caption is the wording of the button's name as an option of the section.
    void refreshLabel(const std::u16string& section);
    // The coordinator isn't told.
    void check() { setChecked(true); }
    void uncheck() { setChecked(false); }
    bool isChecked() const;
    // As a click does it.
    void toggle();

protected:
    HWND createWindow() override;

private:
    void setChecked(bool checked);
};
