#pragma once

#include <memory>

#include "entry/caps_db_dll.h"
#include "entry/driver_context.h"
#include "foundation/caps_db_if.h"
#include "services/printer_environment.h"

// The capabilities database of lumbexcd for one printer, opened when it is first asked.
class CapsDB : public CapsDBIF {
public:
    // Without a binding the object makes its own. All arguments must outlive it.
    static std::unique_ptr<CapsDB> create(const PrinterEnvironment& environment,
                                          const CapsDBDll* binding, const DriverContext* context,
                                          CapsExtensionHost* extensions);
};
