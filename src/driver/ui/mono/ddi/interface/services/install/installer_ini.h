#pragma once

#include <map>
#include <optional>

#include "foundation/system/basic_types.h"
#include "services/printer_environment.h"

// By section, backslash and key, in lower case. For a file's name stands, in base64, what is in it.
using InstallerValues = std::map<std::u16string, std::u16string>;

// What a set-up program leaves for the printers that it installs: values of capability items,
// values of the printer's data, and a customisation. For each printer, its own section counts more
// than the driver's.
class InstallerIni {
public:
    struct LeftFile {
        std::u16string text;
        std::u16string mark;  // tells it from any other
    };
    // None when no set-up program left a file. Throws when it can't be read.
    static std::optional<LeftFile> readFile();
    // Throws when a file that it names for this printer can't be read. The values aren't whole
    // without those that it names for others. `before` is what was read of the same file earlier:
    // it stands in for what is gone by now.
    static InstallerValues readValues(const PrinterEnvironment& environment, const LeftFile& file,
                                      InstallerValues before, bool& isWhole);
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
