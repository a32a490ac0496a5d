#include <debugapi.h>
#include <platform/control.h>

#include <cstdio>
#include <cstdlib>
#include <mutex>

#include "text/utf.h"

namespace platform {
namespace {

std::mutex handlerLock;
std::function<void(const std::u16string&)> debugHandler;

}  // namespace

void setDebugOutputHandler(std::function<void(const std::u16string&)> handler) {
    std::lock_guard lock(handlerLock);
    debugHandler = std::move(handler);
}

}  // namespace platform

void OutputDebugStringW(LPCWSTR text) {
    std::unique_lock lock(platform::handlerLock);
    auto handler = platform::debugHandler;
    lock.unlock();
    if (handler)
        handler(text);
    else if (std::getenv("PLATFORM_DEBUG"))
        std::fputs(platform::toUtf8(text).c_str(), stderr);
}
