#include "printschema/ticket_documents.h"

TicketHandler* TicketDocuments::printTicket() {
    if (!printTicket_)
        printTicket_ = TicketHandler::attach(ticket_);
    return printTicket_.get();
}

TicketHandler* TicketDocuments::printCapabilities() {
    if (!printCapabilities_ && call_ == TicketCall::Capabilities)
        printCapabilities_ = TicketHandler::createEmpty();
    return printCapabilities_.get();
}
