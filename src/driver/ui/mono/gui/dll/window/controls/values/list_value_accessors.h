// The accessors of plain controls. Each may be without its control; it does nothing then.
#pragma once

#include <memory>

#include "window/controls/buttons/two_state_button_component.h"
#include "window/controls/lists/combo_box_component.h"
#include "window/controls/lists/list_box_component.h"
#include "window/controls/text/text_component.h"
#include "window/controls/values/value_accessor.h"

// A text with a line for each value; it is never read back.
class EnumeratedTextAccessor : public ValueAccessor {
public:
    explicit EnumeratedTextAccessor(std::shared_ptr<TextComponent> component)
        : component_(std::move(component)) {}

    void clear() override;
    void addItem(const std::u16string& value, const std::u16string& text,
                 bool unavailable) override;
    void addValue(const std::u16string& value, bool unavailable) override;
    void select(const std::u16string&) override {}
    std::u16string getValue() override { return {}; }
    void selectNext() override {}

private:
    std::shared_ptr<TextComponent> component_;
    std::u16string text_;
};

class TwoStateButtonValueAccessor : public ValueAccessor {
public:
    // An empty name stands for "off" and "on".
    TwoStateButtonValueAccessor(std::shared_ptr<TwoStateButtonComponent> component,
                                const std::u16string& offName, const std::u16string& onName);

    void clear() override {}
    void addItem(const std::u16string&, const std::u16string&, bool) override {}
    void addValue(const std::u16string&, bool) override {}
    void select(const std::u16string& value) override;
    std::u16string getValue() override;
    void selectNext() override;

private:
    std::shared_ptr<TwoStateButtonComponent> component_;
    std::u16string offName_;
    std::u16string onName_;
};

// Over the lists that have the same operations.
template <class Component>
class ListValueAccessor : public ValueAccessor {
public:
    explicit ListValueAccessor(std::shared_ptr<Component> component)
        : component_(std::move(component)) {}

    void clear() override {
        if (component_)
            component_->clearItems();
    }
    void addItem(const std::u16string& value, const std::u16string& text,
                 bool unavailable) override {
        if (component_ && !unavailable)
            component_->addItem(value, text);
    }
    void addValue(const std::u16string& value, bool unavailable) override {
        if (component_ && !unavailable)
            component_->addValue(value);
    }
    void select(const std::u16string& value) override {
        if (component_)
            component_->selectValue(value);
    }
    std::u16string getValue() override {
        return component_ ? component_->selectedValue() : std::u16string();
    }
    void selectNext() override {
        if (component_)
            component_->selectNext();
    }

private:
    std::shared_ptr<Component> component_;
};
using ComboBoxValueAccessor = ListValueAccessor<ComboBoxComponent>;
using ListBoxValueAccessor = ListValueAccessor<ListBoxComponent>;
