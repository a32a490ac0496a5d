#pragma once

#include <new>
#include <tuple>

#include "entry/module_state.h"
#include "services/log/trace_logger.h"

// The frame around every export: a record on the way in and on every way out, and no exception
// reaches the host.
template <class... Arguments>
class ExportFrame {
public:
    // `exit` tells what the last record holds.
    ExportFrame(ApiKind kind, LogPhase exit, const Arguments&... arguments)
        : kind_(kind), exit_(exit), arguments_(arguments...) {
        exportLogger().initialize(moduleState().module());
        log(LogPhase::In);
    }

    // From now on, failures are written to the printer's error log.
    void logErrors(const WCHAR* functionName, HANDLE printer) {
        functionName_ = functionName;
        printer_ = printer;
    }

    // Answers what the work answers, or `failure` when it throws. The last error stays as the work
    // left it: the logger doesn't touch it.
    template <class Result, class Work>
    Result run(Result failure, Work work) {
        Result result = failure;
        try {
            result = work();
        } catch (const std::bad_alloc& error) {
            logError(error.what());
        } catch (...) {
            logError("Unknown");
        }
        if (exit_ == LogPhase::OutWithResult)
            exportLogger().logApi(kind_, exit_, result);
        else
            log(exit_);
        return result;
    }

private:
    void log(LogPhase phase) {
        std::apply([&](const auto&... all) { exportLogger().logApi(kind_, phase, all...); },
                   arguments_);
    }
    void logError(const char* message) {
        if (functionName_)
            exportLogger().logError(printer_, &moduleState().lock(), functionName_, message);
    }

    ApiKind kind_;
    LogPhase exit_;
    std::tuple<Arguments...> arguments_;
    const WCHAR* functionName_ = nullptr;
    HANDLE printer_ = nullptr;
};

// For exports whose handlers write records of their own.
inline void prepareHandlerLogger() {
    handlerLogger().initialize(moduleState().module());
}
