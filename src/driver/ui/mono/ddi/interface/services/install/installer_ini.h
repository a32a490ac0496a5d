#pragma once

#include <map>

#include "foundation/system/basic_types.h"
#include "services/install/ini_text.h"
#include "services/printer_environment.h"

// What a set-up program leaves for the printers that it installs: values of capability items,
// values of the printer's data, and a customisation. The file goes once the first printer has taken
// them over.
class InstallerIni {
public:
    // None when the set-up left nothing.
    static std::unique_ptr<InstallerIni> read(const PrinterEnvironment& environment);

    // "on", "off" or empty.
    const std::u16string& getInstallBidi() const { return installBidi_; }
    // Those for that printer of the driver. A printer without a section of its own gets the
    // driver's, and so does the empty name.
    std::map<std::u16string, std::u16string> getItemValues(const std::u16string& printerName) const;
    Bytes readDefaultRcfData() const;
    bool importPrinterDataEntries() const;
    void removeFile() const;

private:
    InstallerIni(const PrinterEnvironment& environment, const std::u16string& text)
        : environment_(environment), ini_(text) {}
    std::optional<std::u16string> find(const std::u16string& printerName, const WCHAR* key) const;

    PrinterEnvironment environment_;
    IniText ini_;
    std::u16string defaultRcf_;
    std::u16string customRegistry_;
    std::u16string installBidi_;
};
