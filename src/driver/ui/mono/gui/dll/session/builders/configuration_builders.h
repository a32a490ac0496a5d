// Overviews of the present settings.
#pragma once

#include "session/builders/window_builder.h"

class ConfigListCoordinator;

class ConfigListBuilder : public WindowBuilder {
protected:
    // `serialized` folds tables into one row each.
    std::shared_ptr<ConfigListCoordinator> createCoordinator(const ComponentNode& node,
                                                             bool serialized);
};

class ConfigTreeBuilder final : public ConfigListBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class ConfigTextBuilder final : public ConfigListBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class ConfigListViewBuilder final : public ConfigListBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class ConfigIconBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};
