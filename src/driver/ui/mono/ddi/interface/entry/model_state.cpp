#include "entry/model_state.h"

#include "devmode/capabilities/caps_db_host.h"
#include "devmode/record/brisel.h"
#include "foundation/storage/printer_data_store.h"
#include "input/data_access.h"

std::u16string readModelState(const DriverCall& call) {
    const PrinterEnvironment environment = call.environment();
    PrinterDataStore printerData(environment.printer, environment.lock);
    std::u16string state;
    std::u16string mediaTypes;
    Bytes customisation;
    printerData.getString(u"PrinterModelName", state, u"common_scope");
    printerData.getString(customMediaTypesValue, mediaTypes, u"capsdb_scope");
    printerData.getBinary(u"UI_Customize", customisation, u"capsdb_scope");
    const Bytes deviceSettings =
        Brisel(environment, &call.translator(), nullptr, &call.context()).storedDeviceSettings();
    state.append(u"\n").append(mediaTypes);
    for (const Bytes& bytes : {customisation, deviceSettings})
        state.append(u"\n").append(bytes.begin(), bytes.end());
    const CapsDBDll& database = call.capsDB();
    if (!database.CDB_GetModelState)
        return state;
    CapsDBHost host(environment, &call.context());
    const CDB_DataAccess_S data = host.dataAccess();
    if (WCHAR* const text =
            database.CDB_GetModelState(&data, environment.printer->getDriverName())) {
        state.append(u"\n").append(text);
        database.CDB_ReleaseStream(text);
    }
    return state;
}
