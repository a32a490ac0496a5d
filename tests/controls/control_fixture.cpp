#include "control_fixture.h"

#include "support/dialog_description.h"

ControlTest::ControlTest() {
    const DialogDescription description{
        {WS_POPUP | WS_CAPTION | DS_SETFONT, WS_EX_CONTROLPARENT, 0, 0, 0, 333, 246}};
    window = CreateDialogIndirectParamW(nullptr, &description.header, nullptr, procedure,
                                        reinterpret_cast<LPARAM>(this));
    root = GuiContainer::create(u"root", window);
}

ControlTest::~ControlTest() {
    root.reset();
    DestroyWindow(window);
}

void ControlTest::show() {
    ShowWindow(window, SW_SHOWNORMAL);
    platform::letWindowsWork();
    coordinator->takeUpdates();
}

INT_PTR CALLBACK ControlTest::procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        SetWindowLongPtrW(window, DWLP_USER, lParam);
        return TRUE;
    }
    auto* test = reinterpret_cast<ControlTest*>(GetWindowLongPtrW(window, DWLP_USER));
    const std::shared_ptr<GuiContainer> root = test ? test->root : nullptr;
    LRESULT result = 0;
    if (!root || !root->handleParentMessage(window, message, wParam, lParam, result))
        return FALSE;
    if (message == WM_CTLCOLORSTATIC)
        return result;
    SetWindowLongPtrW(window, DWLP_MSGRESULT, result);
    return TRUE;
}
