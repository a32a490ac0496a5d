#pragma once

#include "window/gui_component.h"

// A label, a line or a frame.
class StaticComponent : public GuiComponent {
public:
    enum class Kind { Label, Line, Frame };

    // `keepMarks` leaves the marks of access keys in the wording.
    static std::shared_ptr<StaticComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings, Kind kind,
        const std::u16string& wordingKey, bool keepMarks);
    using GuiComponent::GuiComponent;

    void refreshText() override;
    void setText(const std::u16string& text) override;
    bool setFocus() override { return false; }
    std::u16string getClassName() const override { return u"StaticComponent"; }

protected:
    HWND createWindow() override;

private:
    Kind kind_ = Kind::Label;
};
