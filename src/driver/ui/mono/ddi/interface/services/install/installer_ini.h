#pragma once

#include <map>

#include "foundation/system/basic_types.h"
#include "services/printer_environment.h"

// By section, backslash and key, in lower case. For a file's name stands, in base64, what is in it.
using InstallerValues = std::map<std::u16string, std::u16string>;

// What a set-up program leaves for the printers that it installs: values of capability items,
// values of the printer's data, and a customisation. For each printer, its own section counts more
// than the driver's.
class InstallerIni {
public:
    // Tells the file that a set-up program left from any other; empty when there is none.
    static std::u16string getFileMark();
    // Throws when the file, or one that it names for this printer, can't be read. It isn't whole
    // without those that it names for others. `before` is what was read of the same file earlier:
    // it stands in for what is gone by now.
    static InstallerValues readFile(const PrinterEnvironment& environment, InstallerValues before,
                                    bool& isWhole);
    static bool removeFile();

    InstallerIni(const PrinterEnvironment& environment, const InstallerValues& values);

    // "on", "off" or empty.
    std::u16string getInstallBidi() const;
    std::map<std::u16string, std::u16string> getItemValues() const;
    Bytes readDefaultRcfData() const;
    bool importPrinterDataEntries() const;

private:
    // Null for one that isn't there.
    const std::u16string* find(const std::u16string& key) const;

    PrinterEnvironment environment_;
    InstallerValues values_;  // the printer's, by their keys alone
};
