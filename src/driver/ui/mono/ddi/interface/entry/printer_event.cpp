#include "entry/printer_event.h"

#include <winddiui.h>

#include "entry/capabilities/device_capability_cache.h"
#include "entry/component_factory.h"
#include "entry/installation/printer_initialisation.h"
#include "entry/installation/printer_removal.h"
#include "foundation/system/checked_allocation.h"
#include "services/spooler_queries.h"

namespace {

// The spooler may report a printer a moment before it lets it be opened.
std::unique_ptr<PrinterHandle> openReportedPrinter(const WCHAR* name, INT event) {
    constexpr int attempts = 10;
    constexpr DWORD pause = 50;
    // Users add connections, too, and may not change the printer. Only a new one is written to; its
    // name is not asked of the spooler yet.
    const bool isNew = event == PRINTER_EVENT_INITIALIZE;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        if (auto printer = PrinterHandle::create(name, isNew, isNew))
            return printer;
        Sleep(pause);
    }
    throw BadAllocation("PrinterHandle.");
}

// A server has a job code of its own by now. Without a code here there is nothing to do.
void forgetJobCodeOfServer(const DriverCall& call) try {
    if (isRemotePrinter(call.environment()))
        ComponentFactory(call).createPrivateInformationUI()->deleteSharedCurrentJobCode();
} catch (const BadAllocation&) {
}

}  // namespace

bool handlePrinterEvent(const WCHAR* printerName, INT event) {
    if (event < PRINTER_EVENT_ADD_CONNECTION || event > PRINTER_EVENT_CACHE_REFRESH)
        return true;
    const DriverCall call(
        openReportedPrinter(printerName, event),
        event == PRINTER_EVENT_CACHE_REFRESH ? anyCall | spoolerQueryCall : anyCall | pluginCall);
    switch (event) {
        case PRINTER_EVENT_INITIALIZE:
            return initialisePrinter(call);
        case PRINTER_EVENT_DELETE_CONNECTION:
        case PRINTER_EVENT_DELETE:
            removePrinterData(call.environment());
            break;
        case PRINTER_EVENT_CACHE_REFRESH:
            clearDeviceCapabilities(call.environment(), printerName);
            forgetJobCodeOfServer(call);
            break;
    }
    return true;
}
