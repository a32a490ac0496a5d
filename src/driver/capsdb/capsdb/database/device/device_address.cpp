#include "database/device/device_address.h"

#include <windows.h>

#include "database/device/qel_api_device.h"
#include "database/device/wsd_device_locator.h"
#include "foundation/printer/printer_port.h"
#include "foundation/printer/xcv_port_config.h"
#include "foundation/storage/stored_values.h"
#include "foundation/text/text_conversion.h"

namespace {

constexpr std::u16string_view defaultReadCommunity = u"public";

// A text among the printer's data; empty when there is none.
std::u16string readPrinterText(WinSpool& spooler, const WCHAR* name) {
    DWORD type = 0;
    Bytes bytes;
    return spooler.getDataToVector(name, &type, bytes) ? textFromBytes(bytes) : u"";
}

// "address:port"
std::u16string novellDeviceAddress(WinSpool& spooler) {
    const std::u16string text = readPrinterText(spooler, u"NovellSNMPAddressAndPort");
    return text.substr(0, text.rfind(u':'));
}

std::u16string qelApiPrinterAddress(const std::u16string& printerName) {
    const UINT codePage = getUiCodePage();
    return multiByteToWide(qelDeviceAddress(wideToMultiByte(printerName, codePage)), codePage);
}

// The host of a port that is named by a web address.
std::u16string urlPortHost(const std::u16string& portName) {
    if (portName.find(u"http://") == portName.npos && portName.find(u"https://") == portName.npos)
        return {};
    std::u16string host = portName.substr(portName.find(u"//") + 2);
    // More colons belong to an IPv6 address.
    if (const std::size_t colon = host.find(u':'); colon != host.npos && colon == host.rfind(u':'))
        host.resize(colon);
    return host.substr(0, host.find(u'/'));
}

}  // namespace

std::u16string findDeviceAddress(const std::u16string& printerName) {
    if (printerName.empty())
        return {};
    const auto printer = PrinterHandle::create(printerName.c_str(), 0, 0);
    const auto spooler = printer ? WinSpool::create(printer.get(), nullptr) : nullptr;
    std::u16string port, server, address;
    if (spooler && getPrinterPort(*spooler, port, server))
        address = XcvPortConfig(port, server).hostAddress();
    if (address.empty() && spooler)
        address = novellDeviceAddress(*spooler);
    if (address.empty())
        address = qelApiPrinterAddress(printerName);
    if (address.empty() && !port.empty())
        address = wsdDeviceAddress(port);
    return address.empty() ? urlPortHost(port) : address;
}

std::u16string findSnmpCommunity(const std::u16string& printerName) {
    const auto printer = PrinterHandle::create(printerName.c_str(), 0, 0);
    const auto spooler = printer ? WinSpool::create(printer.get(), nullptr) : nullptr;
    std::u16string port, server, community;
    if (spooler && getPrinterPort(*spooler, port, server))
        community = XcvPortConfig(port, server).snmpCommunity();
    if (community.empty() && spooler)
        community = readPrinterText(*spooler, u"NovellSNMPCommunityName");
    return community.empty() ? std::u16string(defaultReadCommunity) : community;
}
