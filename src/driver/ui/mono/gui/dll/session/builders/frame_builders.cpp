#include "session/builders/frame_builders.h"

#include "foundation/storage/uri_store.h"
#include "session/builders/described_screens.h"
#include "window/controls/values/menu_value_accessors.h"
#include "window/sub_screens/sub_screen.h"
#include "window/sub_screens/sub_screen_coordinator.h"
#include "window/sub_screens/sub_screen_msg_interceptor.h"

namespace {

// Described for the frame alone; else the menu's own place.
ComponentPlacement getFrameArea(const ComponentNode& node, const ComponentPlacement& menu,
                                const ComponentPlacement& fallback) {
    const auto area = node.parameters.getHash(u"subscreen_area");
    if (!area)
        return menu;
    return {area->getIntOr(u"x", fallback.x), area->getIntOr(u"y", fallback.y),
            area->getIntOr(u"width", fallback.width), area->getIntOr(u"height", fallback.height)};
}

DWORD getTitledFlags(const ComponentNode& node) {
    const bool restores = node.parameters.getBoolOr(u"restoredefaults", true);
    return subScreenFrameEdge | subScreenTitleBar |
           (restores ? DWORD{subScreenRestoreDefaults} : 0);
}

ComponentPlacement withStyle(ComponentPlacement placement, DWORD style) {
    placement.style |= style;
    return placement;
}

}  // namespace

std::shared_ptr<BuiltObject> GroupBoxBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    return area.width > 0 && area.height > 0
               ? buildContainer(node, area, GuiContainer::Kind::GroupBox)
               : buildPlainContainer(node);
}

void FrameBuilder::attachFrame(const std::shared_ptr<Screen>& screen,
                               const std::shared_ptr<SubScreenBase>& frame) {
    retain(frame);
    screen->setChildScreen(frame);
}

void FrameBuilder::addInterceptor(const ComponentNode& node, GuiContainer& container,
                                  const std::shared_ptr<SubScreenBase>& frame) {
    container.addChild(retain(SubScreenMsgInterceptor::create(node.name, node.window(), frame)));
}

std::shared_ptr<BuiltObject> FrameBuilder::buildSingleFrame(
    const ComponentNode& node, const std::shared_ptr<Screen>& screen,
    const std::shared_ptr<SubScreenBase>& frame, const std::u16string& screenName) {
    attachFrame(screen, frame);
    if (screen->hasThemedBackground())
        frame->setThemedBackground();
    const auto container = buildLabelledContainer(node, node.placement(node.height(0)));
    retain(SubScreenCoordinator::create(node.name, node.application(), node.window(), frame,
                                        {screenName}, screenName));
    addInterceptor(node, *container, frame);
    return container;
}

std::shared_ptr<BuiltObject> FrameBuilder::buildComponent(const ComponentNode& node) {
    const auto screen = node.screen();
    if (!screen)
        return nullptr;
    const std::u16string described = node.parameters.getTextOr(u"subscreen_name");
    const bool hasEdge = node.parameters.getBoolOr(u"frame_edge", true);
    return buildSingleFrame(
        node, screen,
        std::make_shared<SubScreenBase>(*node.context, node.placement(node.height(0)), screen,
                                        node.context->getControlIdPool(),
                                        hasEdge ? DWORD{subScreenFrameEdge} : 0),
        described.empty() ? node.name : described);
}

std::shared_ptr<BuiltObject> DeviceSettingsFrameBuilder::buildComponent(const ComponentNode& node) {
    const auto screen = node.screen();
    if (!screen)
        return nullptr;
    return buildSingleFrame(
        node, screen,
        std::make_shared<SubScreen>(*node.context, node.placement(node.height(0)), screen,
                                    node.context->getControlIdPool(),
                                    node.parameters.getTextOr(u"extended_subscreen")),
        node.name);
}

std::shared_ptr<BuiltObject> MenuListBuilder::buildComponent(const ComponentNode& node) {
    const auto screen = node.screen();
    if (!screen)
        return nullptr;
    const std::u16string initial =
        UriStore(node.storage()).getString(node.parameters.getTextOr(u"initial_menu_uri"));
    WideStrings names = node.texts(u"subscreen_names");
    if (node.parameters.getBoolOr(u"hide_empty_subscreen", false))
        names = removeEmptyScreens(*node.context->getDIContainer(), std::move(names));

    const ComponentPlacement placement = node.placement(node.height(0));
    const FrameLook look = getFrameLook(node, placement);
    const auto frame = std::make_shared<SubScreenBase>(
        *node.context, look.area, screen, node.context->getControlIdPool(), look.flags);
    attachFrame(screen, frame);
    const auto container = buildLabelledContainer(node, placement);
    const auto coordinator = retain(SubScreenCoordinator::create(
        node.name, node.application(), node.window(), frame, names, initial));

    const Menu menu = createMenu(node, placement, coordinator);
    container->addChild(menu.component);
    coordinator->attachAccessor(retain(menu.accessor));
    if (hasTabs())
        screen->setThemedBackground();
    frame->setMenuComponent(menu.component);
    if (screen->hasThemedBackground())
        frame->setThemedBackground();
    addInterceptor(node, *container, frame);
    return container;
}

MenuListBuilder::FrameLook IconMenuBuilder::getFrameLook(const ComponentNode& node,
                                                         const ComponentPlacement& menu) {
    const ComponentPlacement below{menu.x, menu.y + menu.height, menu.width, 0};
    return {getFrameArea(node, menu, below), getTitledFlags(node)};
}

MenuListBuilder::Menu IconMenuBuilder::createMenu(
    const ComponentNode& node, const ComponentPlacement& placement,
    const std::shared_ptr<SubScreenCoordinator>& coordinator) {
    const auto list = createControl<ListViewComponent>(
        node, withStyle(placement, LVS_ALIGNLEFT), coordinator, node.storage(), DWORD{iconView},
        node.context->isRightToLeft(), std::vector<ListViewColumn>());
    list->setIconLayout(0, 0, static_cast<DWORD>(node.parameters.getIntOr(u"icon_number", 5)), 1);
    return {list, std::make_shared<MenuListValueAccessor>(list)};
}

MenuListBuilder::FrameLook TabMenuBuilder::getFrameLook(const ComponentNode&,
                                                        const ComponentPlacement& menu) {
    return {{menu.x, menu.y + 22, menu.width - 4, menu.height - 26}, 0};
}

MenuListBuilder::Menu TabMenuBuilder::createMenu(
    const ComponentNode& node, const ComponentPlacement& placement,
    const std::shared_ptr<SubScreenCoordinator>& coordinator) {
    const auto tabs = createControl<TabComponent>(node, placement, coordinator);
    return {tabs, std::make_shared<TabValueAccessor>(tabs)};
}

MenuListBuilder::FrameLook TreeMenuBuilder::getFrameLook(const ComponentNode& node,
                                                         const ComponentPlacement& menu) {
    const ComponentPlacement beside{menu.x + menu.width, menu.y, 0, menu.height - 1};
    const bool hasTitle = !node.parameters.getBoolOr(u"notitle", false);
    return {getFrameArea(node, menu, beside),
            hasTitle ? getTitledFlags(node) : DWORD{subScreenFrameEdge}};
}

MenuListBuilder::Menu TreeMenuBuilder::createMenu(
    const ComponentNode& node, const ComponentPlacement& placement,
    const std::shared_ptr<SubScreenCoordinator>& coordinator) {
    const auto tree = createControl<TreeViewComponent>(
        node, withStyle(placement, TVS_FULLROWSELECT | TVS_SHOWSELALWAYS), coordinator,
        node.context->isRightToLeft(), node.storage());
    return {tree, std::make_shared<MenuTreeValueAccessor>(tree)};
}

MenuListBuilder::Menu ReportMenuBuilder::createMenu(
    const ComponentNode& node, const ComponentPlacement& placement,
    const std::shared_ptr<SubScreenCoordinator>& coordinator) {
    const auto list = createControl<ListViewComponent>(
        node, withStyle(placement, LVS_ALIGNLEFT | LVS_NOCOLUMNHEADER), coordinator, node.storage(),
        DWORD{reportView}, node.context->isRightToLeft(), std::vector<ListViewColumn>());
    return {list, std::make_shared<MenuListValueAccessor>(list)};
}
