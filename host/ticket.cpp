/*
 * Prints as XML the print ticket for a printer's settings or, with the flag, the capabilities for
 * that ticket.
 */
#include <iostream>

#include "commands.h"
#include "print_tickets.h"
#include "public_fields.h"

void showTicket(Arguments& arguments) {
    const bool showsCapabilities = arguments.takeFlag("capabilities");
    const std::u16string printerName = arguments.take("PRINTER");
    const PrinterDriver driver(printerName);
    Devmode settings = driver.defaultSettings();
    for (const std::u16string& setting : arguments.takeRest())
        setField(*settings.get(), setting, driver);
    // The driver fits the changed fields together before the ticket is made from them.
    settings = driver.merge(settings);

    const PrintTickets tickets(printerName);
    const XmlDocument ticket = tickets.ticketOf(*settings.get());
    std::cout << readXml(showsCapabilities ? *tickets.capabilities(*ticket) : *ticket) << "\n";
}
