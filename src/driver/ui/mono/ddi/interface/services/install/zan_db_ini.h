#pragma once

#include "services/printer_environment.h"

// Registers the models that the package serves in an ini file of the Windows folder, where the
// maker's other programs look for them. True when there is nothing to register.
bool registerModels(const PrinterEnvironment& environment);
