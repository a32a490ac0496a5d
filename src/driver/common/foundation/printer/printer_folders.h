// Every printer keeps its data in a folder of its own, whose name stands in the printer's data and
// stays when the printer gets another name.
#pragma once

#include <windows.h>

#include <map>
#include <optional>

#include "foundation/system/basic_types.h"
#include "foundation/system/critical_section.h"

// The installed printers of a driver by their folders. None when a printer may be missing.
using PrintersByFolder = std::multimap<std::u16string, std::u16string>;
std::optional<PrintersByFolder> findPrintersByFolder(const std::u16string& driverName,
                                                     CriticalSection* lock);

// A key of a user's registry in which values and keys are named after the folder of the printer to
// which they belong. It also tells which printer had which folder when the user last stored
// something, and goes with the user to other machines.
class UserPrinterFolders {
public:
    UserPrinterFolders(HKEY user, std::u16string key, std::u16string driverName)
        : user_(user), key_(std::move(key)), driverName_(std::move(driverName)) {}

    // Empty for a printer that isn't recorded.
    std::u16string find(const std::u16string& printerName) const;
    // Records the printer's folder. What the user kept in the one before is deleted when that
    // belonged to a printer of this machine that is gone.
    bool record(const std::u16string& printerName, const std::u16string& folder);
    void forget(const std::u16string& printerName);

private:
    bool isAbandoned(const std::u16string& folder) const;
    void deleteFolder(const std::u16string& folder);

    HKEY user_;
    std::u16string key_;
    std::u16string driverName_;
};
