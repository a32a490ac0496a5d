#pragma once

#include "window/controls/buttons/two_state_button_component.h"
#include "window/controls/values/value_accessor.h"
#include "window/gui_container.h"

// The options of one setting as radio buttons, each named after its option.
class RadioButtonContainer : public GuiComponent {
public:
    static std::shared_ptr<RadioButtonContainer> create(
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
    RECT getBounds() override;
    std::u16string getClassName() const override { return u"RadioButtonContainer"; }
    // "container_button".
    std::u16string getNameOfWindow(HWND window) override;
    void addMessageHandler(MessagePredicate predicate,
                           const std::shared_ptr<Updatable>& handler) override;

    // In layout units.
    void addButton(const std::u16string& name, LONG x, LONG y, LONG width, LONG height);
    void select(const std::u16string& value);
    std::u16string getValue() const;
    // Whether the option may be chosen now. It stays so however the container is shown.
    void enableValue(const std::u16string& value);
    void disableValue(const std::u16string& value);
    // The next option that may be chosen, from the last one back to the first.
    void selectNext();
    void setButtonText(const std::u16string& name, const std::u16string& text);

protected:
    HWND createWindow() override { return nullptr; }

private:
    struct Entry {
        std::shared_ptr<TwoStateButtonComponent> button;
        bool available = true;
    };

    std::vector<Entry> buttons_;
    std::shared_ptr<GuiContainer> group_;
};

class RadioButtonValueAccessor : public ValueAccessor {
public:
    explicit RadioButtonValueAccessor(std::shared_ptr<RadioButtonContainer> component)
        : component_(std::move(component)) {}

    // The buttons stay; only whether they may be chosen changes.
    void clear() override {}
    void addItem(const std::u16string& value, const std::u16string& text,
                 bool unavailable) override;
    void addValue(const std::u16string& value, bool unavailable) override;
    void select(const std::u16string& value) override;
    std::u16string getValue() override;
    void selectNext() override;

private:
    std::shared_ptr<RadioButtonContainer> component_;
};
