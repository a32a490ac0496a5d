#include "devmode/record/installed_settings.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/files/locked_files.h"
#include "foundation/files/path_lock.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/strings.h"
#include "services/driver_archive.h"
#include "services/job_codes/stored_bytes.h"

namespace {

constexpr const WCHAR* valueName = u"Installed_Settings";
constexpr const WCHAR* scope = u"ui_scope";
// No section's: the file's number, and the mark of one that had to stay. It is no new one for the
// printers that took it.
constexpr const WCHAR* numberKey = u"number";
constexpr const WCHAR* stayingKey = u"staying";

ItemValues decode(Encrypt& translator, const Bytes& stored) {
    Bytes stream;
    decodeStoredBytes(translator, stored, stream);
    return readStream(stream);
}

std::u16string getFormerPath(const PrinterEnvironment& environment) {
    return getDriverCommonPath(environment.printer, u"installed_settings.dat");
}

// Former releases kept all set-up files together, each value behind the number of its file. At
// first it was the driver's section alone, by the names of items.
InstallerFile readFormerFiles(const PrinterEnvironment& environment, Encrypt& translator,
                              int taken) {
    Bytes stored;
    readFileLocked(getFormerPath(environment), stored);
    InstallerFile file{std::max(taken, 0)};
    for (const auto& [name, text] : decode(translator, stored)) {
        const bool hasNumber = name.find(u'\\') != name.npos;
        const std::size_t start = hasNumber ? text.find(u' ') + 1 : 0;
        const int number = parseInt(text.substr(0, start));
        file.number = std::max(file.number, number);
        if (number > taken)
            file.values[hasNumber ? name
                                  : toLowerString(environment.printer->getDriverName()) + u'\\' +
                                        name] = text.substr(start);
    }
    return file;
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

InstallerFile takeInstallerFile(const PrinterEnvironment& environment, Encrypt& translator,
                                int taken) {
    const std::u16string path = getDriverCommonPath(environment.printer, u"setup_file.dat");
    // Printers that are installed at once find either the set-up program's file or this one.
    const PathLock lock(path);
    Bytes stored;
    InstallerFile file;
    if (readFileLocked(path, stored)) {
        file.values = decode(translator, stored);
        file.number = parseInt(file.values[numberKey]);
    } else {
        file = readFormerFiles(environment, translator, taken);
    }
    const auto left = InstallerIni::readFile();
    if (!left)
        return file;
    const bool isKnown = file.values[stayingKey] == left->mark;
    bool isWhole = true;
    file.values = InstallerIni::readValues(environment, *left,
                                           isKnown ? file.values : InstallerValues(), isWhole);
    if (!isKnown)
        ++file.number;
    file.values[numberKey] = toWideNumber(file.number);
    const auto keep = [&] {
        if (!encodeStoredBytes(translator, makeStream(file.values), stored) ||
            !writeFileLocked(path, stored))
            throw std::runtime_error("A set-up program's file can't be kept.");
    };
    keep();
    if (!isWhole || !InstallerIni::removeFile()) {
        file.values[stayingKey] = left->mark;
        keep();
    }
    deleteFileLocked(getFormerPath(environment));
    return file;
}
