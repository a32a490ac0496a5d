#include "window/screen.h"

#include <prsht.h>

#include "foundation/capabilities/meta_data_if.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/wide_regex.h"
#include "script/di/di_container.h"
#include "services/plugins/gui_hook_setting.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"
#include "window/application_context.h"
#include "window/dialog_screen.h"
#include "window/gui_container.h"
#include "window/help_viewer.h"
#include "window/listener_set.h"
#include "window/messages.h"
#include "window/module_instance.h"
#include "window/optional_features.h"
#include "window/page_apply_checker.h"
#include "window/property_page.h"
#include "window/screen_context.h"
#include "window/sub_screens/sub_screen_base.h"
#include "window/window_object.h"

namespace {

// Whoever calls a screen goes on without what failed; nothing may pass the system's frames.
template <class Step>
void quietly(Step step) {
    try {
        step();
    } catch (...) {
    }
}

}  // namespace

Screen::Screen(std::u16string name, const GuiEnvironment& environment, std::u16string typeName,
               bool buildByHand)
    : printer_(environment.getPrinter()),
      settings_(environment.getMetaData()),
      lock_(environment.getLock()),
      driverInfo_(environment.getDriverInfo()),
      name_(std::move(name)),
      values_(environment.getValueStore()),
      sessionListeners_(environment.getListenerSet()),
      storage_(environment.getLocalStorage()),
      shortcutModel_(environment.getShortcutModel()),
      container_(environment.getDIContainer()),
      typeName_(std::move(typeName)),
      buildByHand_(buildByHand),
      rightToLeft_(environment.isRightToLeft()) {}

Screen::~Screen() {
    if (window_ && getScreenOfWindow(window_) == this)
        setWindowObject(window_, nullptr);
}

bool Screen::handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                           LRESULT& result) {
    if (busy_ && message != WM_DESTROY)
        return false;
    const std::shared_ptr<Screen> self = weak_from_this().lock();
    bool handled = false;
    quietly([&] { handled = dispatchMessage(window, message, wParam, lParam, result); });
    return handled;
}

bool Screen::dispatchMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                             LRESULT& result) {
    switch (message) {
        case WM_SYSCOLORCHANGE:
            applyContrast();
            result = 1;
            return true;
        case WM_DESTROY: {
            setBusy(true);
            const ScopeGuard unbusy([this] { setBusy(false); });
            destroyContext();
            result = 0;
            return true;
        }
        case WM_PAINT:
            paintComponents(window);
            result = 0;
            return true;
        case WM_HELP:
            showContextHelp(
                static_cast<HWND>(reinterpret_cast<const HELPINFO*>(lParam)->hItemHandle));
            result = 1;
            return true;
        case WM_INITDIALOG:
            initializeDialog(window);
            result = 1;
            return true;
        default:
            break;
    }
    const std::shared_ptr<GuiComponent> root = rootComponent_;
    const bool handled =
        handleScreenMessage(window, message, wParam, lParam, result) ||
        (root && root->handleParentMessage(window, message, wParam, lParam, result));
    if (message != WM_ERASEBKGND && message != WM_CTLCOLORDLG)
        redraw();
    return handled;
}

void Screen::initializeDialog(HWND window) {
    if (hasThemedBackground())
        enableDialogThemeTexture(window);
    setBusy(true);
    const ScopeGuard unbusy([this] { setBusy(false); });
    actCreateScreenContext(window);
    const std::shared_ptr<GuiComponent> root = rootComponent_;
    const std::shared_ptr<Application> application = application_;
    if (!root || !application)
        return;
    root->refreshText();
    application->initialize();
    applyContrast();
}

void Screen::paintComponents(HWND window) {
    const std::shared_ptr<GuiComponent> root = rootComponent_;
    if (!root)
        return;
    PAINTSTRUCT paint{};
    const HDC context = BeginPaint(window, &paint);
    const ScopeGuard endPaint([&] { EndPaint(window, &paint); });
    root->paint(context);
}

void Screen::applyContrast() {
    if (!rootComponent_)
        return;
    if (isHighContrast())
        rootComponent_->setTransparent();
    else
        rootComponent_->clearTransparent();
}

void Screen::showContextHelp(HWND control) {
    std::u16string screenName = name_;
    std::u16string topic = getComponentNameOfWindow(control);
    if (topic.empty() && childScreen_) {
        screenName = childScreen_->getName();
        topic = childScreen_->getComponentNameOfWindow(control);
    }
    if (const std::shared_ptr<HelpViewer> help = help_)
        help->showContextHelp(screenName, topic);
}

bool Screen::openDialog(const std::u16string& name) {
    return openDialogOver(window_, name);
}

bool Screen::openDialogOver(HWND owner, const std::u16string& name) {
    const std::shared_ptr<Screen> self = weak_from_this().lock();
    bool accepted = false;
    quietly([&] {
        store(true);
        if (!container())
            return;
        static const WideRegex plugInName(u"plugin::([^:]+)(?:::([^:]+))?");
        const std::optional<WideStrings> plugIn = plugInName.match(name);
        if (!plugIn) {
            const auto dialog = std::make_shared<Dialog>(name, getEnvironment(), owner);
            dialog->doModal();
            accepted = dialog->isAccepted();
            if (accepted && application_)
                application_->keepPriorValues(dialog->getReplacedValues());
        } else if (GuiHookSettingIF* plugIns =
                       settings_ ? settings_->getGuiHookSetting() : nullptr) {
            const WCHAR* plugInKey = (*plugIn)[1].c_str();
            plugIns->callFunction300(plugInKey);
            plugIns->callFunction302(plugInKey, (*plugIn)[2].c_str(), owner, settings_,
                                     rightToLeft_);
            plugIns->callFunction301(plugInKey);
            notifyPageChanged(owner);
        }
        if (const std::shared_ptr<Application> application = application_) {
            application->invalidate();
            application->updateAll(false);
        }
    });
    return accepted;
}

void Screen::help() {
    quietly([this] {
        if (const std::shared_ptr<HelpViewer> help = help_)
            help->showScreenHelp(name_, childScreen_ ? childScreen_->getName() : u"");
    });
}

void Screen::restoreDefaults() {
    const std::shared_ptr<Screen> self = weak_from_this().lock();
    quietly([this] {
        if (const std::shared_ptr<Screen> child = childScreen_)
            child->restoreDefaults();
        if (const std::shared_ptr<Application> application = application_)
            application->resetChangedToDefaults();
        if (const std::shared_ptr<GuiComponent> root = rootComponent_)
            root->restoreDefaults();
        notifyPageChanged(window_);
    });
}

void Screen::restoreAllDefaults() {
    quietly([this] {
        const std::shared_ptr<Application> application = application_;
        const std::shared_ptr<ShortcutSelection> shortcuts =
            shortcutModel_ ? shortcutModel_->getShortcutSelection() : nullptr;
        const std::shared_ptr<Shortcut> defaults =
            shortcuts ? shortcuts->find(defaultShortcutId) : nullptr;
        if (!application || !defaults)
            return;
        application->setValues(defaults->settings(), true);
        application->update(true, false);
        notifyPageChanged(window_);
    });
}

void Screen::applyNow() {
    requestSheetApply(window_);
    notifyPageUnchanged(window_);
}

void Screen::refreshAll() {
    quietly([this] {
        if (const std::shared_ptr<Application> application = application_)
            application->update(true, false);
    });
}

void Screen::setChildScreen(const std::shared_ptr<Screen>& screen) {
    if (!childScreen_)
        childScreen_ = screen;
}

void Screen::setLocalListenerSet(const std::shared_ptr<ListenerSet>& listeners) {
    if (!localListeners_)
        localListeners_ = listeners;
}

void Screen::setSessionListenerSet(const std::shared_ptr<ListenerSet>& listeners) {
    sessionListeners_ = listeners;
    if (childScreen_)
        childScreen_->setSessionListenerSet(listeners);
    if (application_)
        application_->setListenerSet(listeners);
}

void Screen::commitValues() {
    quietly([this] {
        if (const std::shared_ptr<GuiComponent> root = rootComponent_)
            root->commitValue();
        if (const std::shared_ptr<Screen> child = childScreen_)
            child->commitValues();
    });
}

bool Screen::check(bool show) {
    // Nobody could correct what is wrong.
    if (readOnly_)
        return true;
    const std::shared_ptr<Screen> child = childScreen_;
    if (child && !child->check(show))
        return false;
    const std::shared_ptr<PageApplyChecker> checker = checker_;
    return !checker || checker->check(show);
}

void Screen::store(bool share) {
    quietly([this, share] {
        if (const std::shared_ptr<Screen> child = childScreen_)
            child->store(false);
        if (const std::shared_ptr<Application> application = application_)
            application->store(share);
    });
}

void Screen::makeReadOnly() {
    readOnly_ = true;
    quietly([this] {
        if (rootComponent_)
            rootComponent_->disable();
        if (application_)
            application_->setReadOnly(true);
        if (childScreen_)
            childScreen_->makeReadOnly();
    });
}

void Screen::refresh() {
    quietly([this] {
        if (const std::shared_ptr<Screen> child = childScreen_)
            child->refresh();
        if (const std::shared_ptr<Application> application = application_)
            application->checkModelChange();
    });
}

Application::Values Screen::getPriorValues() const {
    Application::Values values =
        application_ ? application_->getPriorValues() : Application::Values();
    if (childScreen_)
        values.merge(childScreen_->getPriorValues());
    return values;
}

bool Screen::isWithin(const std::u16string& name) const {
    return name == name_;
}

void Screen::setThemedBackground() {
    themedBackground_ = true;
    if (window_)
        enableDialogThemeTexture(window_);
}

std::u16string Screen::getComponentNameOfWindow(HWND window) {
    return rootComponent_ ? rootComponent_->getNameOfWindow(window) : u"";
}

void Screen::lockUpdate(bool) {
    updateLocked_ = !updateLocked_;
    LockWindowUpdate(updateLocked_ ? window_ : nullptr);
}

void Screen::addInvalidArea(const RECT& area, bool erase) {
    (erase ? eraseAreas_ : paintAreas_).push_back(area);
}

void Screen::redraw() {
    const std::vector<RECT> erase = std::exchange(eraseAreas_, {});
    const std::vector<RECT> paint = std::exchange(paintAreas_, {});
    for (const RECT& area : paint)
        InvalidateRect(window_, &area, FALSE);
    // What only changes its face shows it before the rest flickers.
    if (!erase.empty() && !paint.empty())
        UpdateWindow(window_);
    for (const RECT& area : erase)
        InvalidateRect(window_, &area, TRUE);
}

void Screen::prepareForWindow() {
    if (!localListeners_)
        localListeners_ = std::make_shared<ListenerSet>();
    if (!idPool_)
        idPool_ = std::make_shared<ControlIdPool>();
}

void Screen::actCreateScreenContext(HWND window) {
    if (container_.expired() || application_ || rootComponent_ || checker_ || !idPool_)
        return;
    try {
        createObjects(window);
    } catch (...) {
        destroyContext();
    }
}

void Screen::createObjects(HWND window) {
    const std::shared_ptr<Application> application =
        Application::create(settings_, driverInfo_, values_, sessionListeners_);
    application_ = application;
    checker_ = PageApplyChecker::create(window, settings_, application, shortcutModel_);
    window_ = window;
    const HWND helpOwner = getClassName() == u"PropertyPage" ? GetParent(window) : window;
    help_ = std::make_shared<HelpViewer>(getModuleInstance(), lock_, printer_, settings_, storage_,
                                         helpOwner);

    const std::shared_ptr<ScreenContext> context = createScreenContext();
    std::vector<DIGlobalObjectEntry> objects{{u"screen", typeName_, shared_from_this()},
                                             {u"context", u"ScreenContext", context}};
    objects.push_back(
        {u"application", u"Application", std::make_shared<ApplicationContext>(context, objects)});
    if (buildByHand_)
        buildComponents(objects);
    else
        setDefinition(container()->getUnused(name_), objects);

    if (localListeners_) {
        application->addListenerSet(localListeners_);
        if (childScreen_)
            childScreen_->setLocalListenerSet(localListeners_);
    }
}

void Screen::setDefinition(const std::shared_ptr<DIObject>& definition,
                           const std::vector<DIGlobalObjectEntry>& objects) {
    definition_ = definition;
    if (!definition)
        return;
    for (const DIGlobalObjectEntry& object : objects)
        definition->injectObject(object);
    definition->resolve();
    rootComponent_ = definition->property<GuiComponent>(name_);
}

void Screen::destroyContext() {
    const std::shared_ptr<Screen> self = weak_from_this().lock();
    quietly([this] {
        // Ending one object may reach the others.
        const std::shared_ptr<GuiComponent> root = std::exchange(rootComponent_, nullptr);
        const std::shared_ptr<Application> application = std::exchange(application_, nullptr);
        if (const std::shared_ptr<DIObject> definition = definition_.lock())
            definition->release();
        definition_.reset();
        if (application)
            application->release();
        checker_.reset();
        help_.reset();
        if (const std::shared_ptr<Screen> child = std::exchange(childScreen_, nullptr))
            child->destroyContext();
    });
}

std::shared_ptr<ScreenContext> Screen::createScreenContext() const {
    return std::make_shared<ScreenContext>(getEnvironment(), window_, application_, checker_,
                                           idPool_);
}

GuiEnvironment Screen::getEnvironment() const {
    return {printer_, settings_,         lock_,    driverInfo_,    container(),
            values_,  sessionListeners_, storage_, shortcutModel_, rightToLeft_};
}

void Screen::warn(const std::u16string& text) const {
    showWarning(window_, settings_, text);
}

Screen* getScreenOfWindow(HWND window) {
    return window ? getWindowObject<Screen>(window) : nullptr;
}

void invalidateScreenArea(HWND window, const RECT& area, bool erase) {
    if (Screen* screen = getScreenOfWindow(window))
        screen->addInvalidArea(area, erase);
}

void lockScreenUpdateOfWindow(HWND window, bool lock) {
    Screen* screen = getScreenOfWindow(window);
    if (!screen)
        return;
    if (!lock) {
        if (const auto root = std::dynamic_pointer_cast<GuiContainer>(screen->getRootComponent()))
            root->invalidateFrames();
    }
    screen->lockUpdate(lock);
}

HWND findOwningPage(HWND window) {
    Screen* screen = getScreenOfWindow(window);
    if (const auto* subScreen = dynamic_cast<SubScreenBase*>(screen))
        return findOwningPage(subScreen->getPageWindow());
    return dynamic_cast<Screen::PropertyPage*>(screen) ? window : nullptr;
}

void notifyPageChanged(HWND window) {
    if (const HWND page = findOwningPage(window))
        SendMessageW(GetParent(page), PSM_CHANGED, reinterpret_cast<WPARAM>(page), 0);
}

void notifyPageUnchanged(HWND window) {
    if (const HWND page = findOwningPage(window))
        SendMessageW(GetParent(page), PSM_UNCHANGED, reinterpret_cast<WPARAM>(page), 0);
}

void requestSheetApply(HWND window) {
    if (const HWND page = findOwningPage(window))
        PostMessageW(GetParent(page), PSM_APPLY, 0, 0);
}
