#pragma once

#include <windef.h>

#include <memory>

#include "foundation/system/growable_buffer.h"

// One printer as the driver sees it. Names are asked of the spooler once and kept. An object of
// one module is called by another: the order of the virtual operations is their contract.
class PrinterHandle {
public:
    PrinterHandle(HANDLE handle, DWORD accessFlag, DWORD nameMode);

    virtual ~PrinterHandle();
    // Opens the printer on first use.
    virtual HANDLE getHandle();
    virtual DWORD getAccessFlag() const;
    virtual bool isFullAccess() const;
    virtual const WCHAR* getPrinterName();
    virtual const WCHAR* getGivenName() const;
    virtual const WCHAR* getDriverName();
    // Takes another handle, which stays its owner's, unless this object opened one itself.
    virtual void attachHandle(HANDLE handle);
    virtual const WCHAR* getDsPrinterName();
    virtual const WCHAR* getDsPrinterNameOfShare();

    // Null when the printer can't be opened. `accessFlag` 1 asks for full access; `nameMode` 0
    // asks the spooler for the printer's name, any other takes the given one.
    static std::unique_ptr<PrinterHandle> create(const WCHAR* name, DWORD accessFlag,
                                                 DWORD nameMode);
    bool setGivenName(const WCHAR* name);

    PrinterHandle(const PrinterHandle&) = delete;
    PrinterHandle& operator=(const PrinterHandle&) = delete;

private:
    HANDLE handle_;
    DWORD accessFlag_;
    DWORD nameMode_;
    bool ownsHandle_ = false;
    WideStreamBuffer givenName_;
    WideStreamBuffer printerName_;
    WideStreamBuffer driverName_;
    WideStreamBuffer dsPrinterName_;
    WideStreamBuffer dsPrinterNameOfShare_;
};
