/*
 * Builds an empty dialog from a template in memory, puts child controls into it and records the
 * WM_COMMAND messages it gets. The window's user data leads from the dialog back to its fixture;
 * WM_INITDIALOG fills it from the creation parameter. A notification goes first into the record,
 * then to the test's callback, and last a handler looked up by message number may give the
 * procedure's answer.
 */
#include "platform_ui/support/window_fixture.h"

#include "support/dialog_description.h"

WindowTest::WindowTest() {
    const DialogDescription dialogTemplate{
        {WS_POPUP | WS_CAPTION | WS_SYSMENU | DS_SETFONT, WS_EX_CONTROLPARENT, 0, 0, 0, 267, 185}};
    dialog = CreateDialogIndirectParamW(nullptr, &dialogTemplate.header, nullptr, procedure,
                                        reinterpret_cast<LPARAM>(this));
    EXPECT_TRUE(dialog);
}

WindowTest::~WindowTest() {
    // A test may have destroyed the dialog already.
    if (IsWindow(dialog))
        DestroyWindow(dialog);
}

HWND WindowTest::add(const char16_t* className, const char16_t* text, DWORD style, int id,
                     RECT area, DWORD extendedStyle) {
    // The area holds edges, not sizes: {10, 10, 100, 32} makes a control 90 wide and 22 high.
    const HWND control =
        CreateWindowExW(extendedStyle, className, text, WS_CHILD | WS_VISIBLE | style, area.left,
                        area.top, area.right - area.left, area.bottom - area.top, dialog,
                        reinterpret_cast<HMENU>(static_cast<UINT_PTR>(id)), nullptr, nullptr);
    EXPECT_TRUE(control);
    SendMessageW(control, WM_SETFONT, static_cast<WPARAM>(SendMessageW(dialog, WM_GETFONT, 0, 0)),
                 TRUE);
    return control;
}

void WindowTest::show() {
    ShowWindow(dialog, SW_SHOWNORMAL);
    platform::letWindowsWork();
    // Forgets what showing and focusing caused, so that tests read just their own notifications.
    takeTold();
}

std::string WindowTest::takeTold() {
    std::string all;
    for (const std::string& line : told_)
        all += (all.empty() ? "" : " ") + line;
    told_.clear();
    return all;
}

INT_PTR CALLBACK WindowTest::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLongPtrW(window, GWLP_USERDATA, lParam);
        return TRUE;
    }
    auto* test = reinterpret_cast<WindowTest*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    // Messages sent before WM_INITDIALOG find no fixture yet.
    if (!test)
        return FALSE;
    if (message == WM_COMMAND) {
        test->told_.push_back(std::to_string(LOWORD(wParam)) + ":" +
                              std::to_string(HIWORD(wParam)));
        if (test->whenTold)
            test->whenTold(LOWORD(wParam), HIWORD(wParam));
    }
    const auto answer = test->answers.find(message);
    return answer == test->answers.end() ? FALSE : answer->second(wParam, lParam);
}
