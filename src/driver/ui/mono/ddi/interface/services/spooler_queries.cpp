#include "services/spooler_queries.h"

#include <winspool.h>

#include "foundation/stored_values.h"
#include "foundation/win_spool.h"
#include "foundation/xcv_port_config.h"

namespace {

const std::u16string defaultReadCommunity = u"public";

bool readPort(WinSpool& spooler, std::u16string& port, std::u16string& server) {
    Bytes block;
    if (!spooler.getPrinter(2, block))
        return false;
    const auto info = reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    port = info->pPortName ? info->pPortName : u"";
    server = info->pServerName ? info->pServerName : u"";
    return true;
}

}  // namespace

bool enumPrinters(DWORD flags, const WCHAR* serverName, DWORD level, Bytes& bytes, DWORD* count) {
    if (!count)
        return false;
    *count = 0;
    bool listed = false;
    const bool found = readWholeValue(bytes, [&](BYTE* data, DWORD size, DWORD* needed) {
        return listed = EnumPrintersW(flags, serverName, level, data, size, needed, count);
    });
    if (listed)
        SetLastError(ERROR_SUCCESS);
    return found;
}

std::u16string getPortSnmpCommunity(PrinterHandle* printer, CriticalSection* lock) {
    std::u16string port;
    std::u16string server;
    readPort(*WinSpool::create(printer, lock), port, server);
    const std::u16string community =
        port.empty() ? port : XcvPortConfig(port, server).snmpCommunity();
    return community.empty() ? defaultReadCommunity : community;
}

bool getPrinterPort(const std::u16string& printerName, std::u16string& port,
                    std::u16string& server) {
    const auto printer = PrinterHandle::create(printerName.c_str(), 0, 0);
    return printer && readPort(*WinSpool::create(printer.get(), nullptr), port, server);
}
