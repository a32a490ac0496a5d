#include <algorithm>
#include <iostream>

#include "capabilities.h"
#include "commands.h"
#include "driver.h"
#include "foundation/files/file_version.h"
#include "foundation/files/locked_files.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

bool isInstalled(const std::u16string& name) {
    const std::vector<InstalledPrinter> printers = installedPrinters();
    return std::any_of(printers.begin(), printers.end(),
                       [&](const InstalledPrinter& one) { return one.name == name; });
}

// What setup files state about a driver.
void storeDriverVersion(Printer& printer) {
    const std::u16string module = printer.driverModule();
    if (const auto version = FileVersion::create(module))
        printer.setText(u"common_scope::DriverProductVersion", version->getFileVersion());
    const DateTime date = getLocalFileTimeLocked(module);
    printer.setText(
        u"common_scope::Date",
        toWideNumber(date.month) + u'/' + toWideNumber(date.day) + u'/' + toWideNumber(date.year));
}

// As after the installation of a newer driver.
void upgrade(const std::u16string& name) {
    installDriver();
    Printer printer(name, PRINTER_ALL_ACCESS);
    storeDriverVersion(printer);
    sendPrinterEvent(printer, name, PRINTER_EVENT_INITIALIZE);
    std::cout << "Upgraded " << wideToUtf8(name) << ".\n";
}

// Without a model, the driver learns it from the device.
void addPrinter(std::u16string name, std::u16string port, const std::u16string& model) {
    std::u16string driver = driverName;
    PRINTER_INFO_2W info{};
    info.pPrinterName = name.data();
    info.pPortName = port.data();
    info.pDriverName = driver.data();
    Printer printer(info);
    if (!model.empty())
        printer.setModelName(model);
    storeDriverVersion(printer);
    sendPrinterEvent(printer, name, PRINTER_EVENT_INITIALIZE);
}

}  // namespace

void install(Arguments& arguments) {
    const auto givenModel = arguments.takeOption("model");
    const auto address = arguments.takeOption("address");
    const std::u16string name = arguments.take("PRINTER");
    arguments.finish();
    if (!givenModel && !address && isInstalled(name))
        return upgrade(name);

    const std::u16string model = givenModel.value_or(address ? u"" : usualModel);
    // Throws for a model that the package lacks.
    StoredValues storedValues;
    if (!model.empty())
        Capabilities(getModuleFolder(nullptr) + u"lumbexcd.dll", model, storedValues);
    installDriver();
    try {
        addPrinter(name, address ? addNetworkPort(*address) : u"LPT1:", model);
    } catch (...) {
        uninstallUnusedDriver();
        throw;
    }
    std::cout << "Installed " << wideToUtf8(name) << ", a " << wideToUtf8(Printer(name).modelName())
              << ".\n";
}
