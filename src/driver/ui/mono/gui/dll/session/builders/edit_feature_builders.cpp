#include "session/builders/edit_feature_builders.h"

#include <stdexcept>

#include "coordinator/values/component_holder.h"
#include "coordinator/values/range_coordinator.h"
#include "coordinator/values/string_coordinator.h"
#include "foundation/text/strings.h"
#include "session/builders/text_controls.h"
#include "window/application.h"
#include "window/controls/text/confirmation_edit_box_component.h"
#include "window/controls/text/deviceaddress_edit_box_component.h"
#include "window/controls/text/email_edit_box_component.h"
#include "window/controls/text/range_edit_box_component.h"
#include "window/controls/text/static_component.h"
#include "window/controls/text/up_down_box_component.h"
#include "window/page_apply_checker.h"
#include "window/private_features.h"

namespace {

bool isMasked(const ComponentNode& node) {
    return node.parameters.getBoolOr(u"mask", false) ||
           isPrivateFeature(*node.storage(), node.name);
}

// The present number of the item that a parameter names.
LONG readBound(const ComponentNode& node, std::u16string_view parameter, LONG fallback) {
    const std::u16string name = node.parameters.getTextOr(parameter);
    const CDB_Item_S* item = name.empty() ? nullptr : node.application()->getItem(name);
    if (!item)
        return fallback;
    const auto bound = parseWholeNumber<LONG>(textOrEmpty(item->currentValue));
    if (!bound)
        throw std::invalid_argument("The item that bounds a range holds no number.");
    return *bound;
}

}  // namespace

std::shared_ptr<BuiltObject> EditBoxFeatureBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement field = placeEditBox(node);
    const auto container = buildLabelledContainer(node, field);
    const auto coordinator = retain(createCoordinator(node));
    const auto editBox = createEditBox(node, field, coordinator);
    bindControl(container, coordinator, editBox, std::make_shared<EditBoxHolder>(editBox));
    addBalloon(node, *container, field, 2, BalloonSubject::Item);
    addIcon(node, *container);
    node.context->getPageApplyChecker()->addComponent(editBox);
    return container;
}

std::shared_ptr<TextItemCoordinator> EditBoxFeatureBuilder::createCoordinator(
    const ComponentNode& node) {
    return StringCoordinator::create(node.name, node.application(), node.window(), false);
}

std::shared_ptr<EditBoxComponent> EditBoxFeatureBuilder::createEditBox(
    const ComponentNode& node, const ComponentPlacement& field,
    const std::shared_ptr<TextItemCoordinator>& coordinator) {
    const bool readOnly = node.parameters.getBoolOr(u"readonly", false);
    const bool framed = node.parameters.getBoolOr(u"readonly_withborder", false);
    const bool decides =
        node.parameters.getTyped(u"readonly_withborder", u"DI::Boolean") != nullptr;
    return createControl<EditBoxComponent>(node, field, coordinator, isMasked(node),
                                           decides ? framed : readOnly, framed);
}

std::shared_ptr<TextItemCoordinator> RangeEditBoxFeatureBuilder::createCoordinator(
    const ComponentNode& node) {
    return StringCoordinator::create(node.name, node.application(), node.window(), true);
}

std::shared_ptr<EditBoxComponent> RangeEditBoxFeatureBuilder::createEditBox(
    const ComponentNode& node, const ComponentPlacement& field,
    const std::shared_ptr<TextItemCoordinator>& coordinator) {
    const LONG minimum = readBound(node, u"min_item", 1);
    const LONG maximum = readBound(node, u"max_item", 999999999);
    return createControl<RangeEditBoxComponent>(node, field, coordinator, minimum, maximum);
}

std::shared_ptr<EditBoxComponent> EmailEditBoxFeatureBuilder::createEditBox(
    const ComponentNode& node, const ComponentPlacement& field,
    const std::shared_ptr<TextItemCoordinator>& coordinator) {
    return createControl<EmailEditBoxComponent>(node, field, coordinator, isMasked(node));
}

std::shared_ptr<EditBoxComponent> DeviceaddressEditBoxFeatureBuilder::createEditBox(
    const ComponentNode& node, const ComponentPlacement& field,
    const std::shared_ptr<TextItemCoordinator>& coordinator) {
    return createControl<DeviceaddressEditBoxComponent>(
        node, field, coordinator, node.parameters.getIntOr(u"min", 1),
        node.parameters.getIntOr(u"max", 999999999));
}

std::shared_ptr<TextItemCoordinator> FolderReferFeatureBuilder::createCoordinator(
    const ComponentNode& node) {
    return StringCoordinatorFolderRefer::create(node.name, node.application(), node.window(),
                                                node.settings(),
                                                node.parameters.getTextOr(u"title_text"));
}

std::shared_ptr<EditBoxComponent> FolderReferFeatureBuilder::createEditBox(
    const ComponentNode& node, const ComponentPlacement& field,
    const std::shared_ptr<TextItemCoordinator>& coordinator) {
    return createControl<EditBoxComponent>(node, field, coordinator, isMasked(node),
                                           node.parameters.getBoolOr(u"readonly", false), false);
}

std::shared_ptr<BuiltObject> ConfirmEditBoxFeatureBuilder::buildComponent(
    const ComponentNode& node) {
    const ComponentPlacement field = node.placement(22);
    ComponentPlacement second = field;
    second.y += 40;
    const auto confirm = node.parameters.getHash(u"confirm");
    if (confirm) {
        second.x = confirm->getIntOr(u"x", second.x);
        second.y = confirm->getIntOr(u"y", second.y);
        second.width = confirm->getIntOr(u"width", second.width);
    }
    const ComponentNode secondNode{node.name, confirm ? *confirm : node.parameters, node.context};

    const auto container = buildLabelledContainer(node, field);
    const auto coordinator =
        retain(StringCoordinator::create(node.name, node.application(), node.window(), false));
    const auto editBox = retain(ConfirmationEditBoxComponent::create(
        node.name, field, second, node.window(), coordinator, node.context->getControlIdPool(),
        node.settings(), node.parameters.getBoolOr(u"mask", false)));
    bindControl(container, coordinator, editBox, std::make_shared<EditBoxHolder>(editBox));
    const auto secondLabel =
        retain(StaticComponent::create(node.name + u"_confirmation", placeLabel(secondNode, second),
                                       node.window(), node.context->getControlIdPool(),
                                       node.settings(), StaticComponent::Kind::Label, u"", true));
    editBox->setConfirmationField(secondLabel);
    container->addChild(secondLabel);
    node.context->getPageApplyChecker()->addComponent(editBox);
    addBalloon(node, *container, field, 2, BalloonSubject::Item);
    addIcon(node, *container);
    return container;
}

std::shared_ptr<BuiltObject> SpinBoxFeatureBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement field = node.placement(22);
    const auto container = buildLabelledContainer(node, field);
    const auto coordinator =
        retain(RangeCoordinator::create(node.name, node.application(), node.window()));
    const auto spinBox = createControl<UpDownBoxComponent>(node, field, coordinator);
    bindControl(container, coordinator, spinBox, std::make_shared<UpDownBoxValueAccessor>(spinBox));
    addBalloon(node, *container, field, 2, BalloonSubject::Item);
    addIcon(node, *container);
    return container;
}
