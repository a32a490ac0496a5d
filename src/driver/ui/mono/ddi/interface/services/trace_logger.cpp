#include "services/trace_logger.h"

// Logging is off.

void TraceLogger::initialize(HMODULE) {}

void TraceLogger::logVariable(LogPhase, const WCHAR*, const WCHAR*, const DEVMODEW*) {}

void TraceLogger::logError(HANDLE, CriticalSection*, const WCHAR*, const char*) {}

void TraceLogger::writeApi(ApiKind, LogPhase, LogArguments) {}

void TraceLogger::writePrintTicketApi(INT, LogPhase, LogArguments) {}

TraceLogger& exportLogger() {
    static TraceLogger logger;
    return logger;
}

TraceLogger& handlerLogger() {
    static TraceLogger logger;
    return logger;
}
