#pragma once

#include "foundation/printer/printer_handle.h"
#include "foundation/system/critical_section.h"

// What one call of the printer interface lends to all that it makes: lumbexui itself, the module's
// lock, and the printer.
struct PrinterEnvironment {
    HMODULE module = nullptr;
    CriticalSection* lock = nullptr;
    PrinterHandle* printer = nullptr;

    bool complete() const { return module && lock && printer; }
};
