/*
 * Declares arrows that own a number field as their buddy and speak for it towards the screen.
 * Callers set range and position here, not on the field, so that both windows stay in step.
 */
#pragma once

#include "window/controls/text/value_edit_box_component.h"
#include "window/controls/with_buddy.h"

// The arrows of a number field, which stand in its window.
class UpDownBoxComponent : public WithBuddy<GuiComponent, ValueEditBoxComponent> {
public:
    static std::shared_ptr<UpDownBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings);
    using WithBuddy::WithBuddy;

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void refreshText() override;
    void moveBy(LONG dx, LONG dy) override;
    void realize() override;
    void commitValue() override;
    RECT getBounds() override;
    std::u16string getClassName() const override { return u"UpDownBoxComponent"; }

    void setRange(LONG first, LONG second, DWORD decimals);
    // Read from the field, so a number that was typed counts even though the arrows were never
    // told of it.
    LONG getPosition() const;
    void setPosition(LONG position);

protected:
    HWND createWindow() override;

private:
    void onDeltaPos(LONG delta);

    // Set once the placement has been narrowed to the arrows, which must happen only one time.
    bool arrowsPlaced_ = false;
};
