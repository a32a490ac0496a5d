#include "support/test_printer.h"

#include <windows.h>
#include <winspool.h>

#include <stdexcept>

namespace {

void require(bool done, const char* what) {
    if (!done)
        throw std::runtime_error(std::string(what) + ": error " + std::to_string(GetLastError()));
}

void addDriver(std::u16string name) {
    std::u16string file = u"C:\\sample.dll";
    const HANDLE created = CreateFileW(file.c_str(), GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS,
                                       FILE_ATTRIBUTE_NORMAL, nullptr);
    require(created != INVALID_HANDLE_VALUE, "driver file");
    CloseHandle(created);
    DRIVER_INFO_3W driver{};
    driver.cVersion = 3;
    driver.pName = name.data();
    driver.pDriverPath = driver.pDataFile = driver.pConfigFile = file.data();
    require(AddPrinterDriverExW(nullptr, 3, reinterpret_cast<const BYTE*>(&driver),
                                APD_COPY_ALL_FILES | APD_COPY_FROM_DIRECTORY),
            "driver");
}

}  // namespace

void addTestPrinter(const std::u16string& name, const std::u16string& driver,
                    const std::u16string& shareName, const std::u16string& port) {
    addDriver(driver);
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
