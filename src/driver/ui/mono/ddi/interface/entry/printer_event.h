#pragma once

#include <windef.h>

// Handles one of PRINTER_EVENT_*. Throws when the printer can't be opened.
bool handlePrinterEvent(const WCHAR* printerName, INT event);
