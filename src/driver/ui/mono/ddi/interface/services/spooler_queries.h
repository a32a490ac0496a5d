#pragma once

#include <string>

#include "services/printer_environment.h"

// Whether the printer is a connection to one of another machine. False when that can't be told.
bool isRemotePrinter(const PrinterEnvironment& environment);

// The community with which the printer's port reads from the device; the usual one unless the port
// is set to another.
std::u16string getPortSnmpCommunity(PrinterHandle* printer, CriticalSection* lock);
