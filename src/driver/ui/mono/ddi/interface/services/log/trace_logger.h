#pragma once

#include <wingdi.h>

#include <atomic>
#include <cstddef>
#include <limits>
#include <mutex>
#include <span>
#include <string>
#include <type_traits>

#include "foundation/system/critical_section.h"

enum class ApiKind : INT {
    DrvPrinterEvent = 0,
    DrvConvertDevMode = 1,
    DrvDeviceCapabilities = 2,
    DrvDevicePropertySheets = 3,
    DrvDocumentPropertySheets = 4,
    DrvDocumentEvent = 5,
    DrvDriverEvent = 6,
    DrvQueryJobAttributes = 7,
    DrvUpgradePrinter = 8,
    DrvSplDeviceCaps = 9,
};

enum class LogPhase : INT {
    In = 0,
    OutWithArguments = 1,
    InBare = 2,
    OutBare = 3,
    OutWithArgumentsAndResult = 4,
    OutWithResult = 5,
};

// A buffer that the call may fill. The caller tells its size before the call, as that may change
// it.
struct LogBuffer {
    const void* data;
    std::size_t size;
};

// One argument or result of a logged call, a number or a pointer.
struct LogArgument {
    template <class T>
    LogArgument(T* pointer) : value(reinterpret_cast<ULONG_PTR>(pointer)) {}
    template <class T>
    requires std::is_integral_v<T> LogArgument(T number) : value(static_cast<ULONG_PTR>(number)) {}
    LogArgument(std::nullptr_t) : value(0) {}
    LogArgument(const LogBuffer& buffer) : LogArgument(buffer.data) { size = buffer.size; }

    ULONG_PTR value;
    // How much may be read behind a pointer.
    std::size_t size = std::numeric_limits<std::size_t>::max();
};
using LogArguments = std::span<const LogArgument>;

// Writes what happens at the module's border into log files, while these are switched on. Nothing
// here throws or changes the outcome of a call, the thread's last error included.
class TraceLogger {
public:
    // Takes up changed log settings; every export calls it first.
    void initialize(HMODULE module);

    // The arguments of the export in its own order, then its result, as the phase asks for them.
    template <class... Arguments>
    void logApi(ApiKind kind, LogPhase phase, const Arguments&... arguments) {
        const LogArgument list[] = {LogArgument(arguments)..., LogArgument(nullptr)};
        writeApi(kind, phase, LogArguments(list, sizeof...(arguments)));
    }
    // `row` counts in the table of the print-schema and fax interfaces.
    template <class... Arguments>
    void logPrintTicketApi(INT row, LogPhase phase, const Arguments&... arguments) {
        const LogArgument list[] = {LogArgument(arguments)..., LogArgument(nullptr)};
        writePrintTicketApi(row, phase, LogArguments(list, sizeof...(arguments)));
    }
    void logVariable(LogPhase phase, const WCHAR* functionName, const WCHAR* variableName,
                     const DEVMODEW* devmode);
    // The line goes to the folder of the printer, if both it and the lock are given.
    void logError(HANDLE printer, CriticalSection* lock, const WCHAR* functionName,
                  const char* message);

private:
    // A log has a new file every day.
    struct DailyLog {
        std::atomic<bool> isOn = false;
        std::u16string path;
        std::u16string date;
    };

    void writeApi(ApiKind kind, LogPhase phase, LogArguments arguments);
    void writePrintTicketApi(INT row, LogPhase phase, LogArguments arguments);

    void openTraceLog(HMODULE module, const std::u16string& date);
    void openDetailLog(const std::u16string& date);
    std::u16string pathOf(const DailyLog& log);
    std::u16string processLines();
    std::u16string errorFolder(HANDLE printer, CriticalSection* lock);

    // Guards the paths and names below; switches are read without it.
    std::mutex mutex_;
    DailyLog trace_;
    DailyLog detail_;
    std::atomic<bool> hasArguments_ = true;
    std::u16string processName_;
    // That of the first printer with an error.
    std::u16string errorFolder_;
};

// The exports' own records and error lines.
TraceLogger& exportLogger();
// Records of what the handlers behind the exports do with DEVMODEs.
TraceLogger& handlerLogger();
