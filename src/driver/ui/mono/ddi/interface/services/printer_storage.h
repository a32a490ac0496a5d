// The folders in which the driver keeps what belongs to a printer.
#pragma once

#include <string>

#include "services/printer_environment.h"

// Makes the driver's folders. With a printer, it also gets a new folder name, which is stored in
// its data and returned.
std::u16string setupPrinterStorageFolder(const std::u16string& driverName, PrinterHandle* printer,
                                         CriticalSection* lock);
// The folder that all users of the printer share, with its closing backslash; empty while the
// printer has none.
std::u16string getPrinterFolder(PrinterHandle* printer, CriticalSection* lock);
// Leaves an existing folder as it is.
void ensureStorageFolder(const std::u16string& path, DWORD attributes, bool everyoneFullAccess);
bool setFileAttributes(const std::u16string& path, DWORD attributes);

// Deletes printer folders that hold no files, or those that belong to no printer any more.
void startObsoleteStorageCleanup(const std::u16string& driverName, CriticalSection* lock,
                                 bool onlyFoldersWithoutFiles);
// Without a printer's folder name, everything that belongs to the driver goes.
void deleteDriverStorage(const std::u16string& driverName, const std::u16string& printerFolderName);
// What the driver shares with the maker's other products.
void removeSharedDriverFolder(const std::u16string& driverName);
