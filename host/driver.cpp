#include "driver.h"

#include <fileapi.h>

#include <algorithm>
#include <iostream>

#include "foundation/storage/ini_configuration.h"
#include "foundation/text/text_conversion.h"
#include "module.h"

const std::u16string driverName = u"Lumbex Printer Driver";

namespace {

constexpr LPCWSTR exportsModule = u"lumbexui.dll";

bool isDriverFile(std::u16string_view name) {
    constexpr std::u16string_view extensions[] = {u".dll", u".ini", u".cfz", u".psz",
                                                  u".dlz", u".ewz", u".miz", u".chk",
                                                  u".irj", u".rcf", u".rdj"};
    return std::any_of(std::begin(extensions), std::end(extensions),
                       [&](std::u16string_view extension) { return name.ends_with(extension); });
}

// The files beside this program that belong to the driver, each ending with a zero.
std::u16string listDriverFiles(const std::u16string& folder) {
    std::u16string files;
    for (const WCHAR* pattern : {u"lumbex*", u"zanres.dll"}) {
        WIN32_FIND_DATAW found;
        HANDLE search = FindFirstFileW((folder + pattern).c_str(), &found);
        if (search == INVALID_HANDLE_VALUE)
            continue;
        do {
            if (isDriverFile(found.cFileName))
                files.append(folder + found.cFileName).push_back(u'\0');
        } while (FindNextFileW(search, &found));
        FindClose(search);
    }
    return files;
}

void reportSkipped(const char* name) {
    std::cerr << wideToUtf8(exportsModule) << " doesn't export " << name
              << ": its event is skipped\n";
}

void sendDriverEvent(DWORD event, DRIVER_INFO_3W info) {
    Module module(info.pConfigFile);
    auto* driverEvent = module.find<decltype(DrvDriverEvent)>("DrvDriverEvent");
    if (!driverEvent)
        reportSkipped("DrvDriverEvent");
    else if (!driverEvent(event, 3, reinterpret_cast<BYTE*>(&info), 0))
        throw std::runtime_error("the driver failed in DrvDriverEvent");
}

// Calls the action with what the print system knows of the installed driver, if it is there.
template <class Action>
void withInstalledDriver(Action action) {
    DWORD count = 0;
    std::vector<BYTE> block =
        readBlock("can't list the drivers", [&](BYTE* buffer, DWORD size, DWORD* needed) {
            return EnumPrinterDriversW(nullptr, nullptr, 3, buffer, size, needed, &count);
        });
    auto* drivers = reinterpret_cast<const DRIVER_INFO_3W*>(block.data());
    auto* driver = std::find_if(drivers, drivers + count,
                                [](const DRIVER_INFO_3W& one) { return one.pName == driverName; });
    if (driver != drivers + count)
        action(*driver);
}

}  // namespace

void installDriver() {
    const std::u16string folder = getModuleFolder(nullptr);
    std::u16string name = driverName;
    std::u16string module = folder + exportsModule;
    std::u16string files = listDriverFiles(folder);
    DRIVER_INFO_3W info{};
    info.cVersion = 3;
    info.pName = name.data();
    // The rendering half isn't part of this driver: the module with the exports stands for it.
    info.pDriverPath = info.pDataFile = info.pConfigFile = module.data();
    info.pDependentFiles = files.data();
    if (!AddPrinterDriverExW(nullptr, 3, reinterpret_cast<const BYTE*>(&info),
                             APD_COPY_ALL_FILES | APD_COPY_FROM_DIRECTORY))
        throw systemError("can't install the driver from " + wideToUtf8(folder));
    withInstalledDriver([](const DRIVER_INFO_3W& installed) {
        sendDriverEvent(DRIVER_EVENT_INITIALIZE, installed);
    });
}

void uninstallUnusedDriver() {
    const std::vector<InstalledPrinter> printers = installedPrinters();
    if (std::any_of(printers.begin(), printers.end(),
                    [](const InstalledPrinter& one) { return one.driver == driverName; }))
        return;
    withInstalledDriver([](const DRIVER_INFO_3W& installed) {
        sendDriverEvent(DRIVER_EVENT_DELETE, installed);
        if (!DeletePrinterDriverExW(nullptr, nullptr, installed.pName, DPD_DELETE_UNUSED_FILES, 3))
            throw systemError("can't remove the driver");
    });
}

void sendPrinterEvent(const Printer& printer, std::u16string name, INT event) {
    Module module(printer.driverModule());
    auto* printerEvent = module.find<decltype(DrvPrinterEvent)>("DrvPrinterEvent");
    if (!printerEvent)
        reportSkipped("DrvPrinterEvent");
    else if (!printerEvent(name.data(), event, PRINTER_EVENT_FLAG_NO_UI, 0))
        throw std::runtime_error("the driver failed in DrvPrinterEvent");
}
