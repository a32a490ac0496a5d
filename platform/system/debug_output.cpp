#include <debugapi.h>
#include <platform/control.h>

#include <cstdio>
#include <cstdlib>

#include "system/handler.h"
#include "text/utf.h"

namespace platform {
namespace {

Handler<void(const std::u16string&)> debugHandler;

}  // namespace

void setDebugOutputHandler(std::function<void(const std::u16string&)> handler) {
    debugHandler.set(std::move(handler));
}

}  // namespace platform

void OutputDebugStringW(LPCWSTR text) {
    if (auto handler = platform::debugHandler.get())
        handler(text);
    else if (std::getenv("PLATFORM_DEBUG"))
        std::fputs(platform::toUtf8(text).c_str(), stderr);
}
