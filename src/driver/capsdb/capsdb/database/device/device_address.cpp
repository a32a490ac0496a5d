#include "database/device/device_address.h"

#include "foundation/win_spool.h"
#include "foundation/xcv_port_config.h"

namespace {

std::u16string portHostAddress(const std::u16string& printerName) {
    const auto printer = PrinterHandle::create(printerName.c_str(), 0, 0);
    const auto spooler = printer ? WinSpool::create(printer.get(), nullptr) : nullptr;
    Bytes block;
    if (!spooler || !spooler->getPrinter(2, block))
        return {};
    const auto* info = reinterpret_cast<const PRINTER_INFO_2W*>(block.data());
    if (!info->pPortName)
        return {};
    return XcvPortConfig(info->pPortName, info->pServerName ? info->pServerName : u"")
        .hostAddress();
}

}  // namespace

std::u16string findDeviceAddress(const std::u16string& printerName) {
    return printerName.empty() ? std::u16string() : portHostAddress(printerName);
}
