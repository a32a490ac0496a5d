/*
 * Lets a loaded module replace a window's procedure, unloads the module and checks that the window
 * has its former procedure back and still reacts to clicks.
 */
#include <libloaderapi.h>
#include <platform/person.h>
#include <winuser.h>

#include <filesystem>

#include "support/platform_test.h"

using namespace platform;

namespace {

using UnloadTest = PlatformTest;

}  // namespace

TEST_F(UnloadTest, windowsGoOnWithoutTheModuleThatHadTheirProcedures) {
    const auto folder = std::filesystem::path(rootFolder()) / "c";
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file(PROBE_MODULE, folder / "probe.dll");

    // A dialog template goes on right behind its header with menu, class and title; three zero
    // words mean no menu, the default class and no title.
    struct {
        DLGTEMPLATE header{WS_POPUP | WS_CAPTION, WS_EX_CONTROLPARENT, 0, 0, 0, 100, 50};
        WORD menuClassAndTitle[3] = {};
    } const dialogTemplate;
    const HWND dialog =
        CreateDialogIndirectParamW(nullptr, &dialogTemplate.header, nullptr, nullptr, 0);
    const HWND box = CreateWindowExW(0, u"Button", u"Box", WS_CHILD | WS_VISIBLE | BS_AUTOCHECKBOX,
                                     10, 10, 80, 20, dialog, nullptr, nullptr, nullptr);
    ShowWindow(dialog, SW_SHOWNORMAL);

    const HMODULE module = LoadLibraryW(u"C:\\probe.dll");
    ASSERT_TRUE(module);
    const auto use = reinterpret_cast<void (*)(HWND, HWND)>(GetProcAddress(module, "useWindow"));
    const LONG_PTR own = GetWindowLongPtrW(box, GWLP_WNDPROC);
    use(dialog, box);
    EXPECT_NE(GetWindowLongPtrW(box, GWLP_WNDPROC), own);
    // This click passes through the module's procedure and checks the box; the one after unloading
    // must uncheck it.
    click(box);
    FreeLibrary(module);
    // A null handle shows that the module is really gone, not merely released once.
    EXPECT_FALSE(GetModuleHandleW(u"probe.dll"));
    EXPECT_EQ(GetWindowLongPtrW(box, GWLP_WNDPROC), own);

    EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), BST_CHECKED);
    click(box);
    EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), BST_UNCHECKED);
    DestroyWindow(dialog);
}
