#pragma once

#include "foundation/system/basic_types.h"
#include "services/printer_environment.h"

// The structures of the level, followed by the texts to which they point. False, with a count of 0,
// when there is none; the last error is then ERROR_SUCCESS, unless the printers can't be listed.
bool enumPrinters(DWORD flags, const WCHAR* serverName, DWORD level, Bytes& bytes, DWORD* count);

// Whether the printer is a connection to one of another machine. False when that can't be told.
bool isRemotePrinter(const PrinterEnvironment& environment);

// The community with which the printer's port reads from the device; the usual one unless the port
// is set to another.
std::u16string getPortSnmpCommunity(PrinterHandle* printer, CriticalSection* lock);
