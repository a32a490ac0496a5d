#pragma once

#include <memory>

#include "foundation/printer/printer_handle.h"
#include "foundation/system/basic_types.h"
#include "foundation/system/critical_section.h"

// The spooler's data calls for one printer. Every failure, an exception too, is false. The lock,
// which may be null, is held around writes.
class WinSpool {
public:
    static std::unique_ptr<WinSpool> create(PrinterHandle* printer, CriticalSection* lock);

    bool getData(const WCHAR* name, DWORD* type, BYTE* data, DWORD size, DWORD* needed);
    bool getDataEx(const WCHAR* key, const WCHAR* name, DWORD* type, BYTE* data, DWORD size,
                   DWORD* needed);
    bool setData(const WCHAR* name, DWORD type, const BYTE* data, DWORD size);
    bool setDataEx(const WCHAR* key, const WCHAR* name, DWORD type, const BYTE* data, DWORD size);
    bool getDataToVector(const WCHAR* name, DWORD* type, Bytes& bytes);
    bool getDataExToVector(const WCHAR* key, const WCHAR* name, DWORD* type, Bytes& bytes);
    // Pointers inside the returned block point into it.
    bool getPrinterDriver(const WCHAR* environment, DWORD level, Bytes& bytes);
    bool getPrinter(DWORD level, Bytes& bytes);
    bool setPrinter(DWORD level, void* information, DWORD command);

private:
    WinSpool(PrinterHandle* printer, CriticalSection* lock) : printer_(printer), lock_(lock) {}

    PrinterHandle* printer_;
    CriticalSection* lock_;
};

// The structures of the level, followed by the texts to which they point. False, with a count of 0,
// when there is none; the last error is then ERROR_SUCCESS, unless the printers can't be listed.
bool enumPrinters(DWORD flags, const WCHAR* serverName, DWORD level, Bytes& bytes, DWORD* count);
