#pragma once

#include "printschema/ticket_handler.h"

enum class TicketCall { Conversion = 0, Capabilities = 1, Validation = 2 };

// The documents of one call of the provider, wrapped when a script first asks for them.
class TicketDocuments {
public:
    // The ticket, which may be null, stays the caller's.
    TicketDocuments(TicketCall call, IXMLDOMDocument2* ticket) : call_(call), ticket_(ticket) {}

    // Null without a ticket.
    TicketHandler* printTicket();
    // A new document; null in a call that isn't about capabilities.
    TicketHandler* printCapabilities();

private:
    TicketCall call_;
    IXMLDOMDocument2* ticket_;
    std::unique_ptr<TicketHandler> printTicket_;
    std::unique_ptr<TicketHandler> printCapabilities_;
};
