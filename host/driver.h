// The driver as a whole: its installation, and the events of which the spooler tells it.
#pragma once

#include <winddiui.h>

#include <string>

#include "printer.h"

extern const std::u16string driverName;

// Copies the driver's files, which lie beside this program, and registers them.
void installDriver();
// Does nothing while a printer uses it.
void uninstallUnusedDriver();

// One of PRINTER_EVENT_*. An event that the module has no export for is skipped with a message.
void sendPrinterEvent(const Printer& printer, std::u16string name, INT event);
