/*
 * Lists the installed printers on the console, each by name with its driver and port beneath, and
 * says so when there is none.
 */
#include <iostream>

#include "commands.h"
#include "foundation/text/text_conversion.h"
#include "printer.h"

void listPrinters(Arguments& arguments) {
    arguments.finish();

    std::vector<InstalledPrinter> printers = installedPrinters();
    for (const InstalledPrinter& printer : printers)
        std::cout << wideToUtf8(printer.name) << "\n    driver " << wideToUtf8(printer.driver)
                  << ", port " << wideToUtf8(printer.port) << "\n";
    if (printers.empty())
        std::cout << "No printer is installed.\n";
}
