#include "sync/waitable.h"

#include <errhandlingapi.h>
#include <processthreadsapi.h>
#include <synchapi.h>
#include <winerror.h>

#include <chrono>
#include <thread>

namespace platform {

DWORD Execution::wait(DWORD milliseconds) {
    std::unique_lock lock(mutex_);
    auto ended = [this] { return hasEnded_; };
    if (milliseconds == INFINITE)
        ended_.wait(lock, ended);
    else if (!ended_.wait_for(lock, std::chrono::milliseconds(milliseconds), ended))
        return WAIT_TIMEOUT;
    return WAIT_OBJECT_0;
}

void Execution::end(DWORD code) {
    std::lock_guard lock(mutex_);
    hasEnded_ = true;
    exitCode_ = code;
    ended_.notify_all();
}

DWORD Execution::exitCode() const {
    std::lock_guard lock(mutex_);
    return hasEnded_ ? exitCode_ : STILL_ACTIVE;
}

}  // namespace platform

DWORD WaitForSingleObject(HANDLE object, DWORD milliseconds) {
    auto waitable = platform::findObject<platform::Waitable>(object);
    return waitable ? waitable->wait(milliseconds) : WAIT_FAILED;
}

void Sleep(DWORD milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}
