#include "session/builders/push_button_builders.h"

#include "coordinator/commands/application_launcher.h"
#include "coordinator/commands/command_switcher.h"
#include "coordinator/commands/printer_diagnostic_correction.h"
#include "coordinator/displays/list_view_expander.h"
#include "coordinator/values/value_coordinator.h"
#include "script/di/action_list.h"
#include "script/di/bound_action.h"
#include "script/di/di_container.h"
#include "window/application.h"
#include "window/controls/buttons/image_push_button_component.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/pictures/balloon_icon_component.h"
#include "window/dialog_screen.h"
#include "window/page_apply_checker.h"
#include "window/sub_screens/sub_screen_msg_interceptor.h"

namespace {

// The page's check asks for the dialog's entries, too, when the description wants it.
void checkDialogItems(const ComponentNode& node, const std::u16string& dialogName) {
    if (!node.parameters.getBoolOr(u"check_dialog_items", false))
        return;
    const auto dialog = node.context->getDIContainer()->get(dialogName);
    if (!dialog)
        return;
    for (const DIChild& editBox : dialog->children(u"Gui::EditBox::.*Feature"))
        node.context->getPageApplyChecker()->addItemName(editBox.name);
}

template <class Part>
std::shared_ptr<Part> findPart(GuiComponent& whole, const std::u16string& className) {
    return std::dynamic_pointer_cast<Part>(whole.findComponent(className, {}));
}

}  // namespace

std::shared_ptr<BuiltObject> PushButtonBuilder::buildComponent(const ComponentNode& node) {
    const Look look = getLook(node);
    ComponentPlacement placement = node.placement(node.height(22));
    placement.style = look.style;
    const auto command = retain(createCommand(node));
    if (!command)
        return nullptr;
    const auto container = buildPlainContainer(node);

    const std::u16string image = node.parameters.getTextOr(u"image_name");
    std::shared_ptr<PushButtonComponent> button;
    if (image.empty())
        button = createControl<PushButtonComponent>(node, placement, command, look.controlId);
    else
        button = createControl<ImagePushButtonComponent>(node, placement, command, node.storage(),
                                                         image, look.controlId);
    container->addChild(button);

    if (look.balloon == Balloon::ForItem && node.application()->getItem(node.name)) {
        const auto follower =
            retain(NoValueItemCoordinator::create(node.name, node.application(), node.window()));
        addBalloon(node, *container, placement, 2, BalloonSubject::Item);
        follower->attachWholeGui(container);
    } else if (look.balloon == Balloon::Always) {
        addBalloon(node, *container, placement, (placement.height - 17) / 2, BalloonSubject::Item);
    }

    if (const auto actions = node.parameters.getArray(u"actions")) {
        const auto chain = retain(buildActionList(*actions));
        const auto invoker = std::dynamic_pointer_cast<CommandInvoker>(command);
        if (chain && invoker)
            invoker->setCommand(chain);
    }
    addIcon(node, *container);
    finish(node, container);
    return container;
}

PushButtonBuilder::Look PureButtonBuilder::getLook(const ComponentNode& node) const {
    const std::u16string mode = node.parameters.getTextOr(u"balloon_mode", u"auto");
    return {.balloon = mode == u"manual" ? Balloon::Always
                       : mode == u"none" ? Balloon::Never
                                         : Balloon::ForItem};
}

std::shared_ptr<Coordinator> PureButtonBuilder::createCommand(const ComponentNode& node) {
    return createInvoker(node, nullptr);
}

template <class Target, auto operation, WORD controlId>
std::shared_ptr<Coordinator> ScreenButtonBuilder<Target, operation, controlId>::createCommand(
    const ComponentNode& node) {
    const auto screen = node.parameters.getPayload<Target>(u"screen", u"Screen::.*");
    if (!screen)
        return nullptr;
    std::shared_ptr<Action> action;
    if constexpr (std::is_same_v<std::invoke_result_t<decltype(operation), Target&>, bool>)
        action = makeBoundActionBool(screen, operation);
    else
        action = makeBoundAction(screen, operation);
    // However the dialog is closed, it does what this button does.
    if constexpr (controlId == IDCANCEL)
        screen->setCloseAction(retain(action));
    return createInvoker(node, action);
}

template class ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::ok, IDOK>;
template class ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::onCloseAction, IDCANCEL>;
template class ScreenButtonBuilder<Screen::Dialog, &Screen::help, IDHELP>;
template class ScreenButtonBuilder<Screen, &Screen::restoreDefaults>;
template class ScreenButtonBuilder<Screen, &Screen::restoreAllDefaults>;
template class ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::saveDriverInfo>;
template class ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::chooseOverlayDataPath>;

std::shared_ptr<Action> OpenDialogBuilder::makeOpenAction(const std::shared_ptr<Screen>& screen,
                                                          const std::u16string& dialogName) const {
    return makeBoundActionWithArgument(screen, &Screen::openDialog, dialogName);
}

std::shared_ptr<Coordinator> OpenDialogBuilder::createCommand(const ComponentNode& node) {
    const auto screen = node.screen();
    if (!screen)
        return nullptr;
    const auto names = node.parameters.getHash(u"dialog_names");
    if (!names) {
        const std::u16string name = node.parameters.getTextOr(u"dialog_name");
        checkDialogItems(node, name);
        return createInvoker(node, makeOpenAction(screen, name));
    }
    const auto switcher =
        CommandSwitcher::create(node.parameters.getTextOr(u"target"), node.application());
    for (const std::u16string& value : names->keys()) {
        const std::u16string name = names->getTextOr(value);
        switcher->addCase(value, retain(makeOpenAction(screen, name)));
        checkDialogItems(node, name);
    }
    return switcher;
}

std::shared_ptr<Coordinator> LaunchApplicationBuilder::createCommand(const ComponentNode& node) {
    const auto launcher = retain(ApplicationLauncher::create(
        node.name, node.application(), node.window(), node.settings(), node.context->getPrinter(),
        node.parameters.getBoolOr(u"process_monitoring", false)));
    return createInvoker(node, makeBoundAction(launcher, &ApplicationLauncher::update));
}

std::shared_ptr<Coordinator> PrinterDiagnosticCorrectionBuilder::createCommand(
    const ComponentNode& node) {
    tool_ = retain(PrinterDiagnosticCorrection::create(
        node.name, node.application(), node.window(), node.settings(), node.context->getPrinter()));
    return createInvoker(node, makeBoundAction(tool_, &PrinterDiagnosticCorrection::update));
}

void PrinterDiagnosticCorrectionBuilder::finish(const ComponentNode&,
                                                const std::shared_ptr<GuiContainer>& container) {
    tool_->setButton(container);
}

std::shared_ptr<Coordinator> ListViewExpanderBuilder::createCommand(const ComponentNode& node) {
    expander_ =
        ListViewExpander::create(node.name, node.application(), node.window(), node.settings(),
                                 node.storage(), node.parameters.getTextOr(u"store_uri"));
    return expander_;
}

void ListViewExpanderBuilder::finish(const ComponentNode& node,
                                     const std::shared_ptr<GuiContainer>& container) {
    expander_->setStateTarget(container->findComponent(u"PushButtonComponent", {}));
    if (const auto target = node.parameters.getPayload<GuiComponent>(u"target", u"Gui::.*"))
        expander_->setListView(findPart<ListViewComponent>(*target, u"ListViewComponent"));
    if (const auto frame = node.parameters.getPayload<GuiComponent>(u"subscreen", u"Gui::Frame")) {
        const auto interceptor =
            findPart<SubScreenMsgInterceptor>(*frame, u"SubScreenMsgInterceptor");
        if (interceptor)
            expander_->setToggleComponent(interceptor->getSubScreen());
    }
    const auto readLook = [&](std::u16string_view key, auto setGeometry) {
        if (const auto look = node.parameters.getHash(key))
            (*expander_.*setGeometry)(look->getIntOr(u"width", 0), look->getIntOr(u"height", 0),
                                      look->getIntOr(u"icon_horizontal", 0),
                                      look->getIntOr(u"icon_vertical", 0));
    };
    readLook(u"expanded", &ListViewExpander::setExpandedGeometry);
    readLook(u"collapsed", &ListViewExpander::setCollapsedGeometry);
}
