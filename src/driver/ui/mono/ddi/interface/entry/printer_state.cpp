/*
 * Gathers, for one call, the user, printer, model, stored job code and default DEVMODE into a
 * value that can be compared with an earlier one.
 */
#include "entry/printer_state.h"

#include "devmode/databases/device_db.h"
#include "devmode/record/brisel.h"
#include "entry/model_state.h"
#include "foundation/system/environment.h"

PrinterState PrinterState::read(const DriverCall& call) {
    const PrinterEnvironment environment = call.environment();
    PrinterState state;
    state.userName = getEffectiveUserName();
    state.printerName = call.printer().getPrinterName();
    state.model = readModelState(call);
    state.jobCode =
        Brisel(environment, &call.translator(), nullptr, &call.context()).storedJobCode();
    DrvDevmode_S devmode;
    // Without a readable default the bytes stay empty, which is a state of its own and differs
    // from that of a printer with one.
    if (DeviceDB::create(environment, call.context().has(everybodyCall))
            ->getPrinterDevmode(&devmode)) {
        const auto* const bytes = reinterpret_cast<const BYTE*>(&devmode);
        state.defaultDevmode.assign(bytes, bytes + sizeof devmode);
    }
    return state;
}
