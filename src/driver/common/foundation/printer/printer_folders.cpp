#include "foundation/printer/printer_folders.h"

#include <winspool.h>

#include <span>

#include "foundation/printer/win_spool.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/registry.h"
#include "foundation/system/environment.h"

namespace {

const std::u16string folderMark = u"printer_icon_code::";
const std::u16string machineMark = u"printer_icon_machine::";

}  // namespace

std::optional<PrintersByFolder> findPrintersByFolder(const std::u16string& driverName,
                                                     CriticalSection* lock) {
    Bytes block;
    DWORD count = 0;
    if (!enumPrinters(PRINTER_ENUM_LOCAL | PRINTER_ENUM_CONNECTIONS, nullptr, 2, block, &count) &&
        GetLastError() != ERROR_SUCCESS)
        return std::nullopt;
    PrintersByFolder printers;
    for (const PRINTER_INFO_2W& info :
         std::span(reinterpret_cast<const PRINTER_INFO_2W*>(block.data()), count)) {
        if (!info.pDriverName || info.pDriverName != driverName)
            continue;
        const auto printer = PrinterHandle::create(info.pPrinterName, 0, 0);
        if (!printer)
            return std::nullopt;
        printers.emplace(getPrinterDirectoryName(printer.get(), lock), info.pPrinterName);
    }
    return printers;
}

std::u16string UserPrinterFolders::find(const std::u16string& printerName) const {
    std::u16string folder;
    readRegistryString(user_, key_, folderMark + printerName, folder);
    return folder;
}

bool UserPrinterFolders::record(const std::u16string& printerName, const std::u16string& folder) {
    const std::u16string before = find(printerName);
    if (before == folder)
        return true;
    WideStrings names;
    listRegistryValueNames(user_, key_, names);
    bool isBeforeShared = false;
    for (const std::u16string& name : names) {
        std::u16string recorded;
        if (!name.starts_with(folderMark) || name == folderMark + printerName ||
            !readRegistryString(user_, key_, name, recorded))
            continue;
        isBeforeShared |= recorded == before;
        // The printer had another name then.
        if (recorded == folder)
            deleteRegistryValue(user_, key_, name);
    }
    if (!before.empty() && !isBeforeShared && isAbandoned(before))
        deleteFolder(before);
    // The folder of another machine's printer is that machine's.
    if (!printerName.starts_with(u"\\\\"))
        writeRegistryString(user_, key_, machineMark + folder, getMachineName());
    return writeRegistryString(user_, key_, folderMark + printerName, folder);
}

void UserPrinterFolders::forget(const std::u16string& printerName) {
    deleteRegistryValue(user_, key_, folderMark + printerName);
}

bool UserPrinterFolders::isAbandoned(const std::u16string& folder) const {
    std::u16string machine;
    if (!readRegistryString(user_, key_, machineMark + folder, machine) ||
        machine != getMachineName())
        return false;
    const auto printers = findPrintersByFolder(driverName_, nullptr);
    return printers && !printers->contains(folder);
}

void UserPrinterFolders::deleteFolder(const std::u16string& folder) {
    deleteRegistryValue(user_, key_, folder);
    deleteRegistryTree(user_, key_ + u"\\" + folder);
    deleteRegistryValue(user_, key_, machineMark + folder);
}
