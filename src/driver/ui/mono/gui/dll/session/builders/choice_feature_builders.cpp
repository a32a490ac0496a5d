#include "session/builders/choice_feature_builders.h"

#include <map>

#include "coordinator/values/pick_one_coordinator.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/controls/buttons/radio_button_container.h"
#include "window/controls/items/wording_lookup.h"
#include "window/controls/pictures/balloon_icon_component.h"
#include "window/controls/values/list_value_accessors.h"
#include "window/dialog_base_units.h"

namespace {

using OptionPlacements = std::map<std::u16string, ComponentPlacement>;

// By the options' names, which are taken in alphabetical order: each starts where the one before
// it lies, and one that stays there has no button.
OptionPlacements placeOptions(const ComponentNode& node, const ComponentPlacement& group) {
    OptionPlacements placements;
    const auto members = node.parameters.getHash(u"members");
    if (!members)
        return placements;
    const WordingLookup wordings(node.settings());
    ComponentPlacement last = group;
    for (const std::u16string& option : members->keys()) {
        ComponentPlacement placement = last;
        if (const auto member = members->getHash(option)) {
            placement.x = member->getIntOr(u"x", last.x);
            placement.y = member->getIntOr(u"y", last.y);
            placement.width = member->getIntOr(u"width", last.width);
        }
        placement.height = textHeightForLines(wordings.elementWording(node.name, option));
        if (placement.x != last.x || placement.y != last.y)
            placements.emplace(option, placement);
        last = placement;
    }
    return placements;
}

}  // namespace

std::shared_ptr<BuiltObject> RadioButtonsFeatureBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement group = node.placement(node.height(0));
    const auto container = buildContainer(node, group, GuiContainer::Kind::GroupBox);
    const auto coordinator =
        retain(PickOneCoordinator::create(node.name, node.application(), node.window()));
    const auto buttons = createControl<RadioButtonContainer>(node, group, coordinator);
    const auto accessor = std::make_shared<RadioButtonValueAccessor>(buttons);
    bindControl(container, coordinator, buttons, accessor);

    const OptionPlacements placements = placeOptions(node, group);
    for (const std::u16string& option :
         getPickOneElementNames(node.application()->getItem(node.name), false)) {
        const auto placed = placements.find(option);
        if (placed == placements.end())
            continue;
        const ComponentPlacement& place = placed->second;
        buttons->addButton(option, place.x, place.y, place.width, place.height);
        addBalloon(node, *container, place, -2, BalloonSubject::AnyOption, option);
    }
    addIcon(node, *container, accessor);
    return container;
}

std::shared_ptr<BuiltObject> ListBoxFeatureBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement field = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, field);
    const auto coordinator =
        retain(PickOneCoordinator::create(node.name, node.application(), node.window()));
    const auto list = createControl<ListBoxComponent>(node, field, coordinator);
    const auto accessor = std::make_shared<ListBoxValueAccessor>(list);
    bindControl(container, coordinator, list, accessor);
    addBalloon(node, *container, field, 2, BalloonSubject::AnyOption);
    addIcon(node, *container, accessor);
    return container;
}

template <class Component>
std::shared_ptr<BuiltObject> ComboBoxFeatureBuilder<Component>::buildComponent(
    const ComponentNode& node) {
    const ComponentPlacement field = node.placement(22);
    const auto container = buildLabelledContainer(node, field);
    const auto coordinator =
        retain(PickOneCoordinator::create(node.name, node.application(), node.window()));
    // The icon beside the list takes the place of those within it.
    const auto images = node.parameters.getHash(u"icon") ? nullptr : node.storage();
    const auto list =
        createControl<Component>(node, field, coordinator, images, node.context->isRightToLeft());
    const auto accessor = std::make_shared<ComboBoxValueAccessor>(list);
    bindControl(container, coordinator, list, accessor);
    const auto balloon = addBalloon(node, *container, field, 2, BalloonSubject::AnyOption);
    if (balloon && !node.parameters.getHash(u"balloon"))
        balloon->attachTo(list);
    addIcon(node, *container, accessor);
    return container;
}

template class ComboBoxFeatureBuilder<ComboBoxComponent>;
template class ComboBoxFeatureBuilder<ComboBoxOverlayComponent>;

std::shared_ptr<BuiltObject> CheckBoxFeatureBuilder::buildComponent(const ComponentNode& node) {
    const std::u16string text = WordingLookup(node.settings()).wording(node.name);
    const ComponentPlacement field = node.placement(textHeightForLines(text));
    const auto container = buildPlainContainer(node);
    const auto coordinator =
        retain(PickOneCoordinator::create(node.name, node.application(), node.window()));
    const auto button = createControl<TwoStateButtonComponent>(node, field, coordinator);
    const auto accessor = std::make_shared<TwoStateButtonValueAccessor>(
        button, node.parameters.getTextOr(u"pickone_name_off"),
        node.parameters.getTextOr(u"pickone_name_on"));
    bindControl(container, coordinator, button, accessor);
    addBalloon(node, *container, field, -2, BalloonSubject::AnyOption);
    addIcon(node, *container, accessor);
    return container;
}
