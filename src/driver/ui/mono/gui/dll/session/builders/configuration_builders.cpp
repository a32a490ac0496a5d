#include "session/builders/configuration_builders.h"

#include "coordinator/displays/config_icon_coordinator.h"
#include "coordinator/displays/config_list_coordinator.h"
#include "coordinator/displays/config_list_output.h"
#include "session/builders/text_controls.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/lists/tree_view_component.h"
#include "window/controls/pictures/image_box_component.h"
#include "window/private_features.h"

std::shared_ptr<ConfigListCoordinator> ConfigListBuilder::createCoordinator(
    const ComponentNode& node, bool serialized) {
    const auto coordinator = retain(
        ConfigListCoordinator::create(node.name, node.application(), node.window(), node.settings(),
                                      node.storage(), node.parameters.getTextOr(u"list_file_uri"),
                                      serialized, getPrivateFeatures(*node.storage())));
    const std::u16string item = node.parameters.getTextOr(u"item");
    if (!item.empty())
        coordinator->addItem(item, {}, 0, serialized ? u"serialized" : u"nested", u"");
    return coordinator;
}

std::shared_ptr<BuiltObject> ConfigTreeBuilder::buildComponent(const ComponentNode& node) {
    ComponentPlacement area = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, area);
    const auto coordinator = createCoordinator(node, false);
    area.style = TVS_HASLINES;
    const auto tree = createControl<TreeViewComponent>(node, area, coordinator,
                                                       node.context->isRightToLeft(), nullptr);
    container->addChild(tree);
    coordinator->setOutput(std::make_shared<TreeViewValueAccessor>(tree));
    return container;
}

std::shared_ptr<BuiltObject> ConfigTextBuilder::buildComponent(const ComponentNode& node) {
    ComponentPlacement area = node.placement(node.height(0));
    const auto container = buildPlainContainer(node);
    const auto coordinator = createCoordinator(node, false);
    area.style = ES_AUTOVSCROLL | ES_AUTOHSCROLL;
    const auto text = retain(createScreenText<TextComponent>(node, area, true, nullptr));
    container->addChild(text);
    const bool indent = node.parameters.getTextOr(u"item").empty();
    coordinator->setOutput(std::make_shared<ConfigListTextOutput>(text, indent));
    return container;
}

std::shared_ptr<BuiltObject> ConfigListViewBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, area);
    const auto coordinator = createCoordinator(node, true);
    const LONG third = area.width / 3;
    const auto list = createControl<ListViewComponent>(
        node, area, coordinator, node.storage(), DWORD{reportView}, node.context->isRightToLeft(),
        std::vector<ListViewColumn>{{u"item", third, true, false},
                                    {u"value", area.width - third, false, false}});
    container->addChild(list);
    coordinator->setOutput(std::make_shared<ConfigListViewOutput>(list));
    return container;
}

// Unlike those of the lists, this one's result is the control itself.
std::shared_ptr<BuiltObject> ConfigIconBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    const auto layout = node.parameters.getHash(u"icon_layout");
    const auto count = [&](std::u16string_view key) {
        return static_cast<DWORD>(layout ? layout->getIntOr(key, 0) : 0);
    };
    const auto container = buildPlainContainer(node);
    const auto coordinator = retain(ConfigIconCoordinator::create(
        node.name, node.application(), node.window(), node.settings(), node.storage(),
        node.parameters.getTextOr(u"list_file_uri"), count(u"horizontal"), count(u"vertical")));
    const auto image =
        createControl<ImageBoxComponent>(node, area, coordinator, node.storage(), true, false);
    container->addChild(image);
    coordinator->setImageBox(image);
    return image;
}
