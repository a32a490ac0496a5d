/*
 * Takes a printer out of the system, then calls for an unused driver to go.
 */
#include <iostream>

#include "commands.h"
#include "driver.h"
#include "foundation/text/text_conversion.h"

void removePrinter(Arguments& arguments) {
    std::u16string name = arguments.take("PRINTER");
    arguments.finish();

    Printer printer(name, PRINTER_ALL_ACCESS);
    // Sent first, while the printer still exists.
    sendPrinterEvent(printer, name, PRINTER_EVENT_DELETE);
    if (!DeletePrinter(printer.handle()))
        throw systemError("can't remove " + wideToUtf8(name));
    uninstallUnusedDriver();
    std::cout << "Removed " << wideToUtf8(name) << ".\n";
}
