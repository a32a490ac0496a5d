#include "window/sub_screens/sub_screen_msg_interceptor.h"

#include <utility>

#include "window/sub_screens/sub_screen_base.h"

std::shared_ptr<SubScreenMsgInterceptor> SubScreenMsgInterceptor::create(
    const std::u16string& name, HWND parentWindow,
    const std::shared_ptr<SubScreenBase>& subScreen) {
    return std::make_shared<SubScreenMsgInterceptor>(name, parentWindow, subScreen);
}

SubScreenMsgInterceptor::SubScreenMsgInterceptor(const std::u16string& name, HWND parentWindow,
                                                 std::shared_ptr<SubScreenBase> subScreen)
    : GuiComponent(name, {}, noControlId, parentWindow, {}, nullptr, nullptr),
      subScreen_(std::move(subScreen)) {}

bool SubScreenMsgInterceptor::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                                  LPARAM lParam, LRESULT& result) {
    if (GuiComponent::handleParentMessage(parent, message, wParam, lParam, result))
        return true;
    if (!subScreen_)
        return false;
    const bool handled = subScreen_->handleMessage(parent, message, wParam, lParam, result);
    // The sub-screen's controls answer notifications at their own parent.
    SetWindowLongPtrW(parent, DWLP_MSGRESULT,
                      GetWindowLongPtrW(subScreen_->getWindow(), DWLP_MSGRESULT));
    return handled;
}

void SubScreenMsgInterceptor::paint(HDC context) {
    if (subScreen_)
        subScreen_->paintTitleBar(context);
}

void SubScreenMsgInterceptor::realize() {
    if (subScreen_ && !std::exchange(realized_, true))
        subScreen_->realize();
    GuiComponent::realize();
}
