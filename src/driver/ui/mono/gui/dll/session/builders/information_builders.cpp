#include "session/builders/information_builders.h"

#include "coordinator/displays/extension_list_coordinator.h"
#include "coordinator/displays/license_coordinator.h"
#include "coordinator/displays/range_meter.h"
#include "window/controls/lists/list_box_component.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/pictures/animation_component.h"
#include "window/controls/pictures/image_box_component.h"

std::shared_ptr<BuiltObject> ExtensionListBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, area);
    const WideStrings keys = node.texts(u"infolist");
    const auto coordinator =
        retain(ExtensionListCoordinator::create(node.name, node.application(), node.window(),
                                                node.settings(), node.context->getPrinter(), keys));
    const LONG width = area.width / static_cast<LONG>(keys.size() + 1);
    std::vector<ListViewColumn> columns{{u"name", width, true, false}};
    for (const std::u16string& key : keys)
        columns.push_back({key, width, false, false});
    const auto list =
        createControl<ListViewComponent>(node, area, coordinator, node.storage(), DWORD{reportView},
                                         node.context->isRightToLeft(), std::move(columns));
    container->addChild(list);
    coordinator->setListView(list);
    return container;
}

std::shared_ptr<BuiltObject> MeterBuilder::buildComponent(const ComponentNode& node) {
    const auto meter = retain(RangeMeter::create(
        node.parameters.getTextOr(u"item_name"), node.application(), node.window(), node.storage(),
        node.parameters.getTextOr(u"image_name", node.name)));
    const auto container = buildPlainContainer(node);
    const auto image = createControl<ImageBoxComponent>(node, node.placement(node.height(0)), meter,
                                                        node.storage(), false, false);
    meter->attachImageBox(image);
    container->addChild(image);
    return container;
}

std::shared_ptr<BuiltObject> AnimationBuilder::buildComponent(const ComponentNode& node) {
    const std::u16string mode = node.parameters.getTextOr(u"mode");
    const LONG playMode = mode == u"repert" ? 1 : mode == u"playbar" ? 2 : 0;
    return AnimationComponent::create(
        node.name, node.placement(node.height(0)), node.window(), node.context->getControlIdPool(),
        node.settings(), node.storage(), node.parameters.getTextOr(u"movie_name", node.name),
        playMode);
}

std::shared_ptr<BuiltObject> AboutBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, area);
    const auto coordinator = retain(LicenseCoordinator::create(
        node.name, node.application(), node.window(), node.storage()->getReadOnly(),
        node.settings(), node.context->getDriverInfo(),
        node.parameters.getTextOr(u"license_txt_uri"),
        node.parameters.getTextOr(u"license_jobstatusmonitor_txt_uri")));
    const auto list = createControl<ListBoxComponent>(node, area, coordinator);
    coordinator->setList(list);
    container->addChild(list);
    return container;
}
