// What a screen shows and nobody can change.
#pragma once

#include "session/builders/window_builder.h"

class StaticTextBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class LineBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

// An item's present value, in words.
class CurrentValueTextBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class ImageBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

// The picture of an item's present value.
class DynamicImageBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

// The picture of how two items' numbers compare with a third.
class XYImageBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};
