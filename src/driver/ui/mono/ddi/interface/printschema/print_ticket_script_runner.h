#pragma once

#include <string>

#include "entry/driver_call.h"
#include "printschema/ticket_documents.h"
#include "services/record/drv_devmode.h"

class TraceLogger;

// Runs the entry functions of the driver's print-schema scripts for one printer. Every run has an
// environment of its own, and nothing of it reaches the next.
class PrintTicketScriptRunner {
public:
    // Keeps what it knows of a printer when it is bound to the same handle again. Throws when there
    // is no printer.
    void bindPrinter(HANDLE printer);

    // `input` null stands for the driver's default; `output`, which may be null, receives the
    // settings as the script leaves them. `result` is the text that the function answers. False
    // stands for any failure; nothing throws.
    bool run(const char* entryFunction, TicketDocuments& documents, std::string& result,
             const DEVMODEW* input, DrvDevmode_S* output, TraceLogger* logger);

private:
    std::unique_ptr<DriverCall> call_;
};
