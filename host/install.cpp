#include <iostream>

#include "capabilities.h"
#include "commands.h"
#include "driver.h"
#include "text.h"

void install(Arguments& arguments) {
    const std::u16string model = arguments.takeOption("model").value_or(usualModel);
    std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    // Throws for a model that the package lacks.
    StoredValues storedValues;
    Capabilities(programFolder() + u"\\lumbexcd.dll", model, storedValues);
    installDriver();

    std::u16string driver = driverName;
    std::u16string port = u"LPT1:";
    PRINTER_INFO_2W info{};
    info.pPrinterName = name.data();
    info.pPortName = port.data();
    info.pDriverName = driver.data();
    Printer printer(info);
    // What the driver would learn from the device.
    printer.setModelName(model);
    sendPrinterEvent(printer, name, PRINTER_EVENT_INITIALIZE);
    std::cout << "Installed " << toUtf8(name) << ", a " << toUtf8(model) << ".\n";
}
