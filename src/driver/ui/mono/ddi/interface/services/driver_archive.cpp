#include "services/driver_archive.h"

#include "foundation/files/locked_files.h"
#include "foundation/printer/driver_info.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/checked_allocation.h"

std::unique_ptr<LocalStorage> openDriverStorage(const PrinterEnvironment& environment) {
    return openDriverStorage(environment,
                             getPackageFileName(environment.module, PackageKind::Archive), u"cfz");
}

std::unique_ptr<LocalStorage> openDriverStorage(const PrinterEnvironment& environment,
                                                const std::u16string& packagePath,
                                                const std::u16string& archiveExtension) {
    PrinterHandle* printer = environment.printer;
    auto storage = LocalStorage::create(
        printer->getDriverName(), getPrinterDirectoryName(printer, environment.lock), packagePath,
        ExtensionInfo(environment.module, printer).names(), archiveExtension);
    if (!storage)
        throw BadAllocation("LocalStorage.");
    // The spooler calls, too, and others may wait for a lock that the caller holds.
    storage->keepQuiet();
    return storage;
}

DateTime getArchiveTime(LocalStorage& storage) {
    const auto& package = storage.getReadOnly();
    return package ? getFileDateTime(package->archive().get()) : DateTime();
}

std::u16string getDriverCommonFolder(PrinterHandle* printer) {
    const std::u16string driver = printer ? printer->getDriverName() : u"";
    return driver.empty() ? driver : makePrinterDataFolderPath(driver, u"_common", true);
}

std::u16string getDriverCommonPath(PrinterHandle* printer, std::u16string_view file) {
    const std::u16string folder = getDriverCommonFolder(printer);
    return folder.empty() ? folder : folder + std::u16string(file);
}

bool loadCompiledFile(const std::u16string& path, const DateTime& sourceTime,
                      BinaryBuffer& buffer) {
    DateTime time;
    Bytes image;
    return tryGetFileTimeLocked(path, time) && time == sourceTime && readFileLocked(path, image) &&
           buffer.assign(image);
}

bool saveCompiledFile(const std::u16string& path, const DateTime& sourceTime,
                      BinaryBuffer& buffer) {
    return writeDerivedFileLocked(path, buffer.finish(), sourceTime);
}
