// Fields in which the text or the number of the capability item of their name is typed.
#pragma once

#include "session/builders/window_builder.h"

class EditBoxComponent;
class TextItemCoordinator;

// The frame of all kinds of edit boxes: this one has any text.
class EditBoxFeatureBuilder : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;

    virtual std::shared_ptr<TextItemCoordinator> createCoordinator(const ComponentNode& node);
    virtual std::shared_ptr<EditBoxComponent> createEditBox(
        const ComponentNode& node, const ComponentPlacement& field,
        const std::shared_ptr<TextItemCoordinator>& coordinator);
};

// Page ranges.
class RangeEditBoxFeatureBuilder final : public EditBoxFeatureBuilder {
protected:
    std::shared_ptr<TextItemCoordinator> createCoordinator(const ComponentNode& node) override;
    std::shared_ptr<EditBoxComponent> createEditBox(
        const ComponentNode& node, const ComponentPlacement& field,
        const std::shared_ptr<TextItemCoordinator>& coordinator) override;
};

class EmailEditBoxFeatureBuilder final : public EditBoxFeatureBuilder {
protected:
    std::shared_ptr<EditBoxComponent> createEditBox(
        const ComponentNode& node, const ComponentPlacement& field,
        const std::shared_ptr<TextItemCoordinator>& coordinator) override;
};

class DeviceaddressEditBoxFeatureBuilder final : public EditBoxFeatureBuilder {
protected:
    std::shared_ptr<EditBoxComponent> createEditBox(
        const ComponentNode& node, const ComponentPlacement& field,
        const std::shared_ptr<TextItemCoordinator>& coordinator) override;
};

// A folder's path, which a button's "refer" lets the user choose.
class FolderReferFeatureBuilder final : public EditBoxFeatureBuilder {
protected:
    std::shared_ptr<TextItemCoordinator> createCoordinator(const ComponentNode& node) override;
    std::shared_ptr<EditBoxComponent> createEditBox(
        const ComponentNode& node, const ComponentPlacement& field,
        const std::shared_ptr<TextItemCoordinator>& coordinator) override;
};

// A text that is typed twice.
class ConfirmEditBoxFeatureBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

// A number with arrows.
class SpinBoxFeatureBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};
