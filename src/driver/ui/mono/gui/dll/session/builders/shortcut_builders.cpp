#include "session/builders/shortcut_builders.h"

#include "coordinator/values/string_config_coordinator.h"
#include "script/di/bound_action.h"
#include "shortcut/pictures/config_image_coordinator.h"
#include "shortcut/shortcut_coordinator.h"
#include "shortcut/shortcut_icon_image.h"
#include "shortcut/shortcut_manager.h"
#include "shortcut/shortcut_register.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/text/static_component.h"
#include "window/page_apply_checker.h"
#include "window/screen.h"

namespace {

std::vector<ListViewColumn> makeColumns(LONG width) {
    return {{u"name", width / 3, true, true},
            {u"comment", width / 2, false, false},
            {u"type", width - width / 2 - width / 3, true, false}};
}

// The coordinator behind another component of the screen, which a parameter names.
template <class Class>
std::shared_ptr<Class> findCoordinator(const DI::Set::Hash& parameters, std::u16string_view key,
                                       std::u16string_view componentType,
                                       const std::u16string& className) {
    const auto component = parameters.getPayload<GuiComponent>(key, componentType);
    return component ? std::dynamic_pointer_cast<Class>(component->findCoordinator(className, {}))
                     : nullptr;
}

}  // namespace

std::shared_ptr<BuiltObject> ShortcutListBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    const auto layout = node.parameters.getHash(u"icon_layout");
    const auto layoutValue = [&](std::u16string_view key) {
        return layout ? layout->getIntOr(key, 0) : 0;
    };
    const int iconSize = layoutValue(u"size");
    const auto container = buildPlainContainer(node);
    // The icons show what the screen's preview shows.
    const auto preview = findCoordinator<ConfigImageCoordinator>(
        node.parameters, u"outputimage", u"Gui::ConfigImage", u"ConfigImageCoordinator");
    const auto iconImage = ShortcutIconImage::create(
        node.name, node.context->getLock(), node.context->getPrinter(), node.application(),
        node.window(), node.context->getShortcutModel(), node.storage(),
        preview ? preview->getConfigFileUri() : u"", preview ? preview->getDllName() : u"",
        iconSize);
    const auto coordinator = retain(
        ShortcutCoordinator::create(node.name, node.application(), node.window(), node.settings(),
                                    node.context->getShortcutModel(), iconImage));

    for (const std::u16string& suffix : {std::u16string(u"_list"), std::u16string(u"_icon")}) {
        const std::u16string labelName = node.name + suffix;
        const auto label = retain(StaticComponent::create(
            labelName, placeLabel({labelName, node.parameters, node.context}, area), node.window(),
            node.context->getControlIdPool(), node.settings(), StaticComponent::Kind::Label, u"",
            true));
        container->addChild(label);
        coordinator->addMember(u"label" + suffix, label);
    }

    const bool isReport = node.parameters.getTextOr(u"view_type") == u"list";
    const auto list = createControl<ListViewComponent>(
        node, area, coordinator, node.storage(), columnTips | (isReport ? reportView : iconView),
        node.context->isRightToLeft(), makeColumns(area.width));
    const int columns = layoutValue(u"horizontal");
    const int rows = layoutValue(u"vertical");
    if (columns != 0 && rows != 0)
        list->setIconLayout(iconSize, iconSize, columns, rows);
    container->addChild(list);
    coordinator->setList(list);
    node.context->getPageApplyChecker()->addTable(list);

    coordinator->setRegisterInvoker(
        findCoordinator<CommandInvoker>(node.parameters, u"register_button",
                                        u"Gui::PushButton::RegisterShortcut", u"CommandInvoker"));
    coordinator->setCurrentTitle(findCoordinator<StringConfigCoordinator>(
        node.parameters, u"currentshortcut_title", u"Gui::Text::Util", u"StringConfigCoordinator"));
    return container;
}

std::shared_ptr<BuiltObject> ShortcutManagementBuilder::buildComponent(const ComponentNode& node) {
    const ComponentPlacement area = node.placement(node.height(0));
    const auto container = buildLabelledContainer(node, area);
    manager_ = ShortcutManager::create(node.name, node.application(), node.window(),
                                       node.settings(), node.context->getShortcutModel(),
                                       node.parameters.getTextOr(u"mode") == u"shared");
    const auto list =
        createControl<ListViewComponent>(node, area, manager_, node.storage(), DWORD{reportView},
                                         node.context->isRightToLeft(), makeColumns(area.width));
    container->addChild(list);
    manager_->attachList(list);
    node.context->getPageApplyChecker()->addTable(list);
    return container;
}

void ShortcutManagementBuilder::link(const DI::Set::Hash& parameters) {
    if (!manager_)
        return;
    const auto addMember = [&](const WCHAR* role, const WCHAR* kind, std::u16string_view type) {
        const auto component =
            parameters.getPayload<GuiComponent>(std::u16string(role) + u"_" + kind, type);
        if (component)
            manager_->addMember(role, component);
    };
    for (const WCHAR* role : {u"up", u"down", u"delete", u"import", u"export"})
        addMember(role, u"button", u"Gui::PushButton::.*");
    addMember(u"name", u"edit", u"Gui::.*");
    addMember(u"comment", u"edit", u"Gui::.*");
    addMember(u"share", u"checkbox", u"Gui::.*");
}

std::shared_ptr<Action> RegisterShortcutBuilder::makeOpenAction(
    const std::shared_ptr<Screen>& screen, const std::u16string& dialogName) const {
    return makeBoundActionBool(
        screen, [dialogName](Screen& opener) { return opener.openDialog(dialogName); });
}

std::shared_ptr<Coordinator> RegisterShortcutBuilder::createCommand(const ComponentNode& node) {
    const auto command = OpenDialogBuilder::createCommand(node);
    if (const auto invoker = std::dynamic_pointer_cast<CommandInvoker>(command)) {
        register_ = retain(ShortcutRegister::create(
            node.name, node.application(), node.context->getShortcutModel(), node.window()));
        invoker->setCommand(retain(makeBoundAction(register_, &ShortcutRegister::update)));
    }
    return command;
}

void RegisterShortcutBuilder::finish(const ComponentNode&,
                                     const std::shared_ptr<GuiContainer>& container) {
    if (register_)
        register_->addComponent(u"register", container);
}
