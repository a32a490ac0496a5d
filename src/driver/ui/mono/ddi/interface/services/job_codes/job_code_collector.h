#pragma once

#include "foundation/system/basic_types.h"
#include "services/job_codes/encrypt.h"
#include "services/printer_environment.h"

// A settings stream of what the job-code module knows of a printer's user. False, with the output
// as it was, for a printer without a second graphics module, which alone used the module's own
// store.
bool collectJobCode(const PrinterEnvironment& environment, Encrypt& translator, Bytes& stream);
