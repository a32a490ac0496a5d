// A process behind a handle.
#pragma once

#include <condition_variable>
#include <mutex>

#include "sync/waitable.h"

namespace platform {

class Process : public Waitable {
public:
    explicit Process(DWORD id) : id_(id) {}

    DWORD id() const { return id_; }
    // Until its end.
    DWORD wait(DWORD milliseconds) override;
    void end(DWORD code);
    // STILL_ACTIVE before the end.
    DWORD exitCode() const;

private:
    DWORD id_;
    mutable std::mutex mutex_;
    std::condition_variable ended_;
    bool hasEnded_ = false;
    DWORD exitCode_ = 0;
};

// Also for the handle of the calling process, which is open without being opened. Null with the
// last error set for another kind of handle.
std::shared_ptr<Process> findProcess(HANDLE handle);

}  // namespace platform
