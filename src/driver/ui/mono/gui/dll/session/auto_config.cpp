#include "session/auto_config.h"

#include "coordinator/commands/bidi_communicator.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/lang_db_if.h"
#include "foundation/printer/driver_info.h"
#include "foundation/system/scope_guard.h"
#include "script/di/bound_action.h"
#include "session/gui_session.h"
#include "window/application.h"
#include "window/dialog_screen.h"

namespace {

// Those who may change the printer get the dialog unless it was switched off; the others only where
// an item offers it to them.
bool isDialogWanted(MetaDataIF* settings, DriverInfo& driverInfo) {
    CapsDBIF* const capabilities = settings ? settings->getCapsDB() : nullptr;
    const auto getValue = [&](const WCHAR* item, const WCHAR* fallback) {
        return (capabilities ? findItemCurrentValue(capabilities, item) : std::nullopt)
            .value_or(fallback);
    };
    if (!driverInfo.isRegistryWritable())
        return getValue(u"updatewithbidi_enableuser", u"off") == u"on";
    DWORD disabled = 0;
    return !(driverInfo.getPrinterDataDword(u"Disable_Auto_Config", disabled, u"ui_scope") &&
             disabled) &&
           getValue(u"updatewithbidi_devprop", u"on") != u"off";
}

// Where the foreground window is, so that the dialog comes up over it; without one, in the middle
// of the screen.
HWND createOwnerWindow() {
    RECT area{};
    const HWND foreground = GetForegroundWindow();
    GetWindowRect(foreground ? foreground : GetDesktopWindow(), &area);
    return CreateWindowExW(0, u"Static", u"", 0, area.left, area.top, area.right - area.left,
                           area.bottom - area.top, nullptr, nullptr, nullptr, nullptr);
}

}  // namespace

void runAutoConfig(MetaDataIF* settings, const GuiObjects_S& session,
                   const std::function<void()>& applied) {
    if (!isDialogWanted(settings, *session.driverInfo()))
        return;
    const HWND owner = createOwnerWindow();
    const ScopeGuard ownerGuard([&] { DestroyWindow(owner); });
    const GuiEnvironment environment = session.getEnvironment();
    const auto dialog = std::make_shared<Screen::Dialog>(
        u"dialog_bidi",
        GuiEnvironment(nullptr, settings, environment.getLock(), environment.getDriverInfo(),
                       environment.getDIContainer(), environment.getValueStore(),
                       environment.getListenerSet(), environment.getLocalStorage(),
                       environment.getShortcutModel(), false),
        owner);
    const auto application =
        Application::create(settings, environment.getDriverInfo(), environment.getValueStore(),
                            environment.getListenerSet());
    const auto communicator = BidiCommunicator::create(u"bidi", application, owner, dialog);
    communicator->addHandler(BidiCommunicator::AfterQuery,
                             std::make_shared<BoundAction>([&applied](const ActionArguments&) {
                                 applied();
                                 return true;
                             }));
    communicator->update();
    if (LangDBIF* const wordings = settings ? settings->getLangDB() : nullptr)
        wordings->refreshForModel();
}
