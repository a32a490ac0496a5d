// A process behind a handle.
#pragma once

#include "sync/waitable.h"

namespace platform {

class Process : public Execution {
public:
    explicit Process(DWORD id) : id_(id) {}
    DWORD id() const { return id_; }

private:
    DWORD id_;
};

// Also for the handle of the calling process, which is open without being opened. Null with the
// last error set for another kind of handle.
std::shared_ptr<Process> findProcess(HANDLE handle);

}  // namespace platform
