#include <algorithm>
#include <iostream>

#include "commands.h"
#include "driver.h"
#include "text.h"

void removePrinter(Arguments& arguments) {
    std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    Printer printer(name, PRINTER_ALL_ACCESS);
    sendPrinterEvent(printer, name, PRINTER_EVENT_DELETE);
    if (!DeletePrinter(printer.handle()))
        throw systemError("can't remove " + toUtf8(name));
    std::vector<InstalledPrinter> left = installedPrinters();
    if (std::none_of(left.begin(), left.end(),
                     [](const InstalledPrinter& one) { return one.driver == driverName; }))
        uninstallDriver();
    std::cout << "Removed " << toUtf8(name) << ".\n";
}
