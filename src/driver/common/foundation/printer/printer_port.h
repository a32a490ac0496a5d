#pragma once

#include "foundation/printer/win_spool.h"

// The port and, on another machine, the server of a printer. False when it can't be asked.
bool getPrinterPort(WinSpool& spooler, std::u16string& port, std::u16string& server);
bool getPrinterPort(const std::u16string& printerName, std::u16string& port,
                    std::u16string& server);
