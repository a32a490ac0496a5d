#include "services/spooler_queries.h"

#include <errhandlingapi.h>
#include <winerror.h>
#include <winspool.h>

#include "foundation/printer/printer_port.h"
#include "foundation/printer/xcv_port_config.h"

namespace {

const std::u16string defaultReadCommunity = u"public";

}  // namespace

bool isRemotePrinter(const PrinterEnvironment& environment) {
    Bytes block;
    return WinSpool::create(environment.printer, environment.lock)->getPrinter(2, block) &&
           reinterpret_cast<const PRINTER_INFO_2W*>(block.data())->pServerName;
}

std::u16string getPortSnmpCommunity(PrinterHandle* printer, CriticalSection* lock) {
    std::u16string port;
    std::u16string server;
    getPrinterPort(*WinSpool::create(printer, lock), port, server);
    const std::u16string community =
        port.empty() ? port : XcvPortConfig(port, server).snmpCommunity();
    return community.empty() ? defaultReadCommunity : community;
}
