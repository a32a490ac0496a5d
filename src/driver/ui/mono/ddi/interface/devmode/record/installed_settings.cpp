#include "devmode/record/installed_settings.h"

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/strings.h"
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

}  // namespace

ItemValues readInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator) {
    Bytes stored;
    PrinterDataStore(environment.printer, environment.lock).getBinary(valueName, stored, scope);
    return decode(translator, stored);
}

bool addInstalledSettings(const PrinterEnvironment& environment, Encrypt& translator,
                          ItemValues values) {
    Bytes stored;
    values.merge(readInstalledSettings(environment, translator));
    return values.empty() || (encodeStoredBytes(translator, makeStream(values), stored) &&
                              PrinterDataStore(environment.printer, environment.lock)
                                  .setBytes(valueName, stored, scope));
}

InstallerValues readInstallerValues(const PrinterEnvironment& environment, Encrypt& translator) {
    Bytes stored;
    readFileLocked(getDriversPath(environment), stored);
    InstallerValues values;
    for (const auto& [name, text] : decode(translator, stored)) {
        const std::size_t space = text.find(u' ');
        if (name.find(u'\\') != name.npos)
            values[name] = {parseInt(text.substr(0, space)), text.substr(space + 1)};
        else  // Former releases kept the driver's section alone, by the names of items.
            values[toLowerString(environment.printer->getDriverName()) + u'\\' + name] = {0, text};
    }
    return values;
}

bool keepInstallerValues(const PrinterEnvironment& environment, Encrypt& translator,
                         const InstallerValues& values) {
    ItemValues texts;
    for (const auto& [name, value] : values)
        texts[name] = toWideNumber(value.file) + u' ' + value.text;
    Bytes stored;
    return encodeStoredBytes(translator, makeStream(texts), stored) &&
           writeFileLocked(getDriversPath(environment), stored);
}
