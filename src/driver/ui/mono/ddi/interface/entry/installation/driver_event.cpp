#include "entry/installation/driver_event.h"

#include <winddiui.h>
#include <winspool.h>

#include "entry/component_factory.h"
#include "entry/module_state.h"
#include "services/install/driver_files.h"
#include "services/install/module_package.h"
#include "services/plugins/hook_settings.h"
#include "services/printer_storage.h"

namespace {

std::u16string getDriverNameOf(DWORD level, const BYTE* info) {
    const WCHAR* name = nullptr;
    if (info && level == 1)
        name = reinterpret_cast<const DRIVER_INFO_1W*>(info)->pName;
    else if (info && (level == 2 || level == 3))  // both begin alike
        name = reinterpret_cast<const DRIVER_INFO_2W*>(info)->pName;
    return name ? name : u"";
}

// Stands for a driver without a printer.
class DriverOnlyPrinterHandle : public PrinterHandle {
public:
    explicit DriverOnlyPrinterHandle(std::u16string driverName)
        : PrinterHandle(nullptr, 0, 0), driverName_(std::move(driverName)) {}

    HANDLE getHandle() override { return nullptr; }
    const WCHAR* getPrinterName() override { return u""; }
    const WCHAR* getGivenName() const override { return u""; }
    const WCHAR* getDriverName() override { return driverName_.c_str(); }
    const WCHAR* getDsPrinterName() override { return u""; }
    const WCHAR* getDsPrinterNameOfShare() override { return u""; }

private:
    std::u16string driverName_;
};

// The driver comes and goes whatever its plug-ins do.
void callHooks(const std::u16string& driverName, const WCHAR* event) try {
    const DriverCall call(std::make_unique<DriverOnlyPrinterHandle>(driverName), anyCall);
    const auto settings = ComponentFactory(call).createMetaData();
    UiEventHookIF* const hooks = settings->getUiEventHookSetting();
    if (!hooks)
        return;
    UiEventHookSettingIF setting(reinterpret_cast<ULONG_PTR>(settings.get()),
                                 reinterpret_cast<ULONG_PTR>(&call.translator()), 0, 0, 0);
    hooks->callDriverEvent(event, &setting);
} catch (...) {
}

void installDriver(const std::u16string& driverName) {
    const HMODULE module = moduleState().module();
    setupPrinterStorageFolder(driverName, nullptr, &moduleState().lock());
    // Nobody reads them: the spooler wants a plain answer.
    Messages messages;
    deployPluginFiles(messages);
    deployModulePackage(module, driverName);
    deployPluginFiles(messages);
    deployResourceFiles(messages);
    callHooks(driverName, u"driverinstall");
}

void removeDriver(const std::u16string& driverName) {
    callHooks(driverName, u"driveruninstall");
    deleteDriverStorage(driverName, u"");
    removeSharedDriverFolder(driverName);
}

}  // namespace

void handleDriverEvent(DWORD event, DWORD level, const BYTE* info) {
    const std::u16string driverName = getDriverNameOf(level, info);
    if (event == DRIVER_EVENT_INITIALIZE)
        installDriver(driverName);
    else if (event == DRIVER_EVENT_DELETE)
        removeDriver(driverName);
}
