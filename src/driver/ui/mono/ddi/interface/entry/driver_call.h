#pragma once

#include <memory>

#include "devmode/capabilities/caps_db_dll.h"
#include "services/driver_context.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

// What one call of the printer interface works with, and lends to all that it makes.
class DriverCall {
public:
    // Throws when there is no printer or something can't be made.
    DriverCall(std::unique_ptr<PrinterHandle> printer, DWORD callFlags);

    PrinterEnvironment environment() const;
    PrinterHandle& printer() const { return *printer_; }
    const DriverContext& context() const { return context_; }
    Encrypt& translator() const { return *translator_; }
    const CapsDBDll& capsDB() const;

private:
    std::unique_ptr<PrinterHandle> printer_;
    DriverContext context_;
    std::unique_ptr<Encrypt> translator_;
};

// The caller's own handle, which stays open. Null without one.
std::unique_ptr<PrinterHandle> usePrinterHandle(HANDLE printer);
// The caller's handle or, without one, the printer of that name.
std::unique_ptr<PrinterHandle> usePrinterOfHeader(HANDLE printer, const WCHAR* name,
                                                  DWORD accessFlag);
