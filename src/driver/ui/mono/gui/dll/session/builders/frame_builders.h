// Areas of a screen that show other screens, and what groups components.
#pragma once

#include "foundation/system/basic_types.h"
#include "session/builders/window_builder.h"

class Screen;
class SubScreenBase;
class SubScreenCoordinator;
class ValueAccessor;

class GroupBoxBuilder final : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

class FrameBuilder : public WindowBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;

    // The frame is part of the screen.
    void attachFrame(const std::shared_ptr<Screen>& screen,
                     const std::shared_ptr<SubScreenBase>& frame);
    // Lets the page's messages reach the frame; the last of the container's children.
    void addInterceptor(const ComponentNode& node, GuiContainer& container,
                        const std::shared_ptr<SubScreenBase>& frame);
    std::shared_ptr<BuiltObject> buildSingleFrame(const ComponentNode& node,
                                                  const std::shared_ptr<Screen>& screen,
                                                  const std::shared_ptr<SubScreenBase>& frame,
                                                  const std::u16string& screenName);
};

// The device's installable options.
class DeviceSettingsFrameBuilder final : public FrameBuilder {
protected:
    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) override;
};

// A list of screens beside the frame that shows the chosen one.
class MenuListBuilder : public FrameBuilder {
protected:
    struct FrameLook {
        ComponentPlacement area;
        DWORD flags;
    };
    struct Menu {
        std::shared_ptr<GuiComponent> component;
        std::shared_ptr<ValueAccessor> accessor;
    };

    std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) final;
    virtual FrameLook getFrameLook(const ComponentNode& node, const ComponentPlacement& menu) = 0;
    virtual Menu createMenu(const ComponentNode& node, const ComponentPlacement& placement,
                            const std::shared_ptr<SubScreenCoordinator>& coordinator) = 0;
    // The page continues the tabs' background.
    virtual bool hasTabs() const { return false; }
};

class IconMenuBuilder final : public MenuListBuilder {
protected:
    FrameLook getFrameLook(const ComponentNode& node, const ComponentPlacement& menu) override;
    Menu createMenu(const ComponentNode& node, const ComponentPlacement& placement,
                    const std::shared_ptr<SubScreenCoordinator>& coordinator) override;
};

class TabMenuBuilder final : public MenuListBuilder {
protected:
    FrameLook getFrameLook(const ComponentNode& node, const ComponentPlacement& menu) override;
    Menu createMenu(const ComponentNode& node, const ComponentPlacement& placement,
                    const std::shared_ptr<SubScreenCoordinator>& coordinator) override;
    bool hasTabs() const override { return true; }
};

class TreeMenuBuilder : public MenuListBuilder {
protected:
    FrameLook getFrameLook(const ComponentNode& node, const ComponentPlacement& menu) override;
    Menu createMenu(const ComponentNode& node, const ComponentPlacement& placement,
                    const std::shared_ptr<SubScreenCoordinator>& coordinator) override;
};

class ReportMenuBuilder final : public TreeMenuBuilder {
protected:
    Menu createMenu(const ComponentNode& node, const ComponentPlacement& placement,
                    const std::shared_ptr<SubScreenCoordinator>& coordinator) override;
};
