// Pictures of the device and of what it will print.
#pragma once

#include "session/builders/window_builder.h"

class ConfigImageBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class MachineImageBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};
