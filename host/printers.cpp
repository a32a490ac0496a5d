#include <iostream>

#include "commands.h"
#include "printer.h"
#include "text.h"

void listPrinters(Arguments& arguments) {
    arguments.finish();

    std::vector<InstalledPrinter> printers = installedPrinters();
    for (const InstalledPrinter& printer : printers)
        std::cout << toUtf8(printer.name) << "\n    driver " << toUtf8(printer.driver) << ", port "
                  << toUtf8(printer.port) << "\n";
    if (printers.empty())
        std::cout << "No printer is installed.\n";
}
