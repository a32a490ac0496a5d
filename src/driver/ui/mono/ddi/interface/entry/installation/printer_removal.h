#pragma once

#include "services/printer_environment.h"

// Deletes what was kept for a printer that goes, but nothing that another printer or user still
// needs.
void removePrinterData(const PrinterEnvironment& environment);
