#pragma once

#include "session/builders/window_builder.h"

class TableCoordinator;

// The rows of a table item. The buttons that change them are described elsewhere on the screen.
class TableFeatureBuilder final : public WindowBuilder {
public:
    void link(const DI::Set::Hash& parameters) override;

protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;

private:
    std::shared_ptr<TableCoordinator> coordinator_;
};
