#pragma once

#include <prsht.h>

#include "window/screen.h"

class UserSettingRepository;

// A page of the printing preferences or the printer's properties. Its window is made when the user
// first opens it.
class Screen::PropertyPage : public Screen {
public:
    // The repository may end first.
    PropertyPage(const std::u16string& name, const GuiEnvironment& environment,
                 HMODULE resourceModule, const std::shared_ptr<UserSettingRepository>& repository,
                 bool buildByHand);

    // Makes the page for the sheet, which owns it from then on. Throws when there can be none.
    HPROPSHEETPAGE createPage(HANDLE activationContext, bool hasHelp);

    std::shared_ptr<UserSettingRepository> getUserSettingRepository() const {
        return repository_.lock();
    }
    bool hasThemedBackground() const override { return true; }
    std::u16string getClassName() const override { return u"PropertyPage"; }
    bool ok() override;
    void cancel() override;
    void close() override;
    void actCreateScreenContext(HWND window) override;
    void destroyContext() override;

protected:
    bool handleScreenMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) override;

private:
    static INT_PTR CALLBACK pageDialogProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    void onSetActive();
    bool onKillActive();
    // False when a page refused, so that the sheet stays.
    bool onApply();
    bool isDeviceSheet() const;

    std::weak_ptr<UserSettingRepository> repository_;
    HMODULE resourceModule_;
    HPROPSHEETPAGE pageHandle_ = nullptr;
    bool registered_ = false;
};
