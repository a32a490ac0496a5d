#include "window/optional_features.h"

#include <commctrl.h>
#include <platform/control.h>
#include <platform/person.h>
#include <winbase.h>

#include "platform_ui/support/window_fixture.h"

namespace {

TEST_F(WindowTest, theWheelTurnsWhatLiesUnderThePointer) {
    const HWND edit = add(u"Edit", u"", WS_TABSTOP, 5, {10, 10, 100, 32});
    const HWND picture = add(u"Static", u"", 0, 6, {10, 50, 110, 110});
    std::vector<int> turns;
    answers[WM_MOUSEWHEEL] = [&](WPARAM wParam, LPARAM) {
        turns.push_back(static_cast<SHORT>(HIWORD(wParam)));
        return TRUE;
    };
    show();
    SetFocus(edit);
    installMouseWheelHook();
    installMouseWheelHook();
    platform::turnWheel(picture, -1);
    removeMouseWheelHook();
    removeMouseWheelHook();
    EXPECT_EQ(turns, std::vector<int>{-120});
    EXPECT_EQ(GetFocus(), edit);
}

HANDLE released = nullptr;

HANDLE WINAPI createContext(const ACTCTXW* context) {
    const bool isManifestOfSheets = context->lpSource == std::u16string(u"C:\\sheets.dll") &&
                                    context->lpResourceName == MAKEINTRESOURCEW(2);
    return isManifestOfSheets ? reinterpret_cast<HANDLE>(7) : INVALID_HANDLE_VALUE;
}
void WINAPI releaseContext(HANDLE context) {
    released = context;
}

TEST(ActivationContext, isMadeWhereTheSystemKnowsThem) {
    EXPECT_EQ(createActivationContext(u"C:\\sheets.dll"), INVALID_HANDLE_VALUE);
    platform::setModuleExports(u"KERNEL32.DLL",
                               {{"CreateActCtxW", reinterpret_cast<FARPROC>(createContext)},
                                {"ReleaseActCtx", reinterpret_cast<FARPROC>(releaseContext)}});
    const HANDLE context = createActivationContext(u"C:\\sheets.dll");
    EXPECT_EQ(context, reinterpret_cast<HANDLE>(7));
    releaseActivationContext(context);
    EXPECT_EQ(released, context);
    releaseActivationContext(INVALID_HANDLE_VALUE);
    EXPECT_EQ(released, context);
    platform::setModuleExports(u"KERNEL32.DLL", {});
}

}  // namespace
