#pragma once

#include <memory>

#include "foundation/capabilities/caps_db_if.h"
#include "foundation/capabilities/paper_db_if.h"
#include "services/printer_environment.h"

// The capabilities, which may be null, must outlive the object.
std::unique_ptr<PaperDB> createPaperDB(const PrinterEnvironment& environment, CapsDBIF* capsDB);
