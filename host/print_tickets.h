#pragma once

#include <msxml6.h>
#include <prdrvcom.h>

#include "foundation/system/com_pointer.h"
#include "module.h"
#include "printer.h"

using XmlDocument = ComPointer<IXMLDOMDocument2>;

// A printer's driver as the print-ticket service reaches it. Each operation throws when the driver
// fails.
class PrintTickets {
public:
    explicit PrintTickets(const std::u16string& printerName);
    ~PrintTickets();

    // Both sizes count in the DEVMODE.
    XmlDocument ticketOf(DEVMODEW& settings) const;
    // What the settings of a ticket leave.
    XmlDocument capabilities(IXMLDOMDocument2& ticket) const;

private:
    Printer printer_;
    Module module_;
    ComPointer<IPrintTicketProvider> provider_;
};

// On indented lines.
std::string readXml(IXMLDOMDocument2& document);
