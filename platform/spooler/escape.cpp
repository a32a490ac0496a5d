#include <platform/control.h>
#include <wingdi.h>

#include "system/handler.h"

namespace platform {
namespace {

Handler<int(HDC, int, char*, int)> escapeHandler;

}  // namespace

void setEscapeHandler(std::function<int(HDC, int, char*, int)> handler) {
    escapeHandler.set(std::move(handler));
}

}  // namespace platform

int ExtEscape(HDC context, int request, int, LPCSTR, int outputSize, LPSTR output) {
    const auto handler = platform::escapeHandler.get();
    return handler ? handler(context, request, output, outputSize) : 0;
}
