#pragma once

#include <map>
#include <optional>
#include <set>

#include "foundation/system/basic_types.h"
#include "services/printer_environment.h"

struct InstallerValue {
    int file = 0;  // the number of the set-up file that brought it
    std::u16string text;
};
// By section, backslash and key, in lower case. For a file's name stands, in base64, what is in it.
using InstallerValues = std::map<std::u16string, InstallerValue>;

// What set-up programs leave for the printers that they install: values of capability items, values
// of the printer's data, and a customisation. Printers come one after another, and the file goes
// with the first. So the driver keeps what was in it, and each printer takes over what came since
// it was last installed or upgraded.
//
// For each printer, its own section counts more than the driver's, and what a user stored counts
// more than both. An installation concerns the printers that it adds or upgrades, and others only
// where a section names them.
class InstallerIni {
public:
    // None when no set-up program left a file.
    static std::optional<InstallerValues> readFile(int number);
    static void removeFile();
    static std::set<std::u16string> getSections(const InstallerValues& values);
    static bool isSectionOf(const std::u16string& section, const std::u16string& printerName);

    // For the environment's printer, which took over the files up to that number before; a new one
    // none, -1.
    InstallerIni(const PrinterEnvironment& environment, const InstallerValues& values,
                 int takenFile);

    // "on", "off" or empty.
    std::u16string getInstallBidi() const;
    std::map<std::u16string, std::u16string> getItemValues() const;
    Bytes readDefaultRcfData() const;
    bool importPrinterDataEntries() const;
    // Whether a set-up program decided about that value, whenever it was.
    bool hasPrinterDataEntry(const std::u16string& scope, const std::u16string& name) const;

private:
    // Null for one that isn't there or isn't new.
    const std::u16string* find(const std::u16string& key) const;

    PrinterEnvironment environment_;
    InstallerValues values_;  // the printer's, by their keys alone
    int takenFile_;
};
