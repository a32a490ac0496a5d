#include <dlfcn.h>
#include <platform/control.h>
#include <platform/import_slots.h>
#include <winuser.h>

#include <cstdio>
#include <string>

#include "system/handler.h"
#include "text/utf.h"

namespace platform {
namespace {

Handler<int(const MessageBoxCall&)> messageBoxHandler;

int defaultButton(UINT type) {
    return (type & 0xF) == MB_YESNO ? IDYES : IDOK;
}

// The window library lies beside this one. Only a process that shows a box needs it.
int showInWindow(const MessageBoxCall& call) {
    using Show = int (*)(HWND, LPCWSTR, LPCWSTR, UINT);
    static const auto show = [] {
        Dl_info self{};
        dladdr(&messageBoxHandler, &self);
        const std::string path = self.dli_fname;
        const std::string folder = path.substr(0, path.rfind('/') + 1);
        void* library = dlopen((folder + "libplatform_ui.so").c_str(), RTLD_NOW | RTLD_LOCAL);
        return library ? reinterpret_cast<Show>(dlsym(library, "showMessageBox")) : nullptr;
    }();
    return show ? show(call.owner, call.text.c_str(), call.caption.c_str(), call.type) : 0;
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
    if (const int answer = showInWindow(call))
        return answer;
    std::fprintf(stderr, "[%s] %s\n", toUtf8(call.caption).c_str(), toUtf8(call.text).c_str());
    return defaultButton(type);
}
