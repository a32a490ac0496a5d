#include "coordinator/commands/bidi_communicator.h"

#include "coordinator/commands/snmp_credentials.h"
#include "foundation/capabilities/caps_db_if.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/strings.h"
#include "script/di/bound_action.h"
#include "window/application.h"
#include "window/command_invoker.h"
#include "window/user_setting_repository.h"

void BidiCommunicator::addHandler(int event, const std::shared_ptr<Action>& action) {
    if (action)
        appendCommand(handlers_[event], action);
}

void BidiCommunicator::invoke(int event) {
    if (const auto handler = handlers_.find(event); handler != handlers_.end())
        handler->second->execute();
}

void BidiCommunicator::onUpdate() {
    if (application() && !queryDevice())
        invoke(NoAnswer);
}

bool BidiCommunicator::queryDevice() {
    std::shared_ptr<UserSettingRepository> awaitedApply;
    const ScopeGuard closeDialog([&] {
        if (!dialog_)
            return;
        if (awaitedApply)
            awaitedApply->setPendingAction(
                makeBoundAction(dialog_, &Screen::Dialog::destroyWindow));
        else
            dialog_->destroyWindow();
    });
    if (dialog_)
        dialog_->createModeless();
    invoke(BeforeQuery);
    const SnmpCredentials typed = SnmpCredentials::fromScreen(*application());
    typed.store(*application());
    const int answer = application()->updateFromDevice(true);
    // Applied all the same, the settings would take the place of what others stored meanwhile.
    if (answer == deviceDidNotAnswer || answer == notUpdated)
        return false;
    invoke(AfterQuery);
    awaitedApply = settingsRepository_.lock();
    return true;
}
