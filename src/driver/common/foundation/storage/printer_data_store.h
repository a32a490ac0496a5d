#pragma once

#include "foundation/printer/win_spool.h"

// "<scope>::<name>", or the name alone without a scope.
std::u16string makeScopedValueName(const std::u16string& scope, const std::u16string& name);

// Typed values of a printer that every user and process sees. `key` names the group of values;
// "PrinterDriverData" is the driver's own.
class PrinterDataStore {
public:
    PrinterDataStore(PrinterHandle* printer, CriticalSection* lock,
                     std::u16string key = u"PrinterDriverData");

    bool setDword(const std::u16string& name, DWORD value, const std::u16string& scope);
    bool setBinary(const std::u16string& name, const BYTE* data, DWORD size,
                   const std::u16string& scope);
    bool setBytes(const std::u16string& name, const Bytes& bytes, const std::u16string& scope);
    bool setStringValue(const std::u16string& name, const std::u16string& value,
                        const std::u16string& scope);
    bool getDword(const std::u16string& name, DWORD& value, const std::u16string& scope);
    // Whether what a device update found waits to take the place of the device settings and the
    // model name. These come from there until then.
    bool isUpgradePending();
    bool getBinary(const std::u16string& name, Bytes& bytes, const std::u16string& scope);
    bool getString(const std::u16string& name, std::u16string& text, const std::u16string& scope);
    // "PCLXL", "PostScript" or another name; empty when the printer has none.
    std::u16string getPageLanguage();
    bool getStringList(const std::u16string& name, WideStrings& list, const std::u16string& scope);
    // Into the caller's buffer, whatever the value's type. `needed` receives its size in any case.
    bool readBinary(const std::u16string& name, BYTE* buffer, DWORD size, DWORD* needed,
                    const std::u16string& scope);
    bool hasValue(const std::u16string& name, const std::u16string& scope);
    bool deleteValue(const std::u16string& name, const std::u16string& scope);

private:
    bool prepareSpooler();
    bool read(const std::u16string& valueName, DWORD type, BYTE* data, DWORD size, DWORD* needed);
    bool readWhole(const std::u16string& name, const std::u16string& scope, DWORD type,
                   Bytes& bytes);
    bool write(const std::u16string& name, const std::u16string& scope, DWORD type,
               const BYTE* data, DWORD size);
    bool readInForce(const std::u16string& name, const std::u16string& scope, DWORD type,
                     Bytes& bytes);

    PrinterHandle* printer_;
    CriticalSection* lock_;
    std::unique_ptr<WinSpool> spooler_;
    std::u16string key_;
};

// The name of the printer's data folder; empty when it has none yet.
std::u16string getPrinterDirectoryName(PrinterHandle* printer, CriticalSection* lock);
