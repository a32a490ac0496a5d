#include "entry/printer_state.h"

#include "devmode/databases/device_db.h"
#include "devmode/record/brisel.h"
#include "entry/model_state.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/system/environment.h"
#include "input/data_access.h"

PrinterState PrinterState::read(const DriverCall& call) {
    const PrinterEnvironment environment = call.environment();
    PrinterState state;
    state.userName = getEffectiveUserName();
    state.printerName = call.printer().getPrinterName();
    state.model = readModelState(call);
    PrinterDataStore data(environment.printer, environment.lock);
    data.getString(customMediaTypesValue, state.customMediaTypes, u"capsdb_scope");
    data.getBinary(u"UI_Customize", state.customisation, u"capsdb_scope");
    Brisel brisel(environment, &call.translator(), nullptr, &call.context());
    state.deviceSettings = brisel.storedDeviceSettings();
    state.jobCode = brisel.deserializeBrisel();
    DrvDevmode_S devmode;
    if (DeviceDB::create(environment)->getPrinterDevmode(&devmode)) {
        const auto* const bytes = reinterpret_cast<const BYTE*>(&devmode);
        state.defaultDevmode.assign(bytes, bytes + sizeof devmode);
    }
    return state;
}
