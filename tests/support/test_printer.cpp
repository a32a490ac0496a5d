#include "support/test_printer.h"

#include <platform/control.h>
#include <tcpxcv.h>
#include <windows.h>
#include <winspool.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace {

void require(bool done, const char* what) {
    if (!done)
        throw std::runtime_error(std::string(what) + ": error " + std::to_string(GetLastError()));
}

void addPort(const std::u16string& monitorName, const void* port, std::size_t size) {
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, SERVER_ACCESS_ADMINISTER};
    HANDLE monitor = nullptr;
    require(OpenPrinterW(monitorName.c_str(), &monitor, &defaults), "port monitor");
    DWORD needed = 0;
    DWORD status = ERROR_SUCCESS;
    const BOOL called = XcvDataW(monitor, u"AddPort", static_cast<const BYTE*>(port),
                                 static_cast<DWORD>(size), nullptr, 0, &needed, &status);
    ClosePrinter(monitor);
    require(called && status == ERROR_SUCCESS, "port");
}

}  // namespace

void addTestDriver(const std::u16string& name, const std::string& file,
                   const std::string& contents) {
    const std::filesystem::path folder = platform::root() + "/c/drivers";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / file) << contents;

    std::u16string driverName = name;
    std::u16string path = u"C:\\drivers\\" + std::u16string(file.begin(), file.end());
    DRIVER_INFO_3W driver{};
    driver.cVersion = 3;
    driver.pName = driverName.data();
    driver.pDriverPath = driver.pDataFile = driver.pConfigFile = path.data();
    require(AddPrinterDriverExW(nullptr, 3, reinterpret_cast<const BYTE*>(&driver),
                                APD_COPY_ALL_FILES | APD_COPY_FROM_DIRECTORY),
            "driver");
}

void addTestPrinter(const std::u16string& name, const std::u16string& driver,
                    const std::u16string& shareName, const std::u16string& port) {
    addTestDriver(driver);
    const std::size_t serverEnd = name.starts_with(u"\\\\") ? name.find(u'\\', 2) : name.npos;
    const std::u16string server = serverEnd == name.npos ? u"" : name.substr(0, serverEnd);
    std::u16string printerName = serverEnd == name.npos ? name : name.substr(serverEnd + 1);
    std::u16string driverName = driver;
    std::u16string share = shareName;
    std::u16string portName = port;
    PRINTER_INFO_2W info{};
    info.pPrinterName = printerName.data();
    info.pDriverName = driverName.data();
    info.pShareName = share.data();
    info.pPortName = portName.data();
    const HANDLE printer = AddPrinterW(server.c_str(), 2, reinterpret_cast<const BYTE*>(&info));
    require(printer, "printer");
    ClosePrinter(printer);
}

void setPrinterDevmode(const std::u16string& printerName, const DEVMODEW& devmode) {
    PRINTER_DEFAULTSW defaults{nullptr, nullptr, PRINTER_ALL_ACCESS};
    HANDLE printer = nullptr;
    require(OpenPrinterW(printerName.c_str(), &printer, &defaults), "printer");
    PRINTER_INFO_8W info{const_cast<DEVMODEW*>(&devmode)};
    const BOOL stored = SetPrinterW(printer, 8, reinterpret_cast<const BYTE*>(&info), 0);
    ClosePrinter(printer);
    require(stored, "printer's default");
}

void addNetworkPort(const std::u16string& server, std::u16string_view name,
                    std::u16string_view address, std::u16string_view community) {
    PORT_DATA_1 data{};
    data.dwVersion = 1;
    name.copy(data.sztPortName, MAX_PORTNAME_LEN - 1);
    address.copy(data.sztHostAddress, MAX_NETWORKNAME_LEN - 1);
    community.copy(data.sztSNMPCommunity, MAX_SNMP_COMMUNITY_STR_LEN - 1);
    addPort(server + u",XcvMonitor Standard TCP/IP Port", &data, sizeof(data));
}

void addLocalPort(const std::u16string& name) {
    addPort(u",XcvMonitor Local Port", name.c_str(), (name.size() + 1) * sizeof(WCHAR));
}
