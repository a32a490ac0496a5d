#include "entry/printer_event.h"

#include <winddiui.h>

#include "entry/device_capability_proxy.h"
#include "entry/driver_call.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/system/checked_allocation.h"
#include "services/printer_storage.h"

namespace {

// The spooler may report a printer a moment before it lets it be opened.
std::unique_ptr<PrinterHandle> openReportedPrinter(const WCHAR* name, INT event) {
    constexpr int attempts = 10;
    constexpr DWORD pause = 50;
    const bool fullAccess =
        event == PRINTER_EVENT_ADD_CONNECTION || event == PRINTER_EVENT_INITIALIZE;
    // A new printer's name is not asked of the spooler yet.
    const DWORD nameMode = event == PRINTER_EVENT_INITIALIZE;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        if (auto printer = PrinterHandle::create(name, fullAccess, nameMode))
            return printer;
        Sleep(pause);
    }
    throw BadAllocation("PrinterHandle.");
}

// An upgraded driver reports its printers anew: a folder that is there keeps what lies in it.
void initializePrinter(const DriverCall& call) {
    const PrinterEnvironment environment = call.environment();
    const bool isNew = getPrinterDirectoryName(environment.printer, environment.lock).empty();
    setupPrinterStorageFolder(call.printer().getDriverName(), isNew ? environment.printer : nullptr,
                              environment.lock);
}

}  // namespace

bool handlePrinterEvent(const WCHAR* printerName, INT event) {
    if (event < PRINTER_EVENT_ADD_CONNECTION || event > PRINTER_EVENT_CACHE_REFRESH)
        return true;
    const DriverCall call(
        openReportedPrinter(printerName, event),
        event == PRINTER_EVENT_CACHE_REFRESH ? anyCall | spoolerQueryCall : anyCall | pluginCall);
    if (event == PRINTER_EVENT_INITIALIZE)
        initializePrinter(call);
    else if (event == PRINTER_EVENT_CACHE_REFRESH)
        DeviceCapabilityProxy(call, printerName, nullptr).refreshCache();
    return true;
}
