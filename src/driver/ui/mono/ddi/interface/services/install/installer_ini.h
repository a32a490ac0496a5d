#pragma once

#include <map>

#include "foundation/system/basic_types.h"
#include "services/printer_environment.h"

// What a set-up program leaves for the printers that it installs: values of capability items,
// values of the printer's data, and a customisation. The file goes once a printer has taken them
// over.
class InstallerIni {
public:
    // None when the set-up left nothing.
    static std::unique_ptr<InstallerIni> read(const PrinterEnvironment& environment);

    // "on", "off" or empty.
    const std::u16string& getInstallBidi() const { return installBidi_; }
    const std::map<std::u16string, std::u16string>& getItemValues() const { return itemValues_; }
    Bytes readDefaultRcfData() const;
    bool importPrinterDataEntries() const;
    void removeFile() const;

private:
    explicit InstallerIni(const PrinterEnvironment& environment) : environment_(environment) {}
    std::u16string sectionName() const;

    PrinterEnvironment environment_;
    std::u16string defaultRcf_;
    std::u16string customRegistry_;
    std::u16string installBidi_;
    std::map<std::u16string, std::u16string> itemValues_;
};
