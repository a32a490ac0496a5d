#include "session/builders/command_builders.h"

#include "coordinator/commands/bidi_communicator.h"
#include "coordinator/commands/bidi_connection_checker.h"
#include "coordinator/commands/torvisk.h"
#include "coordinator/displays/display_switcher.h"
#include "script/di/bound_action.h"
#include "window/application.h"
#include "window/dialog_screen.h"
#include "window/messages.h"
#include "window/property_page.h"
#include "window/wordings.h"

std::shared_ptr<BuiltObject> ConnectionTestBuilder::buildComponent(const ComponentNode& node) {
    return retain(BidiConnectionChecker::create(node.name, node.application(), node.window(),
                                                node.settings()));
}

std::shared_ptr<BuiltObject> TorviskBuilder::buildComponent(const ComponentNode& node) {
    return retain(Torvisk::create(node.name, node.application()));
}

std::shared_ptr<BuiltObject> BidiCommunicationBuilder::buildComponent(const ComponentNode& node) {
    const auto screen = node.screen();
    if (!screen)
        return nullptr;
    const auto dialog =
        retain(std::make_shared<Screen::Dialog>(u"dialog_bidi", *node.context, node.window()));
    const auto communicator =
        retain(BidiCommunicator::create(node.name, node.application(), node.window(), dialog));
    // A model that was chosen on the sheet is the one that the answers are for.
    communicator->addHandler(BidiCommunicator::BeforeQuery,
                             makeBoundAction(node.application(), [](Application& application) {
                                 application.updateFromDevice(false);
                             }));
    communicator->addHandler(
        BidiCommunicator::NoAnswer,
        makeBoundAction(screen, [window = node.window(), settings = node.settings()](Screen&) {
            showWarning(window, settings, getWording(settings, u"snmpv3_connection_ng_message"));
        }));
    communicator->addHandler(BidiCommunicator::AfterQuery,
                             makeBoundAction(screen, &Screen::applyNow));
    if (const auto page = std::dynamic_pointer_cast<Screen::PropertyPage>(screen))
        communicator->setSettingsRepository(page->getUserSettingRepository());
    return communicator;
}

// Nothing refers to a switch, so it has no result.
std::shared_ptr<BuiltObject> DisplaySwitchBuilder::buildComponent(const ComponentNode& node) {
    const auto switcher =
        retain(createSwitcher(node, node.parameters.getTextOr(u"target", node.name)));
    const auto members = node.parameters.getHash(u"members");
    for (const std::u16string& value : members ? members->keys() : WideStrings()) {
        auto component = members->getPayload<GuiComponent>(value, u"Gui::.*");
        if (const auto member = members->getHash(value))
            component = member->getPayload<GuiComponent>(u"display", u"Gui::.*");
        if (component && component->findCoordinator(u"TableCoordinator", {}))
            switcher->setRefreshAfterSwitch();
        switcher->addTarget(value, component);
    }
    return nullptr;
}

std::shared_ptr<DisplaySwitcher> DisplaySwitchBuilder::createSwitcher(
    const ComponentNode& node, const std::u16string& target) {
    return DisplaySwitcher::create(target, node.application(), node.window());
}

std::shared_ptr<DisplaySwitcher> DisplaySwitchConditionBuilder::createSwitcher(
    const ComponentNode& node, const std::u16string& target) {
    return DisplaySwitcherWithCondition::create(target, node.application(), node.window(),
                                                node.parameters.getTextOr(u"hidden"));
}
