#pragma once

#include "foundation/files/path_lock.h"
#include "foundation/storage/local_storage.h"
#include "services/printer_environment.h"

// Which printers keep their data in one folder, and for which users. Other processes wait while the
// object lives. Throws when the printer's storage can't be opened.
class PrinterUserList {
public:
    explicit PrinterUserList(const PrinterEnvironment& environment);

    // Waits for nobody.
    static bool isListed(const PrinterEnvironment& environment, const std::u16string& printer);

    bool contains(const std::u16string& printer) const;
    bool hasOtherPrinter(const std::u16string& printer) const;
    bool isUserListed(const std::u16string& user) const;

    void add(const std::u16string& printer, const std::u16string& user);
    // The user for whom the printer was listed; empty when it wasn't.
    std::u16string remove(const std::u16string& printer);
    void keepOnly(const WideStrings& printers);
    void save();

private:
    std::unique_ptr<LocalStorage> storage_;
    PathLock lock_;
    // One entry for each printer in both.
    WideStrings printers_;
    WideStrings users_;
};
