#include "devmode/record/installed_settings.h"

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "services/driver_archive.h"
#include "services/job_codes/stored_bytes.h"

namespace {

constexpr const WCHAR* valueName = u"Installed_Settings";
constexpr const WCHAR* scope = u"ui_scope";

std::u16string getDriversPath(const PrinterEnvironment& environment) {
    return getDriverCommonPath(environment.printer, u"installed_settings.dat");
}

ItemValues decode(Encrypt& translator, const Bytes& stored) {
    Bytes stream;
    decodeStoredBytes(translator, stored, stream);
    return readStream(stream);
}

template <class Write>
bool add(Encrypt& translator, ItemValues values, ItemValues known, Write write) {
    Bytes stored;
    values.merge(known);
    return values.empty() ||
           (encodeStoredBytes(translator, makeStream(values), stored) && write(stored));
}

}  // namespace

ItemValues readInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator) {
    Bytes stored;
    PrinterDataStore(environment.printer, environment.lock).getBinary(valueName, stored, scope);
    return decode(translator, stored);
}

bool addInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator,
                          const ItemValues& values) {
    return add(translator, values, readInstalledSettings(environment, translator),
               [&](const Bytes& stored) {
                   return PrinterDataStore(environment.printer, environment.lock)
                       .setBytes(valueName, stored, scope);
               });
}

ItemValues readSettingsOfNewPrinters(const PrinterEnvironment& environment, Encrypt& translator) {
    Bytes stored;
    readFileLocked(getDriversPath(environment), stored);
    return decode(translator, stored);
}

bool addSettingsOfNewPrinters(const PrinterEnvironment& environment, Encrypt& translator,
                              const ItemValues& values) {
    return add(
        translator, values, readSettingsOfNewPrinters(environment, translator),
        [&](const Bytes& stored) { return writeFileLocked(getDriversPath(environment), stored); });
}
