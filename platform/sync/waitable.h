// Objects that WaitForSingleObject takes.
#pragma once

#include <condition_variable>
#include <mutex>

#include "system/kernel_object.h"

namespace platform {

class Waitable : public KernelObject {
public:
    // Answers WAIT_OBJECT_0, WAIT_ABANDONED, WAIT_TIMEOUT or WAIT_FAILED.
    virtual DWORD wait(DWORD milliseconds) = 0;
};

// A thread or a process: it ends once, with a code.
class Execution : public Waitable {
public:
    DWORD wait(DWORD milliseconds) override;
    void end(DWORD code);
    // STILL_ACTIVE before the end.
    DWORD exitCode() const;

private:
    mutable std::mutex mutex_;
    std::condition_variable ended_;
    bool hasEnded_ = false;
    DWORD exitCode_ = 0;
};

}  // namespace platform
