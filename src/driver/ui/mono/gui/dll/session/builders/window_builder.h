#pragma once

#include "foundation/system/basic_types.h"
#include "script/di/component_builder.h"
#include "window/controls/values/value_accessor.h"
#include "window/gui_container.h"
#include "window/screen_context.h"

class BalloonIconComponent;
class Screen;

// One described component as its builder sees it.
struct ComponentNode {
    const std::u16string& name;
    const DI::Set::Hash& parameters;
    std::shared_ptr<ScreenContext> context;

    HWND window() const { return context->getWindow(); }
    MetaDataIF* settings() const { return context->getMetaData(); }
    std::shared_ptr<Application> application() const { return context->getApplication(); }
    std::shared_ptr<LocalStorage> storage() const { return context->getLocalStorage(); }

    // "x", "y" and "width"; the height is the caller's.
    ComponentPlacement placement(LONG height) const;
    LONG height(LONG fallback) const { return parameters.getIntOr(u"height", fallback); }
    // The screen that the description names; null without one.
    std::shared_ptr<Screen> screen() const;
    WideStrings texts(std::u16string_view key) const;
};

// What the builders of a screen's components share. A step that fails ends the build; the rest of
// the screen is built all the same.
class WindowBuilder : public ComponentBuilder {
public:
    std::shared_ptr<BuiltObject> getResult() const override { return result_; }
    void build(const std::u16string& name, const DI::Set::Hash& parameters) final;

protected:
    // Answers the built object.
    virtual std::shared_ptr<BuiltObject> buildComponent(const ComponentNode& node) = 0;

    // The component's caption or frame, around its described children. Without a place, or with a
    // "label" of false, it has no window.
    std::shared_ptr<GuiContainer> buildContainer(const ComponentNode& node,
                                                 const ComponentPlacement& placement,
                                                 GuiContainer::Kind kind);
    std::shared_ptr<GuiContainer> buildPlainContainer(const ComponentNode& node) {
        return buildContainer(node, {}, GuiContainer::Kind::Caption);
    }
    // The container of a field, with the field's label in its place.
    std::shared_ptr<GuiContainer> buildLabelledContainer(const ComponentNode& node,
                                                         const ComponentPlacement& field);
    // Above the field, unless the description tells otherwise.
    ComponentPlacement placeLabel(const ComponentNode& node, const ComponentPlacement& field) const;
    // The picture beside a field; with an accessor, a click on it chooses the next value.
    void addIcon(const ComponentNode& node, GuiContainer& container,
                 const std::shared_ptr<ValueAccessor>& accessor = {});

    // Whose icon tells why a value can't be chosen: the item, any option of it, or this option.
    enum class BalloonSubject { Item, AnyOption };
    std::shared_ptr<BalloonIconComponent> addBalloon(const ComponentNode& node,
                                                     GuiContainer& container,
                                                     const ComponentPlacement& anchor,
                                                     LONG verticalOffset, BalloonSubject subject,
                                                     const std::u16string& optionName = {});

    // A component of the class, in the screen of the node.
    template <class Component, class... Extra>
    std::shared_ptr<Component> createControl(const ComponentNode& node,
                                             const ComponentPlacement& placement,
                                             const std::shared_ptr<Coordinator>& coordinator,
                                             Extra&&... extra) {
        return retain(Component::create(node.name, placement, node.window(), coordinator,
                                        node.context->getControlIdPool(), node.settings(),
                                        std::forward<Extra>(extra)...));
    }

    // Puts a control into its container and binds both to the item that the coordinator serves.
    template <class ItemCoordinator, class Accessor>
    void bindControl(const std::shared_ptr<GuiContainer>& container,
                     const std::shared_ptr<ItemCoordinator>& coordinator,
                     const std::shared_ptr<GuiComponent>& control,
                     const std::shared_ptr<Accessor>& accessor) {
        container->addChild(control);
        coordinator->attachValueAccessor(retain(accessor));
        coordinator->attachWholeGui(container);
    }

private:
    std::shared_ptr<BuiltObject> result_;
};
