#include <platform/control.h>
#include <platform/import_slots.h>
#include <winuser.h>

#include <cstdio>

#include "system/handler.h"
#include "text/utf.h"

namespace platform {
namespace {

Handler<int(const MessageBoxCall&)> messageBoxHandler;

int defaultButton(UINT type) {
    return (type & 0xF) == MB_YESNO ? IDYES : IDOK;
}

}  // namespace

void setMessageBoxHandler(std::function<int(const MessageBoxCall&)> handler) {
    messageBoxHandler.set(std::move(handler));
}

}  // namespace platform

int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
    return systemMessageBoxW(owner, text, caption, type);
}

int systemMessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
    using namespace platform;
    // Without a caption the system writes this one.
    MessageBoxCall call{owner, text ? text : u"", caption ? caption : u"Error", type};
    if (auto handler = messageBoxHandler.get())
        return handler(call);
    std::fprintf(stderr, "[%s] %s\n", toUtf8(call.caption).c_str(), toUtf8(call.text).c_str());
    return defaultButton(type);
}
