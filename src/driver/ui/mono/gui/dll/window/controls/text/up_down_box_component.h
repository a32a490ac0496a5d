#pragma once

#include "window/controls/text/value_edit_box_component.h"

// A number field with arrows, which stand in its window.
class UpDownBoxComponent : public GuiComponent {
public:
    static std::shared_ptr<UpDownBoxComponent> create(
        const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
        const std::shared_ptr<Coordinator>& coordinator,
        const std::shared_ptr<ControlIdPool>& idPool, MetaDataIF* settings);
    using GuiComponent::GuiComponent;

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void refreshText() override;
    void moveBy(LONG dx, LONG dy) override;
    void realize() override;
    void deactivate() override;
    void hide() override;
    void enable() override;
    void disable(bool flag = false) override;
    void commitValue() override;
    RECT getBounds() override;
    std::u16string getClassName() const override { return u"UpDownBoxComponent"; }
    std::u16string getNameOfWindow(HWND window) override;
    void addMessageHandler(MessagePredicate predicate,
                           const std::shared_ptr<Updatable>& handler) override;

    void setRange(LONG first, LONG second, DWORD decimals);
    LONG getPosition() const;
    void setPosition(LONG position);
    // The field that holds the number.
    const std::shared_ptr<ValueEditBoxComponent>& buddy() const { return buddy_; }

protected:
    HWND createWindow() override;

private:
    void onDeltaPos(LONG delta);

    std::shared_ptr<ValueEditBoxComponent> buddy_;
    bool arrowsPlaced_ = false;
};
