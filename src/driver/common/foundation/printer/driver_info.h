#pragma once

#include <map>

#include "foundation/json/json_helper.h"
#include "foundation/storage/printer_data_store.h"

// What the user interface asks about its printer. Without a printer, the document
// ".\DriverInfo.json" answers, and its member "registory" stands in for the printer's data.
class DriverInfo {
public:
    // Throws when there is neither printer nor document.
    static std::unique_ptr<DriverInfo> create(CriticalSection* lock, HMODULE module,
                                              PrinterHandle* printer);

    std::u16string getConfigFilePath(const WCHAR* key, const WCHAR* section) const;
    std::u16string getPrinterName();
    std::u16string getDriverName();
    // Tries a write; the value stays in the printer's data.
    bool isRegistryWritable();

    // Null without a printer.
    PrinterDataStore* getPrinterData() const { return printerData_.get(); }
    bool getPrinterDataDword(const std::u16string& name, DWORD& value, const std::u16string& scope);
    bool getPrinterDataString(const std::u16string& name, std::u16string& text,
                              const std::u16string& scope);
    bool getPrinterDataStringList(const std::u16string& name, WideStrings& list,
                                  const std::u16string& scope);

    // From the printer's data, or from the document that stands in for it.
    bool getScopedDword(const std::u16string& name, DWORD& value, const std::u16string& scope);
    bool getScopedString(const std::u16string& name, std::u16string& text,
                         const std::u16string& scope);
    bool getScopedStringArray(const std::u16string& name, WideStrings& list,
                              const std::u16string& scope);

    void getInt(const std::u16string& path, LONG& value) const;
    void getString(const std::u16string& path, std::u16string& text) const;
    void getStringArray(const std::u16string& path, WideStrings& list) const;

private:
    DriverInfo(HMODULE module, PrinterHandle* printer) : module_(module), printer_(printer) {}

    HMODULE module_;
    PrinterHandle* printer_;
    // One of the two is there.
    std::unique_ptr<PrinterDataStore> printerData_;
    std::unique_ptr<JsonHelper> document_;
};

// Where the document keeps a value of the printer's data.
std::u16string makeRegistoryKeyPath(const std::u16string& name, const std::u16string& scope);

// The extensions installed for a printer; none can be added yet.
class ExtensionInfo {
public:
    ExtensionInfo(HMODULE, PrinterHandle*) {}
    const WideStrings& names() const { return names_; }
    std::map<std::u16string, std::u16string> properties(const std::u16string&) const { return {}; }

private:
    WideStrings names_;
};
