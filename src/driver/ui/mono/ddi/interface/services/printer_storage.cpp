#include "services/printer_storage.h"

#include <windows.h>

#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/printer/printer_folders.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/environment.h"
#include "foundation/system/random_id.h"
#include "foundation/system/unique_handle.h"
#include "foundation/text/strings.h"

namespace {

std::u16string chooseFolderName(const std::u16string& driverFolder) {
    RandomIdSource ids;
    std::u16string name = ids.makeRandomId();
    while (directoryExistsLocked(driverFolder + name))
        name += ids.makeRandomId().front();
    return name;
}

void deleteObsoleteLocalStorage(const std::u16string& driverName, CriticalSection* lock,
                                bool onlyFoldersWithoutFiles) {
    // The mutex is never owned: that it exists keeps a second clean-up of the driver away.
    SetLastError(ERROR_SUCCESS);
    const UniqueHandle marker(createGlobalMutex(u"Global\\DeleteObsoleterLocalStorageThread:" +
                                                replaceChar(driverName, u'\\', u'/')));
    if (GetLastError() == ERROR_ALREADY_EXISTS)
        return;

    const std::u16string driverFolder = makePrinterDataFolderPath(driverName, u"", true);
    // Listed first, so that no folder of a printer that comes meanwhile is among them.
    WideStrings folders = listFoldersLocked(driverFolder);
    std::erase(folders, u"_common");
    std::optional<PrintersByFolder> printers;
    if (!onlyFoldersWithoutFiles && !(printers = findPrintersByFolder(driverName, lock)))
        return;
    for (const std::u16string& name : folders) {
        const std::u16string path = driverFolder + name + u"\\";
        if (onlyFoldersWithoutFiles ? folderTreeHasNoFiles(path) : !printers->contains(name))
            removeDirectoryTreeLocked(path);
    }
}

}  // namespace

std::u16string setupPrinterStorageFolder(const std::u16string& driverName, PrinterHandle* printer,
                                         CriticalSection* lock) {
    if (driverName.empty())
        return {};
    const std::u16string driverFolder = makePrinterDataFolderPath(driverName, u"", true);
    for (const std::u16string& folder : {makePrinterDataFolderPath(u"", u"", true), driverFolder,
                                         makePrinterDataFolderPath(driverName, u"_common", true)})
        ensureStorageFolder(folder, FILE_ATTRIBUTE_HIDDEN, true);

    const std::u16string marker = driverFolder + u"do_not_delete_folders";
    if (!fileExistsLocked(marker)) {
        const AccessList access{{Account::LocalSystem, true, GENERIC_ALL, u""},
                                {Account::Administrators, true, GENERIC_ALL, u""}};
        writeFileLocked(marker, {}, &access);
        setFileAttributes(marker, FILE_ATTRIBUTE_HIDDEN);
    }

    std::u16string name;
    if (printer) {
        name = chooseFolderName(driverFolder);
        PrinterDataStore(printer, lock)
            .setStringValue(u"PrinterDirectoryName", name, u"common_scope");
    }
    ensureStorageFolder(getDriverDataFolder(driverName), FILE_ATTRIBUTE_HIDDEN, false);
    return name;
}

std::u16string getPrinterFolder(PrinterHandle* printer, CriticalSection* lock) {
    const std::u16string driver = printer->getDriverName();
    const std::u16string name = getPrinterDirectoryName(printer, lock);
    return driver.empty() || name.empty() ? std::u16string()
                                          : makePrinterDataFolderPath(driver, name, true);
}

void ensureStorageFolder(const std::u16string& path, DWORD attributes, bool everyoneFullAccess) {
    if (directoryExistsLocked(path))
        return;
    const AccessList everyone{{Account::Everyone, true, GENERIC_ALL, u""}};
    createDirectoryLocked(path, everyoneFullAccess ? &everyone : nullptr);
    if (attributes != 0)
        setFileAttributes(path, attributes);
}

bool setFileAttributes(const std::u16string& path, DWORD attributes) {
    return SetFileAttributesW(path.c_str(), attributes) != FALSE;
}

void startObsoleteStorageCleanup(const std::u16string& driverName, CriticalSection* lock,
                                 bool onlyFoldersWithoutFiles) try {
    deleteObsoleteLocalStorage(driverName, lock, onlyFoldersWithoutFiles);
} catch (const std::bad_alloc&) {
    throw;
} catch (const std::exception&) {
}

void deleteDriverStorage(const std::u16string& driverName,
                         const std::u16string& printerFolderName) {
    if (driverName.empty())
        return;
    removeDirectoryTreeLocked(makePrinterDataFolderPath(driverName, printerFolderName, true));
    removeDirectoryTreeLocked(getDriverDataFolder(driverName));
}

void removeSharedDriverFolder(const std::u16string& driverName) {
    if (!driverName.empty())
        removeDirectoryTreeLocked(getCommonAppDataFolder() + u"\\Morva\\" +
                                  escapeFileName(driverName) + u"\\");
}
