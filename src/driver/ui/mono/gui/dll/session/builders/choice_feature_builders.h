// Controls that choose one option of the capability item of their name.
#pragma once

#include "session/builders/window_builder.h"

class RadioButtonsFeatureBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class ListBoxFeatureBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

// `Component` is a ComboBoxComponent or the overlay of one.
template <class Component>
class ComboBoxFeatureBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class CheckBoxFeatureBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};
