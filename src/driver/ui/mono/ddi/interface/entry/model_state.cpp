#include "entry/model_state.h"

#include "devmode/capabilities/caps_db_host.h"
#include "foundation/storage/printer_data_store.h"

std::u16string readModelState(const DriverCall& call) {
    const PrinterEnvironment environment = call.environment();
    std::u16string state;
    PrinterDataStore(environment.printer, environment.lock)
        .getString(u"PrinterModelName", state, u"common_scope");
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
