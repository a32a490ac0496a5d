#pragma once

#include "window/gui_component.h"

class SubScreenBase;

// Stands for a sub-screen among the components of its page: the page's messages and painting reach
// the sub-screen through it.
class SubScreenMsgInterceptor : public GuiComponent {
public:
    static std::shared_ptr<SubScreenMsgInterceptor> create(
        const std::u16string& name, HWND parentWindow,
        const std::shared_ptr<SubScreenBase>& subScreen);
    SubScreenMsgInterceptor(const std::u16string& name, HWND parentWindow,
                            std::shared_ptr<SubScreenBase> subScreen);

    const std::shared_ptr<SubScreenBase>& getSubScreen() const { return subScreen_; }

    bool handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;
    void paint(HDC context) override;
    void realize() override;
    std::u16string getClassName() const override { return u"SubScreenMsgInterceptor"; }

protected:
    HWND createWindow() override { return nullptr; }

private:
    std::shared_ptr<SubScreenBase> subScreen_;
    bool realized_ = false;
};
