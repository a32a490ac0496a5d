#include "session/builders/static_builders.h"

#include "coordinator/displays/image_coordinator.h"
#include "coordinator/values/value_monitor.h"
#include "session/builders/text_controls.h"
#include "window/controls/pictures/image_box_component.h"
#include "window/controls/text/static_component.h"
#include "window/private_features.h"

namespace {

// Labels at the ends of a scale change places on right-to-left screens.
std::u16string swapMinMaxSuffix(const std::u16string& name) {
    const auto endsWithItsFirst = [&](std::u16string_view suffix) {
        const std::size_t position = name.find(suffix);
        return position != name.npos && position + suffix.size() == name.size();
    };
    const std::u16string stem = name.substr(0, name.size() - std::min<std::size_t>(name.size(), 4));
    if (endsWithItsFirst(u"_max"))
        return stem + u"_min";
    if (endsWithItsFirst(u"_min"))
        return stem + u"_max";
    return name;
}

}  // namespace

std::shared_ptr<BuiltObject> StaticTextBuilder::buildComponent(const ComponentNode& node) {
    const bool swap = node.parameters.getBoolOr(u"reverse", false) && node.context->isRightToLeft();
    const LONG height = node.height(-1);
    return retain(StaticComponent::create(
        swap ? swapMinMaxSuffix(node.name) : node.name, node.placement(height == -1 ? 22 : height),
        node.window(), node.context->getControlIdPool(), node.settings(),
        StaticComponent::Kind::Label, node.parameters.getTextOr(u"display_string"), false));
}

std::shared_ptr<BuiltObject> LineBuilder::buildComponent(const ComponentNode& node) {
    ComponentPlacement placement = node.placement(2);
    placement.width = node.parameters.getIntOr(u"length", 0);
    if (node.parameters.getBoolOr(u"vertical", false))
        std::swap(placement.width, placement.height);
    return retain(StaticComponent::create(node.name, placement, node.window(),
                                          node.context->getControlIdPool(), node.settings(),
                                          StaticComponent::Kind::Line, u"", false));
}

std::shared_ptr<BuiltObject> CurrentValueTextBuilder::buildComponent(const ComponentNode& node) {
    const bool isBox = node.parameters.getTextOr(u"control_style", u"text") == u"editbox";
    const LONG height = node.height(-1);
    ComponentPlacement placement = node.placement(height == -1 ? 22 : height);
    if (!isBox || height != -1)
        placement.style |= ES_AUTOVSCROLL | ES_AUTOHSCROLL;
    if (isBox)
        placement.style |= WS_BORDER;

    const bool showsName = !isBox && node.parameters.getBoolOr(u"show_item_name", true);
    const auto monitor =
        retain(ValueMonitor::create(node.name, node.application(), node.settings(), showsName,
                                    isPrivateFeature(*node.storage(), node.name)));
    const auto text = retain(createScreenText<TextComponent>(node, placement, false, nullptr));
    monitor->attachTextComponent(text);
    if (!isBox)
        return text;
    const auto container = buildLabelledContainer(node, placement);
    container->addChild(text);
    monitor->attachWholeGui(container);
    return container;
}

std::shared_ptr<BuiltObject> ImageBuilder::buildComponent(const ComponentNode& node) {
    return retain(ImageBoxComponent::createWithImage(
        node.name, node.placement(node.height(0)), node.window(), node.context->getControlIdPool(),
        node.settings(), node.storage(), node.parameters.getTextOr(u"image_name", node.name),
        node.parameters.getBoolOr(u"transparent", true), node.context->isRightToLeft(), false));
}

std::shared_ptr<BuiltObject> DynamicImageBuilder::buildComponent(const ComponentNode& node) {
    const std::u16string item = node.parameters.getTextOr(u"item_name", node.name);
    const auto coordinator = retain(ImageCoordinator::create(
        item, node.application(), node.window(), item, node.parameters.getTextOr(u"prefix")));
    const auto image = createControl<ImageBoxComponent>(
        node, node.placement(node.height(0)), coordinator, node.storage(),
        node.parameters.getBoolOr(u"transparent", true), false);
    coordinator->attachImageBox(image);
    return image;
}

std::shared_ptr<BuiltObject> XYImageBuilder::buildComponent(const ComponentNode& node) {
    const auto coordinator = retain(XYImageCoordinator::create(
        node.name, node.application(), node.window(), node.parameters.getTextOr(u"img_name"),
        node.parameters.getTextOr(u"item_name_x", node.name),
        node.parameters.getTextOr(u"item_name_y", node.name), node.parameters.getIntOr(u"base", 0),
        node.parameters.getTextOr(u"prefix")));
    const auto image = createControl<ImageBoxComponent>(
        node, node.placement(node.height(0)), coordinator, node.storage(),
        node.parameters.getBoolOr(u"transparent", true), false);
    coordinator->attachImageBox(image);
    return image;
}
