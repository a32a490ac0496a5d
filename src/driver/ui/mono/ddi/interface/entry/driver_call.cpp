/*
 * Puts together what one driver call works with: it owns the printer handle and the translator,
 * and takes the module's handle, lock and CapsDB library from the module state. The constructor
 * throws when the handle or the translator is missing, so printer() and translator() can
 * dereference without a check.
 */
#include "entry/driver_call.h"

#include "entry/module_state.h"
#include "foundation/system/checked_allocation.h"

DriverCall::DriverCall(std::unique_ptr<PrinterHandle> printer, DWORD callFlags)
    : printer_(std::move(printer)), context_(callFlags) {
    if (!printer_)
        throw BadAllocation("PrinterHandle.");
    translator_ = Encrypt::create(moduleState().module());
    if (!translator_)
        throw BadAllocation("Encrypt.");
}

// The printer handle is only lent, so the result mustn't be used after this object is gone.
PrinterEnvironment DriverCall::environment() const {
    return {moduleState().module(), &moduleState().lock(), printer_.get()};
}

const CapsDBDll& DriverCall::capsDB() const {
    return moduleState().capsDB();
}

std::unique_ptr<PrinterHandle> usePrinterHandle(HANDLE printer) {
    return printer ? std::make_unique<PrinterHandle>(printer, 0, 0) : nullptr;
}

std::unique_ptr<PrinterHandle> usePrinterOfHeader(HANDLE printer, const WCHAR* name,
                                                  DWORD accessFlag) {
    return printer ? std::make_unique<PrinterHandle>(printer, accessFlag, 0)
                   : PrinterHandle::create(name, accessFlag, 0);
}
