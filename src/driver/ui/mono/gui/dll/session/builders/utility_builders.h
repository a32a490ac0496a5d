// Controls for values that the user interface keeps for itself, under resource URIs.
#pragma once

#include "session/builders/window_builder.h"

class PickOneConfigCoordinator;

class TextUtilBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class TextUtilEnumerateBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class EditBoxUtilBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class CheckBoxUtilBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class ListBoxUtilBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class ComboBoxUtilBuilder : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
    // Without one there is no control.
    virtual std::shared_ptr<PickOneConfigCoordinator> createCoordinator(const ComponentNode& node);
};

// A choice of sub-screens.
class ComboBoxUtilSubScreenBuilder final : public ComboBoxUtilBuilder {
protected:
    std::shared_ptr<PickOneConfigCoordinator> createCoordinator(const ComponentNode& node) override;
};
