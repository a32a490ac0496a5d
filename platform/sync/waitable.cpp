#include "sync/waitable.h"

#include <synchapi.h>

#include <chrono>
#include <thread>

DWORD WaitForSingleObject(HANDLE object, DWORD milliseconds) {
    auto waitable = platform::findObject<platform::Waitable>(object);
    return waitable ? waitable->wait(milliseconds) : WAIT_FAILED;
}

void Sleep(DWORD milliseconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}
