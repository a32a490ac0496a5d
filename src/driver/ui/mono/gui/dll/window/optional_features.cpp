#include "window/optional_features.h"

#include <commctrl.h>
#include <winbase.h>
#include <winerror.h>

#include <algorithm>
#include <memory>

#include "foundation/system/dll_file.h"
#include "foundation/system/scope_guard.h"
#include "window/thread_value.h"

namespace {

// Below this version of the common controls there are no visual styles.
constexpr DWORD themedVersion = 6;

constexpr WORD manifestResource = 2;

std::unique_ptr<DllFile> openKernel() {
    return DllFile::create(u"KERNEL32.DLL", false);
}

// Of the calling thread.
ThreadValue<HHOOK> wheelHook;

LRESULT CALLBACK threadMessageHook(int code, WPARAM message, LPARAM record) {
    if (!wheelHook)
        return 0;
    if (code < 0 || message != WM_MOUSEWHEEL || !record)
        return CallNextHookEx(wheelHook, code, message, record);
    const auto* mouse = reinterpret_cast<const MOUSEHOOKSTRUCTEX*>(record);
    const HWND target = WindowFromPoint(mouse->pt);
    const LPARAM point = MAKELPARAM(static_cast<WORD>(mouse->pt.x), static_cast<WORD>(mouse->pt.y));
    if (SendMessageW(target, WM_MOUSEWHEEL, mouse->mouseData, point) != 0)
        SetFocus(target);
    return 1;
}

SIZE getClientSize(HWND window) {
    RECT area{};
    GetClientRect(window, &area);
    return {area.right, area.bottom};
}

// Where the tab's texture begins, seen from the page.
POINT getTextureOrigin(HWND tab, HWND page, SIZE part) {
    RECT display{};
    GetClientRect(tab, &display);
    SendMessageW(tab, TCM_ADJUSTRECT, FALSE, reinterpret_cast<LPARAM>(&display));
    MapWindowPoints(tab, page, reinterpret_cast<POINT*>(&display), 2);
    return {std::min(display.left % part.cx, 0), std::min(display.top % part.cy, 0)};
}

}  // namespace

DWORD getComCtlMajorVersion() {
    const std::unique_ptr<DllFile> library = DllFile::create(u"comctl32.dll", false);
    const auto getVersion =
        library ? library->function<DLLGETVERSIONPROC>("DllGetVersion") : nullptr;
    DLLVERSIONINFO version{};
    version.cbSize = sizeof version;
    return getVersion && getVersion(&version) == S_OK ? version.dwMajorVersion : 0;
}

HANDLE createActivationContext(const WCHAR* modulePath) {
    const std::unique_ptr<DllFile> library = openKernel();
    const auto create =
        library ? library->function<HANDLE(WINAPI*)(const ACTCTXW*)>("CreateActCtxW") : nullptr;
    ACTCTXW context{};
    context.cbSize = sizeof context;
    context.dwFlags = ACTCTX_FLAG_RESOURCE_NAME_VALID;
    context.lpSource = modulePath;
    context.lpResourceName = MAKEINTRESOURCEW(manifestResource);
    return create ? create(&context) : INVALID_HANDLE_VALUE;
}

void releaseActivationContext(HANDLE context) {
    if (context == INVALID_HANDLE_VALUE)
        return;
    const std::unique_ptr<DllFile> library = openKernel();
    const auto release =
        library ? library->function<void(WINAPI*)(HANDLE)>("ReleaseActCtx") : nullptr;
    if (release)
        release(context);
}

bool enableDialogThemeTexture(HWND dialog) {
    return getComCtlMajorVersion() >= themedVersion &&
           EnableThemeDialogTexture(dialog, ETDT_ENABLETAB) == S_OK;
}

bool applyWindowTheme(HWND window, const WCHAR* application, const WCHAR* classes) {
    return getComCtlMajorVersion() >= themedVersion &&
           SetWindowTheme(window, application, classes) == S_OK;
}

HRESULT queryThemeMargins(HWND window, const WCHAR* classes, HDC context, int part, int state,
                          int property, const RECT* rectangle, MARGINS& margins) {
    const HTHEME theme =
        getComCtlMajorVersion() >= themedVersion ? OpenThemeData(window, classes) : nullptr;
    if (!theme)
        return E_FAIL;
    const HRESULT result =
        GetThemeMargins(theme, context, part, state, property, rectangle, &margins);
    CloseThemeData(theme);
    return result;
}

UniqueGdiObject<HBRUSH> createThemedBackgroundBrush(HWND tab, HWND page, const WCHAR* classes,
                                                    int part, int state) {
    if (getComCtlMajorVersion() < themedVersion || !IsThemeActive())
        return nullptr;
    const HTHEME theme = OpenThemeData(page, classes);
    if (!theme)
        return nullptr;
    const ScopeGuard closeTheme([theme] { CloseThemeData(theme); });
    const WindowContext screen(page);

    SIZE partSize{};
    GetThemePartSize(theme, screen, part, state, nullptr, TS_TRUE, &partSize);
    if (partSize.cx <= 0 || partSize.cy <= 0)
        return nullptr;
    const POINT origin = getTextureOrigin(tab, page, partSize);
    const RECT texture{origin.x, origin.y, std::min(origin.x + partSize.cx, partSize.cx),
                       std::min(origin.y + partSize.cy, partSize.cy)};
    const SIZE client = getClientSize(page);
    const UniqueBitmap bitmap(CreateCompatibleBitmap(screen, std::min(client.cx, texture.right),
                                                     std::min(client.cy, texture.bottom)));
    if (!bitmap)
        return nullptr;
    // A brush takes no bitmap that is still drawn on.
    if (BitmapContext drawing(screen, bitmap.get());
        DrawThemeBackground(theme, drawing, part, state, &texture, nullptr) != S_OK)
        return nullptr;
    return UniqueGdiObject<HBRUSH>(CreatePatternBrush(bitmap.get()));
}

void installMouseWheelHook() {
    if (!wheelHook)
        wheelHook = SetWindowsHookExW(WH_MOUSE, threadMessageHook, nullptr, GetCurrentThreadId());
}

void removeMouseWheelHook() {
    if (wheelHook)
        UnhookWindowsHookEx(wheelHook);
    wheelHook = nullptr;
}
