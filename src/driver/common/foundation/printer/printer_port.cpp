#include "foundation/printer/printer_port.h"

#include <winspool.h>

bool getPrinterPort(WinSpool& spooler, std::u16string& port, std::u16string& server) {
    Bytes block;
    if (!spooler.getPrinter(2, block))
        return false;
    const auto info = reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    port = info->pPortName ? info->pPortName : u"";
    server = info->pServerName ? info->pServerName : u"";
    return true;
}

bool getPrinterPort(const std::u16string& printerName, std::u16string& port,
                    std::u16string& server) {
    const auto printer = PrinterHandle::create(printerName.c_str(), 0, 0);
    return printer && getPrinterPort(*WinSpool::create(printer.get(), nullptr), port, server);
}
