#include "services/log/trace_logger.h"

#include <errhandlingapi.h>
#include <fileapi.h>
#include <processthreadsapi.h>
#include <shlwapi.h>
#include <sysinfoapi.h>

#include <cstdio>

#include "foundation/files/locked_files.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/system/environment.h"
#include "foundation/text/date_time.h"
#include "foundation/text/text_conversion.h"
#include "services/json_members.h"
#include "services/log/call_dump.h"
#include "services/log/devmode_dump.h"
#include "services/log/log_file.h"
#include "services/log/log_text.h"
#include "services/printer_storage.h"
#include "services/system_queries.h"

namespace {

// Whatever goes wrong in a log stays there.
template <class Work>
void quietly(Work work) {
    const DWORD lastError = GetLastError();
    try {
        work();
    } catch (...) {
    }
    SetLastError(lastError);
}

// Found once: the exports look for the settings of the logs at every call.
const std::u16string& commonFolder() {
    static const std::u16string folder = getCommonAppDataFolder();
    return folder;
}

bool exists(const std::u16string& path) {
    return PathFileExistsW(path.c_str()) != FALSE;
}

// One look for both settings, as nearly always there is neither.
bool hasAnySetting() {
    WIN32_FIND_DATAW found;
    const HANDLE search = FindFirstFileW((commonFolder() + u"\\*lsetting.json").c_str(), &found);
    if (search == INVALID_HANDLE_VALUE)
        return false;
    FindClose(search);
    return true;
}

std::u16string formatOrigin() {
    SYSTEMTIME now;
    GetLocalTime(&now);
    char text[96];
    const int length =
        std::snprintf(text, sizeof text, "[%02d%02d%02d_%02d%02d%02d_%03d: pid=%u tid=%x]",
                      now.wYear, now.wMonth, now.wDay, now.wHour, now.wMinute, now.wSecond,
                      now.wMilliseconds, GetCurrentProcessId(), GetCurrentThreadId());
    return {text, text + length};
}

bool isKnown(LogPhase phase) {
    return phase >= LogPhase::In && phase <= LogPhase::OutWithResult;
}

bool isWayIn(LogPhase phase) {
    return phase == LogPhase::In || phase == LogPhase::InBare;
}

std::u16string formatHeader(std::u16string_view category, LogPhase phase,
                            std::u16string_view function) {
    return std::u16string(category) + (isWayIn(phase) ? u"[IN]" : u"[OUT]") + formatOrigin() +
           std::u16string(function) + u"()\n";
}

// Empty for a call that isn't in its table.
std::u16string formatRecord(const LoggedCall* call, LogPhase phase, LogArguments arguments,
                            bool hasArguments) {
    if (!call || !isKnown(phase))
        return {};
    std::u16string record = formatHeader(call->category, phase, call->name);
    if (!hasArguments)
        return record;
    if (phase == LogPhase::In || phase == LogPhase::OutWithArguments ||
        phase == LogPhase::OutWithArgumentsAndResult)
        record += dumpArguments(*call, arguments, !isWayIn(phase));
    if (phase == LogPhase::OutWithArgumentsAndResult || phase == LogPhase::OutWithResult)
        record += dumpResult(*call, arguments.back());
    return record;
}

// Empty for a printer without a folder of its own.
std::u16string findErrorFolder(HANDLE handle, CriticalSection* lock) {
    PrinterHandle printer(handle, 0, 0);
    const std::u16string folder = getPrinterFolder(&printer, lock);
    if (!folder.empty() && !directoryExistsLocked(folder) && !isProtectedModeBrowserProcess())
        createDirectoryLocked(folder);
    return folder;
}

}  // namespace

void TraceLogger::initialize(HMODULE module) {
    quietly([&] {
        const bool mayBeOn = hasAnySetting();
        const bool isTraceOn = mayBeOn && exists(commonFolder() + u"\\lsetting.json");
        const bool isDetailOn = mayBeOn && exists(commonFolder() + u"\\detaillsetting.json");
        if (!isTraceOn)
            trace_.isOn = false;
        if (!isDetailOn)
            detail_.isOn = false;
        if (!isTraceOn && !isDetailOn)
            return;
        SYSTEMTIME now;
        GetLocalTime(&now);
        const std::u16string date =
            DateTime::fromSystemTime(now).formatDateTimeCompact().substr(0, 8);
        const std::lock_guard lock(mutex_);
        if (isTraceOn)
            openTraceLog(module, date);
        if (isDetailOn)
            openDetailLog(date);
    });
}

void TraceLogger::openTraceLog(HMODULE module, const std::u16string& date) {
    if (trace_.path.empty() || trace_.date != date) {
        // What is common to the names of the driver's modules.
        const std::u16string name = getModuleBaseName(module);
        if (name.size() <= 2)
            return;
        Bytes setting;
        readFileLocked(commonFolder() + u"\\lsetting.json", setting);
        hasArguments_ = readJsonStringMember(textUpToZero(setting), u"loglevel") != u"trace";
        trace_.path = commonFolder() + u"\\MORVA_DRV\\trace_" + name.substr(0, name.size() - 2) +
                      u"_" + date + u".log";
        trace_.date = date;
    }
    trace_.isOn = true;
}

void TraceLogger::openDetailLog(const std::u16string& date) {
    if (detail_.path.empty() || detail_.date != date) {
        detail_.path = commonFolder() + u"\\MORVA_DRV\\detail_" + date + u".log";
        detail_.date = date;
    }
    if (processName_.empty())
        processName_ = getProcessExecutableName();
    detail_.isOn = true;
}

void TraceLogger::writeApi(ApiKind kind, LogPhase phase, LogArguments arguments) {
    if (!trace_.isOn && !detail_.isOn)
        return;
    quietly([&] {
        const std::u16string record =
            formatRecord(findApiCall(kind), phase, arguments, hasArguments_);
        if (trace_.isOn)
            appendToLog(pathOf(trace_), record);
        if (detail_.isOn)
            appendToLog(pathOf(detail_), record + processLines());
    });
}

void TraceLogger::writePrintTicketApi(INT row, LogPhase phase, LogArguments arguments) {
    if (!detail_.isOn)
        return;
    quietly([&] {
        const std::u16string record =
            formatRecord(findProviderCall(row), phase, arguments, hasArguments_);
        appendToLog(pathOf(detail_), record + processLines());
    });
}

std::u16string TraceLogger::pathOf(const DailyLog& log) {
    const std::lock_guard lock(mutex_);
    return log.path;
}

std::u16string TraceLogger::processLines() {
    const std::lock_guard lock(mutex_);
    return logLine(u"-ProcessName=", processName_) + u"\n";
}

void TraceLogger::logVariable(LogPhase phase, const WCHAR* functionName, const WCHAR* variableName,
                              const DEVMODEW* devmode) {
    if (!detail_.isOn)
        return;
    quietly([&] {
        std::u16string record;
        if (functionName && phase <= LogPhase::OutBare)
            record = formatHeader(u"", phase, functionName);
        record += u"[Argument]\n";
        if (variableName)
            record += logLine(u"-pVariable_name=", variableName);
        appendToLog(pathOf(detail_), record + dumpPublicDevmode(devmode) + u"\n");
    });
}

void TraceLogger::logError(HANDLE printer, CriticalSection* lock, const WCHAR* functionName,
                           const char* message) {
    quietly([&] {
        const std::u16string folder = errorFolder(printer, lock);
        if (folder.empty())
            return;
        std::u16string line;
        if (message)
            line = u"[ERROR]" + formatOrigin() + (functionName ? functionName : u"") + u"() " +
                   multiByteToWide(message, getUiCodePage()) + u"\n";
        if (exists(folder + u"errorlogsetting.json"))
            appendToLog(folder + u"error.log", line);
        if (!isProtectedModeBrowserProcess())
            appendToLimitedLog(folder + u"error_record.log", folder + u"error_record_bak.log",
                               line);
    });
}

std::u16string TraceLogger::errorFolder(HANDLE printer, CriticalSection* lock) {
    {
        const std::lock_guard guard(mutex_);
        if (!errorFolder_.empty() || !printer || !lock)
            return errorFolder_;
    }
    // Not under the lock: the spooler may take its time.
    const std::u16string folder = findErrorFolder(printer, lock);
    const std::lock_guard guard(mutex_);
    if (errorFolder_.empty())
        errorFolder_ = folder;
    return errorFolder_;
}

TraceLogger& exportLogger() {
    static TraceLogger logger;
    return logger;
}

TraceLogger& handlerLogger() {
    static TraceLogger logger;
    return logger;
}
