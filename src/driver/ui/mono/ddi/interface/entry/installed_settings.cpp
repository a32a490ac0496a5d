#include "entry/installed_settings.h"

#include "foundation/storage/printer_data_store.h"
#include "services/job_codes/stored_bytes.h"

namespace {

constexpr const WCHAR* valueName = u"Installed_Settings";
constexpr const WCHAR* scope = u"ui_scope";

}  // namespace

ItemValues readInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator) {
    Bytes stored;
    Bytes stream;
    PrinterDataStore(environment.printer, environment.lock).getBinary(valueName, stored, scope);
    decodeStoredBytes(translator, stored, stream);
    return readStream(stream);
}

bool addInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator,
                          const ItemValues& values) {
    ItemValues all = values;
    all.merge(readInstalledSettings(environment, translator));
    Bytes stored;
    return all.empty() || (encodeStoredBytes(translator, makeStream(all), stored) &&
                           PrinterDataStore(environment.printer, environment.lock)
                               .setBytes(valueName, stored, scope));
}
