// What a description names without showing it: commands for the device, and switches that show one
// of several components.
#pragma once

#include "session/builders/window_builder.h"

class DisplaySwitcher;

class ConnectionTestBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class TorviskBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class BidiCommunicationBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class DisplaySwitchBuilder : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
    virtual std::shared_ptr<DisplaySwitcher> createSwitcher(const ComponentNode& node,
                                                            const std::u16string& target);
};

class DisplaySwitchConditionBuilder final : public DisplaySwitchBuilder {
protected:
    std::shared_ptr<DisplaySwitcher> createSwitcher(const ComponentNode& node,
                                                    const std::u16string& target) override;
};
