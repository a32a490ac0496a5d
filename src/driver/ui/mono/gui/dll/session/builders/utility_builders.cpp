#include "session/builders/utility_builders.h"

#include "coordinator/values/component_holder.h"
#include "coordinator/values/pick_one_config_coordinator.h"
#include "coordinator/values/string_config_coordinator.h"
#include "foundation/storage/uri_store.h"
#include "session/builders/described_screens.h"
#include "session/builders/text_controls.h"
#include "window/controls/items/wording_lookup.h"
#include "window/controls/text/edit_box_component.h"
#include "window/controls/values/list_value_accessors.h"
#include "window/dialog_base_units.h"
#include "window/page_apply_checker.h"

namespace {

// The described items go before those that a URI names.
std::shared_ptr<PickOneConfigCoordinator> createChoice(const ComponentNode& node,
                                                       const std::u16string& storeUri) {
    const bool referWordings = node.parameters.getBoolOr(u"refer_wordings", true);
    const WideStrings items = node.texts(u"items");
    if (!items.empty())
        return PickOneConfigCoordinator::create(node.name, node.application(), node.window(),
                                                node.storage(), items, storeUri, referWordings);
    return PickOneConfigCoordinator::createWithItemsUri(
        node.name, node.application(), node.window(), node.storage(),
        node.parameters.getTextOr(u"items_uri"), storeUri, referWordings);
}

std::u16string readStoreUri(const ComponentNode& node) {
    return node.parameters.getTextOr(u"store_uri");
}

}  // namespace

std::shared_ptr<BuiltObject> TextUtilBuilder::buildComponent(const ComponentNode& node) {
    const LONG height = node.height(-1);
    ComponentPlacement field = node.placement(height == -1 ? 22 : height);
    field.style = ES_AUTOVSCROLL | ES_AUTOHSCROLL;
    if (node.parameters.getBoolOr(u"centering", false))
        field.style |= ES_CENTER;
    const auto container = buildPlainContainer(node);
    const auto coordinator = retain(StringConfigCoordinator::create(
        node.name, node.application(), node.window(), node.storage(),
        node.parameters.getTextOr(u"resource_uri"), u"nocheck", DWORD{0}, DWORD(-1), false, u""));
    const auto text = retain(createScreenText<TextComponent>(node, field, false, coordinator));
    bindControl(container, coordinator, text, std::make_shared<StaticTextHolder>(text));
    return container;
}

std::shared_ptr<BuiltObject> TextUtilEnumerateBuilder::buildComponent(const ComponentNode& node) {
    const LONG height = node.height(-1);
    ComponentPlacement field = node.placement(height == -1 ? 22 : height);
    field.style = WS_BORDER;
    if (node.parameters.getBoolOr(u"h_scroll", true))
        field.style |= WS_HSCROLL | ES_AUTOHSCROLL;
    if (node.parameters.getBoolOr(u"v_scroll", true))
        field.style |= WS_VSCROLL | ES_AUTOVSCROLL;
    const auto container = buildPlainContainer(node);
    const auto coordinator = retain(createChoice(node, u""));
    std::shared_ptr<TextComponent> text;
    if (node.parameters.getTextOr(u"control_style") == u"editbox")
        text = createScreenText<TextComponent>(node, field, false, nullptr);
    else
        text = createScreenText<RichTextComponent>(node, field, false, nullptr);
    bindControl(container, coordinator, retain(text),
                std::make_shared<EnumeratedTextAccessor>(text));
    return container;
}

std::shared_ptr<BuiltObject> EditBoxUtilBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement field = placeEditBox(node);
    const auto container = buildLabelledContainer(node, field);
    const auto coordinator = retain(StringConfigCoordinator::create(
        node.name, node.application(), node.window(), node.storage(),
        node.parameters.getTextOr(u"resource_uri"),
        node.parameters.getTextOr(u"char_type", u"nocheck"),
        static_cast<DWORD>(node.parameters.getIntOr(u"min", 0)),
        static_cast<DWORD>(node.parameters.getIntOr(u"max", 2048)),
        node.parameters.getBoolOr(u"required", false), node.parameters.getTextOr(u"ng_words_uri")));
    const auto editBox = createControl<EditBoxComponent>(
        node, field, coordinator, node.parameters.getBoolOr(u"mask", false), false, false);
    bindControl(container, coordinator, editBox, std::make_shared<EditBoxHolder>(editBox));
    node.context->getPageApplyChecker()->addComponent(editBox);
    addBalloon(node, *container, field, 2, BalloonSubject::Item);
    return container;
}

std::shared_ptr<BuiltObject> CheckBoxUtilBuilder::buildComponent(const ComponentNode& node) {
    const std::u16string text = WordingLookup(node.settings()).wording(node.name);
    const ComponentPlacement field = node.placement(textHeightForLines(text));
    const auto container = buildPlainContainer(node);
    const auto coordinator = retain(PickOneConfigCoordinator::create(
        node.name, node.application(), node.window(), node.storage(), WideStrings{u"off", u"on"},
        readStoreUri(node), true));
    const auto button = createControl<TwoStateButtonComponent>(node, field, coordinator);
    const auto accessor = std::make_shared<TwoStateButtonValueAccessor>(button, u"", u"");
    bindControl(container, coordinator, button, accessor);
    addBalloon(node, *container, field, -2, BalloonSubject::Item);
    addIcon(node, *container, accessor);
    return container;
}

std::shared_ptr<BuiltObject> ListBoxUtilBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement field = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, field);
    const auto coordinator = retain(createChoice(node, readStoreUri(node)));
    const auto list = createControl<ListBoxComponent>(node, field, coordinator);
    bindControl(container, coordinator, list, std::make_shared<ListBoxValueAccessor>(list));
    addBalloon(node, *container, field, 2, BalloonSubject::Item);
    return container;
}

std::shared_ptr<BuiltObject> ComboBoxUtilBuilder::buildComponent(const ComponentNode& node) {
    const auto coordinator = retain(createCoordinator(node));
    if (!coordinator)
        return nullptr;
    const ComponentPlacement field = node.placement(22);
    const auto container = buildLabelledContainer(node, field);
    const auto list = createControl<ComboBoxComponent>(node, field, coordinator, node.storage(),
                                                       node.context->isRightToLeft());
    bindControl(container, coordinator, list, std::make_shared<ComboBoxValueAccessor>(list));
    addBalloon(node, *container, field, 2, BalloonSubject::Item);
    return container;
}

std::shared_ptr<PickOneConfigCoordinator> ComboBoxUtilBuilder::createCoordinator(
    const ComponentNode& node) {
    return createChoice(node, readStoreUri(node));
}

std::shared_ptr<PickOneConfigCoordinator> ComboBoxUtilSubScreenBuilder::createCoordinator(
    const ComponentNode& node) {
    WideStrings names = node.texts(u"subscreen_names");
    if (names.empty())
        names = resolveItemsUri(*node.storage(), node.parameters.getTextOr(u"subscreen_names_uri"));
    if (node.parameters.getBoolOr(u"hide_empty_subscreen", false))
        names = removeEmptyScreens(*node.context->getDIContainer(), std::move(names));
    if (names.empty())
        return nullptr;
    return PickOneConfigCoordinator::create(node.name, node.application(), node.window(),
                                            node.storage(), names, readStoreUri(node), true);
}
