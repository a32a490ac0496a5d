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

// The printer's port, and the spooler's data about it.
struct OpenedPort {
    explicit OpenedPort(const std::u16string& printerName)
        : printer(PrinterHandle::create(printerName.c_str(), 0, 0)),
          spooler(printer ? WinSpool::create(printer.get(), nullptr) : nullptr),
          isFound(spooler && getPrinterPort(*spooler, name, server)) {}

    std::unique_ptr<PrinterHandle> printer;
    std::unique_ptr<WinSpool> spooler;
    std::u16string name;
    std::u16string server;
    bool isFound;
};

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
    const OpenedPort port(printerName);
    std::u16string address;
    if (port.isFound)
        address = XcvPortConfig(port.name, port.server).hostAddress();
    if (address.empty() && port.spooler)
        address = novellDeviceAddress(*port.spooler);
    if (address.empty())
        address = qelApiPrinterAddress(printerName);
    if (address.empty() && !port.name.empty())
        address = wsdDeviceAddress(port.name);
    return address.empty() ? urlPortHost(port.name) : address;
}

std::u16string findSnmpCommunity(const std::u16string& printerName) {
    const OpenedPort port(printerName);
    std::u16string community;
    if (port.isFound)
        community = XcvPortConfig(port.name, port.server).snmpCommunity();
    if (community.empty() && port.spooler)
        community = readPrinterText(*port.spooler, u"NovellSNMPCommunityName");
    return community.empty() ? std::u16string(defaultReadCommunity) : community;
}
