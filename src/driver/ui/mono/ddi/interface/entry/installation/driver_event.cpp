#include "entry/installation/driver_event.h"

#include <winddiui.h>
#include <winspool.h>

#include "entry/module_state.h"
#include "services/install/driver_files.h"
#include "services/install/module_package.h"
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

void installDriver(const std::u16string& driverName) {
    const HMODULE module = moduleState().module();
    setupPrinterStorageFolder(driverName, nullptr, &moduleState().lock());
    // Nobody reads them: the spooler wants a plain answer.
    Messages messages;
    deployPluginFiles(messages);
    deployModulePackage(module, driverName);
    deployPluginFiles(messages);
    deployResourceFiles(messages);
}

void removeDriver(const std::u16string& driverName) {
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
