#include "support/printers.h"

#include <gtest/gtest.h>
#include <platform/control.h>
#include <windows.h>

#include <filesystem>
#include <fstream>

void addTestDriver(const std::u16string& name, const std::string& file,
                   const std::string& contents) {
    std::filesystem::path folder = platform::root() + "/c/drivers";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / file) << contents;

    std::u16string driver = name;
    std::u16string path = u"C:\\drivers\\" + std::u16string(file.begin(), file.end());
    DRIVER_INFO_3W info{};
    info.cVersion = 3;
    info.pName = driver.data();
    info.pDriverPath = info.pDataFile = info.pConfigFile = path.data();
    ASSERT_TRUE(AddPrinterDriverExW(nullptr, 3, reinterpret_cast<const BYTE*>(&info),
                                    APD_COPY_ALL_FILES | APD_COPY_FROM_DIRECTORY))
        << GetLastError();
}

void addTestPrinter(const std::u16string& name, const std::u16string& driver,
                    const std::u16string& port, const std::u16string& server) {
    addTestDriver(driver);
    std::u16string texts[] = {name, driver, port};
    PRINTER_INFO_2W info{};
    info.pPrinterName = texts[0].data();
    info.pDriverName = texts[1].data();
    info.pPortName = texts[2].data();
    HANDLE printer = AddPrinterW(server.c_str(), 2, reinterpret_cast<const BYTE*>(&info));
    ASSERT_TRUE(printer) << GetLastError();
    ClosePrinter(printer);
}
