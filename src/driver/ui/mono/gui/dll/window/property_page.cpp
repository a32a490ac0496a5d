#include "window/property_page.h"

#include <stdexcept>
#include <utility>

#include "foundation/printer/driver_info.h"
#include "window/application.h"
#include "window/user_setting_repository.h"
#include "window/window_object.h"
#include "window/wordings.h"

Screen::PropertyPage::PropertyPage(const std::u16string& name, const GuiEnvironment& environment,
                                   HMODULE resourceModule,
                                   const std::shared_ptr<UserSettingRepository>& repository,
                                   bool buildByHand)
    : Screen(name, environment, u"Screen::PropertyPage", buildByHand),
      repository_(repository),
      resourceModule_(resourceModule) {}

HPROPSHEETPAGE Screen::PropertyPage::createPage(HANDLE activationContext, bool hasHelp) {
    if (pageHandle_)
        return pageHandle_;
    const std::u16string title = getWordingOr(settings(), getName(), getName());
    const std::shared_ptr<UserSettingRepository> repository = repository_.lock();
    const std::u16string dialogTemplate =
        repository ? repository->getSheetKind() : u"documentproperties";
    PROPSHEETPAGEW page{};
    page.dwSize = sizeof page;
    page.dwFlags = PSP_USETITLE | PSP_USEFUSIONCONTEXT | (hasHelp ? PSP_HASHELP : 0);
    page.hInstance = resourceModule_;
    page.pszTemplate = dialogTemplate.c_str();
    page.pszTitle = title.c_str();
    page.pfnDlgProc = pageDialogProc;
    page.lParam = reinterpret_cast<LPARAM>(this);
    page.hActCtx = activationContext;
    pageHandle_ = CreatePropertySheetPageW(&page);
    if (!pageHandle_)
        throw std::runtime_error("CreatePropertuSheetPage() is failed.");
    return pageHandle_;
}

INT_PTR CALLBACK Screen::PropertyPage::pageDialogProc(HWND window, UINT message, WPARAM wParam,
                                                      LPARAM lParam) {
    if (message == WM_INITDIALOG) {
        const auto* record = reinterpret_cast<const PROPSHEETPAGEW*>(lParam);
        setWindowObject(window, reinterpret_cast<PropertyPage*>(record->lParam));
    }
    auto* page = getWindowObject<PropertyPage>(window);
    if (!page)
        return 0;
    const std::shared_ptr<Screen> self = page->weak_from_this().lock();
    const std::shared_ptr<UserSettingRepository> repository = page->repository_.lock();
    if (message == WM_INITDIALOG && repository && !repository->hasSheetWindow())
        repository->attachSheet(window);
    if (message == WM_DESTROY && repository)
        repository->detachSheet();
    LRESULT result = 0;
    page->handleMessage(window, message, wParam, lParam, result);
    return result;
}

bool Screen::PropertyPage::handleScreenMessage(HWND window, UINT message, WPARAM, LPARAM lParam,
                                               LRESULT& result) {
    if (message != WM_NOTIFY)
        return false;
    const auto answer = [&](bool accepted) {
        result = accepted ? PSNRET_NOERROR : PSNRET_INVALID_NOCHANGEPAGE;
        SetWindowLongPtrW(window, DWLP_MSGRESULT, result);
    };
    switch (reinterpret_cast<const NMHDR*>(lParam)->code) {
        case PSN_SETACTIVE:
            onSetActive();
            result = 0;
            return true;
        case PSN_KILLACTIVE:
            // Holds when the page fails on the way.
            answer(false);
            answer(onKillActive());
            return true;
        case PSN_APPLY:
            answer(false);
            answer(onApply());
            return true;
        case PSN_RESET:
            cancel();
            result = 0;
            return true;
        case PSN_HELP:
            help();
            return true;
        default:
            return false;
    }
}

void Screen::PropertyPage::onSetActive() {
    refresh();
    // Another user may have got the right to change the printer meanwhile, but not this one.
    if (isDeviceSheet() && driverInfo() && !driverInfo()->isRegistryWritable())
        makeReadOnly();
}

bool Screen::PropertyPage::onKillActive() {
    const std::shared_ptr<UserSettingRepository> repository = repository_.lock();
    if (repository)
        repository->restartApply();
    commitValues();
    if (!check(true)) {
        if (repository)
            repository->abandonApply();
        return false;
    }
    store(true);
    return true;
}

bool Screen::PropertyPage::onApply() {
    const std::shared_ptr<Application> application = getApplication();
    if (isDeviceSheet() && application)
        application->updateFromDevice(false);
    store(false);
    const std::shared_ptr<UserSettingRepository> repository = repository_.lock();
    if (!repository)
        return true;
    const ApplyResult result = repository->select();
    if (result == ApplyResult::NotStored) {
        warn(getWordingOr(settings(), u"warning_usersettings_notstored",
                          u"The settings apply now, but they could not be saved for later."));
    }
    return result != ApplyResult::Refused;
}

bool Screen::PropertyPage::isDeviceSheet() const {
    const std::shared_ptr<UserSettingRepository> repository = repository_.lock();
    return repository && repository->getSheetKind() == u"deviceproperties";
}

bool Screen::PropertyPage::ok() {
    if (!check(true))
        return false;
    SendMessageW(GetParent(getWindow()), WM_COMMAND, IDOK, 0);
    return true;
}

void Screen::PropertyPage::cancel() {
    if (const std::shared_ptr<UserSettingRepository> repository = repository_.lock())
        repository->reset();
}

void Screen::PropertyPage::close() {
    SendMessageW(GetParent(getWindow()), WM_COMMAND, IDCANCEL, 0);
}

void Screen::PropertyPage::actCreateScreenContext(HWND window) {
    prepareForWindow();
    Screen::actCreateScreenContext(window);
    // A page without components is applied like the others.
    const std::shared_ptr<UserSettingRepository> repository = repository_.lock();
    if (repository && !std::exchange(registered_, true))
        repository->registerPage(shared_from_this());
}

void Screen::PropertyPage::destroyContext() {
    const std::shared_ptr<UserSettingRepository> repository = repository_.lock();
    if (std::exchange(registered_, false) && repository)
        repository->pageDestroyed();
    Screen::destroyContext();
}
