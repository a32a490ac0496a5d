#pragma once

#include <windef.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "script/di/built_object.h"
#include "window/gui_environment.h"

class Application;
class ControlIdPool;
class DIObject;
class GuiComponent;
class HelpViewer;
class ListenerSet;
class PageApplyChecker;
class ScreenContext;
struct DIGlobalObjectEntry;

// One dialog window of the user interface: a page, a dialog, or a sub-screen within one of them.
//
// Its components, its Application and what else belongs to the window live from WM_INITDIALOG to
// WM_DESTROY. A screen may hold one child screen, which takes part in what happens to the page.
//
// A handler may end its own screen: handleMessage keeps the screen alive, and the others find their
// objects gone and stop. No operation lets an exception out.
class Screen : public BuiltObject, public std::enable_shared_from_this<Screen> {
public:
    class PropertySheet;
    class PropertyPage;
    class Dialog;

    // With `buildByHand`, buildComponents makes the components instead of the description.
    Screen(std::u16string name, const GuiEnvironment& environment, std::u16string typeName,
           bool buildByHand);
    ~Screen() override;
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;

    // True when handled; the result is the dialog procedure's.
    virtual bool handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                               LRESULT& result);

    // Runs a dialog over this screen, or a page of a plug-in: "plugin::NAME" or
    // "plugin::NAME::PAGE".
    // Answers whether it was closed by OK.
    virtual bool openDialog(const std::u16string& name);
    virtual void help();
    virtual void restoreDefaults();
    // Of the whole printer, by the shortcut "default".
    void restoreAllDefaults();
    void applyNow();
    virtual void refreshAll();

    // Each of the three is set once.
    void setChildScreen(const std::shared_ptr<Screen>& screen);
    void setLocalListenerSet(const std::shared_ptr<ListenerSet>& listeners);
    // While it is empty, changes stay within this screen.
    void setSessionListenerSet(const std::shared_ptr<ListenerSet>& listeners);
    const std::shared_ptr<Screen>& getChildScreen() const { return childScreen_; }

    // Controls hand over what was typed.
    void commitValues();
    // Tells whether all that was typed may be applied; with `show`, the user learns why not.
    virtual bool check(bool show);
    void store(bool share);
    void makeReadOnly();
    bool isReadOnly() const { return readOnly_; }
    // The screen came into sight: another may have changed the device's model.
    void refresh();
    // What Cancel brings back, of the screens within this one, too.
    virtual std::map<std::u16string, std::u16string> getPriorValues() const;
    // Whether this screen, or one that it lies in, shows that description.
    virtual bool isWithin(const std::u16string& name) const;

    void setThemedBackground();
    virtual bool hasThemedBackground() const { return themedBackground_; }
    // Empty when the window is no control of this screen.
    virtual std::u16string getComponentNameOfWindow(HWND window);
    const std::u16string& getName() const { return name_; }
    HWND getWindow() const { return window_; }
    virtual std::u16string getClassName() const = 0;

    // While busy, a screen handles no message.
    void setBusy(bool busy) { busy_ = busy; }
    bool isBusy() const { return busy_; }
    // Locks drawing and unlocks it by turns, whatever the flag; ScreenUpdateLock pairs the calls.
    virtual void lockUpdate(bool lock);
    // Draws what the components gave up since the last time.
    void redraw();

    // True when the screen is being left.
    virtual bool ok() = 0;
    virtual void cancel() = 0;
    virtual void close() = 0;

    // Makes what belongs to the window, and the components.
    virtual void actCreateScreenContext(HWND window);
    virtual void destroyContext();
    std::shared_ptr<ScreenContext> createScreenContext() const;
    GuiEnvironment getEnvironment() const;

    const std::shared_ptr<Application>& getApplication() const { return application_; }
    const std::shared_ptr<GuiComponent>& getRootComponent() const { return rootComponent_; }

    // Collected for the next redraw.
    void addInvalidArea(const RECT& area, bool erase);

    // The concrete screen's own part of a message.
    virtual bool handleScreenMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                     LRESULT& result) = 0;
    // The objects are for the description's use.
    virtual void buildComponents(const std::vector<DIGlobalObjectEntry>& /*objects*/) {}
    // Has the screen's own description build its components.
    void setDefinition(const std::shared_ptr<DIObject>& definition,
                       const std::vector<DIGlobalObjectEntry>& objects);
    bool openDialogOver(HWND owner, const std::u16string& name);
    // The user must know of a failure that the screen can't show otherwise.
    void warn(const std::u16string& text) const;

    void setName(const std::u16string& name) { name_ = name; }
    // The window is gone, or was made outside of WM_INITDIALOG.
    void setWindow(HWND window) { window_ = window; }
    PrinterHandle* printer() const { return printer_; }
    MetaDataIF* settings() const { return settings_; }
    CriticalSection* lock() const { return lock_; }
    const std::shared_ptr<DriverInfo>& driverInfo() const { return driverInfo_; }
    std::shared_ptr<DIContainer> container() const { return container_.lock(); }
    const std::shared_ptr<ListenerSet>& sessionListeners() const { return sessionListeners_; }
    const std::shared_ptr<LocalStorage>& storage() const { return storage_; }
    const std::shared_ptr<ShortcutModel>& shortcutModel() const { return shortcutModel_; }
    const std::shared_ptr<ControlIdPool>& idPool() const { return idPool_; }
    void setIdPool(const std::shared_ptr<ControlIdPool>& idPool) { idPool_ = idPool; }
    // An own listener set and identifiers, unless there are some already.
    void prepareForWindow();
    bool isRightToLeft() const { return rightToLeft_; }

private:
    bool dispatchMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result);
    void initializeDialog(HWND window);
    void paintComponents(HWND window);
    void showContextHelp(HWND control);
    void applyContrast();
    void createObjects(HWND window);

    PrinterHandle* printer_;
    MetaDataIF* settings_;
    CriticalSection* lock_;
    std::shared_ptr<DriverInfo> driverInfo_;
    HWND window_ = nullptr;
    std::u16string name_;
    std::shared_ptr<PageApplyChecker> checker_;
    std::shared_ptr<Application> application_;
    std::shared_ptr<StringValueProvider> values_;
    std::shared_ptr<ListenerSet> sessionListeners_;
    std::shared_ptr<ListenerSet> localListeners_;
    std::shared_ptr<LocalStorage> storage_;
    std::shared_ptr<ShortcutModel> shortcutModel_;
    std::shared_ptr<GuiComponent> rootComponent_;
    std::shared_ptr<ControlIdPool> idPool_;
    std::shared_ptr<Screen> childScreen_;
    std::weak_ptr<DIContainer> container_;
    std::weak_ptr<DIObject> definition_;
    std::shared_ptr<HelpViewer> help_;
    std::u16string typeName_;
    bool busy_ = false;
    bool readOnly_ = false;
    bool themedBackground_ = false;
    bool buildByHand_;
    bool updateLocked_ = false;
    bool rightToLeft_;
    std::vector<RECT> eraseAreas_;
    std::vector<RECT> paintAreas_;
};

// All of these take the window of a screen; any other does nothing.
Screen* getScreenOfWindow(HWND window);
void invalidateScreenArea(HWND window, const RECT& area, bool erase);
// Pairs of calls, as ScreenUpdateLock makes them.
void lockScreenUpdateOfWindow(HWND window, bool lock);
// The page that a screen is or lies in; null for a dialog.
HWND findOwningPage(HWND window);
// Enable and disable the sheet's Apply button.
void notifyPageChanged(HWND window);
void notifyPageUnchanged(HWND window);
void requestSheetApply(HWND window);

// Keeps half-changed controls off the screen.
class ScreenUpdateLock {
public:
    explicit ScreenUpdateLock(HWND window) : window_(window) {
        lockScreenUpdateOfWindow(window_, true);
    }
    ~ScreenUpdateLock() { lockScreenUpdateOfWindow(window_, false); }
    ScreenUpdateLock(const ScreenUpdateLock&) = delete;
    ScreenUpdateLock& operator=(const ScreenUpdateLock&) = delete;

private:
    HWND window_;
};
