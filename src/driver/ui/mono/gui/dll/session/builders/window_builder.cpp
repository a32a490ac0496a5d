#include "session/builders/window_builder.h"

#include <algorithm>

#include "coordinator/displays/balloon_coordinator.h"
#include "coordinator/displays/image_coordinator.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/system/contain_failures.h"
#include "script/di/bound_action.h"
#include "window/controls/items/wording_lookup.h"
#include "window/controls/pictures/balloon_icon_component.h"
#include "window/controls/pictures/toggle_icon_component.h"
#include "window/dialog_base_units.h"
#include "window/screen.h"

namespace {

ComponentPlacement readArea(const DI::Set::Hash& parameters) {
    return {parameters.getIntOr(u"x", 0), parameters.getIntOr(u"y", 0),
            parameters.getIntOr(u"width", 0), parameters.getIntOr(u"height", 0)};
}

bool hasSize(const ComponentPlacement& placement) {
    return placement.width > 0 && placement.height > 0;
}

// Edges that touch count.
bool touches(const ComponentPlacement& a, const ComponentPlacement& b) {
    return a.x <= b.x + b.width && b.x <= a.x + a.width && a.y <= b.y + b.height &&
           b.y <= a.y + a.height;
}

COLORREF readColour(const DI::Set::Hash& colour) {
    return RGB(colour.getIntOr(u"r", 0), colour.getIntOr(u"g", 0), colour.getIntOr(u"b", 0));
}

}  // namespace

ComponentPlacement ComponentNode::placement(LONG height) const {
    return {parameters.getIntOr(u"x", 0), parameters.getIntOr(u"y", 0),
            parameters.getIntOr(u"width", 0), height};
}

std::shared_ptr<Screen> ComponentNode::screen() const {
    return parameters.getPayload<Screen>(u"screen", u"Screen::.*");
}

WideStrings ComponentNode::texts(std::u16string_view key) const {
    const auto array = parameters.getArray(key);
    return array ? array->valuesOfType<std::u16string>() : WideStrings();
}

void WindowBuilder::build(const std::u16string& name, const DI::Set::Hash& parameters) {
    auto context = parameters.getPayload<ScreenContext>(u"context", u"ScreenContext");
    if (context)
        containFailures([&] { result_ = buildComponent({name, parameters, std::move(context)}); });
}

std::shared_ptr<GuiContainer> WindowBuilder::buildContainer(const ComponentNode& node,
                                                            const ComponentPlacement& placement,
                                                            GuiContainer::Kind kind) {
    std::shared_ptr<GuiContainer> container;
    if (node.settings() && hasSize(placement) && node.parameters.getBoolOr(u"label", true)) {
        const auto label = node.parameters.getHash(u"label");
        container = GuiContainer::createFramed(
            node.name, placement, node.window(), node.context->getControlIdPool(), node.settings(),
            kind, label ? label->getTextOr(u"text") : std::u16string(),
            node.parameters.getTextOr(u"display_name"));
    } else {
        container = GuiContainer::create(node.name, node.window());
    }
    retain(container);
    if (const auto children = node.parameters.getArray(u"@children")) {
        for (const auto& child : children->valuesOfType<GuiComponent>(u"Gui::.*"))
            container->addChild(child);
    }
    return container;
}

std::shared_ptr<GuiContainer> WindowBuilder::buildLabelledContainer(
    const ComponentNode& node, const ComponentPlacement& field) {
    return buildContainer(node, placeLabel(node, field), GuiContainer::Kind::Caption);
}

ComponentPlacement WindowBuilder::placeLabel(const ComponentNode& node,
                                             const ComponentPlacement& field) const {
    const auto described = node.parameters.getHash(u"label");
    const DI::Set::Hash none;
    const DI::Set::Hash& label = described ? *described : none;

    std::u16string text = label.getTextOr(u"text");
    if (text.empty()) {
        const std::u16string key = node.parameters.getTextOr(u"display_name");
        text = WordingLookup(node.settings()).wording(key.empty() ? node.name : key);
    }
    // A description can't give -1: it stands for a value that is missing.
    const auto valueOr = [&](std::u16string_view key, LONG fallback) {
        const LONG value = label.getIntOr(key, -1);
        return value == -1 ? fallback : value;
    };
    ComponentPlacement placement;
    placement.height = textHeightForLines(text);
    placement.width = valueOr(u"width", field.width);
    placement.y = valueOr(u"y", field.y - placement.height);
    placement.x = valueOr(u"x", field.x);
    if (const auto colour = label.getHash(u"bgcolor"))
        placement.background = readColour(*colour);

    if (const auto icon = node.parameters.getHash(u"icon")) {
        const ComponentPlacement area = readArea(*icon);
        if (hasSize(area) && touches(area, placement))
            placement.x = area.x + area.width + 1;
    }
    return placement;
}

void WindowBuilder::addIcon(const ComponentNode& node, GuiContainer& container,
                            const std::shared_ptr<ValueAccessor>& accessor) {
    const auto icon = node.parameters.getHash(u"icon");
    if (!icon || !hasSize(readArea(*icon)))
        return;
    const auto coordinator =
        retain(ImageCoordinator::create(node.name, node.application(), node.window(), u"", u""));
    const bool transparent = icon->getBoolOr(u"transparent", true);
    std::shared_ptr<ImageBoxComponent> component;
    if (accessor)
        component = createControl<ToggleIconComponent>(node, readArea(*icon), coordinator,
                                                       node.storage(), accessor, transparent);
    else
        component = createControl<ImageBoxComponent>(node, readArea(*icon), coordinator,
                                                     node.storage(), transparent, false);
    coordinator->attachImageBox(component);
    container.addChild(component);
}

std::shared_ptr<BalloonIconComponent> WindowBuilder::addBalloon(
    const ComponentNode& node, GuiContainer& container, const ComponentPlacement& anchor,
    LONG verticalOffset, BalloonSubject subject, const std::u16string& optionName) {
    if (!node.parameters.getBoolOr(u"balloon", true))
        return nullptr;
    std::shared_ptr<BoundAction> openDialog;
    std::u16string screenName;
    if (const auto screen = node.screen()) {
        openDialog =
            retain(makeBoundActionWithArgument(screen, &Screen::openDialog, u"dialog_balloon"));
        screenName = screen->getName();
    }
    const bool anyOption = subject == BalloonSubject::AnyOption;
    const auto coordinator =
        retain(optionName.empty()
                   ? BalloonCoordinator::create(node.name, node.application(), node.window(),
                                                node.settings(), node.storage(), openDialog,
                                                anyOption, screenName)
                   : BalloonCoordinator::createForFeature(node.name, optionName, node.application(),
                                                          node.window(), node.settings(),
                                                          node.storage(), openDialog, screenName));

    const auto described = node.parameters.getHash(u"balloon");
    const LONG x = described ? described->getIntOr(u"x", -1) : -1;
    const LONG y = described ? described->getIntOr(u"y", -1) : -1;
    const ComponentPlacement placement{x == -1 ? anchor.x - 18 : x,
                                       (y == -1 ? anchor.y : y) + verticalOffset, 17, 17};
    const auto icon = createControl<BalloonIconComponent>(node, placement, coordinator,
                                                          node.storage(), anyOption);
    coordinator->attachBalloonIcon(icon);
    container.addChild(icon);
    return icon;
}
