#pragma once

#include <vector>

#include "entry/sheets/gui_exports.h"
#include "foundation/system/dll_file.h"
#include "session/com_user.h"
#include "window/gui_environment.h"
#include "window/optional_features.h"
#include "window/property_page.h"
#include "window/user_setting_repository.h"

class UserRegistoryStorage;

// Has the module's message boxes come up in the middle of their owners.
class CenteredMessageBoxes {
public:
    explicit CenteredMessageBoxes(CriticalSection* lock);
    ~CenteredMessageBoxes();
    CenteredMessageBoxes(const CenteredMessageBoxes&) = delete;
    CenteredMessageBoxes& operator=(const CenteredMessageBoxes&) = delete;

private:
    CriticalSection* lock_;
};

// One property sheet: what its pages share, and the pages.
struct GuiObjects_S {
public:
    // Throws when there can be no sheet.
    GuiObjects_S(MetaDataIF* settings, bool isDeviceSheet, PrinterHandle* printer,
                 CriticalSection* lock, UserSettingRepository::Callback callback);
    ~GuiObjects_S();
    GuiObjects_S(const GuiObjects_S&) = delete;
    GuiObjects_S& operator=(const GuiObjects_S&) = delete;

    // So many, then a null handle.
    HPROPSHEETPAGE* pageHandles() { return pageHandles_.data(); }
    DWORD pageCount() const { return static_cast<DWORD>(pageHandles_.size()) - 1; }
    DWORD startPage() const { return startPage_; }

    GuiEnvironment getEnvironment() const;
    const std::shared_ptr<DriverInfo>& driverInfo() const { return driverInfo_; }

private:
    void loadResources();
    void openStorages();
    void seedDefaults();
    void createObjects(UserSettingRepository::Callback callback);
    void createPages();
    bool isRightToLeftWanted() const;
    void writeUsageLog();

    std::u16string defaultsName() const { return sheetKind_ + u"_defaults"; }

    // Objects are taken down from the last member to the first.
    PrinterHandle* printer_;
    MetaDataIF* settings_;
    CriticalSection* lock_;
    CenteredMessageBoxes messageBoxes_;
    std::u16string sheetKind_;
    bool rightToLeft_ = false;
    DWORD startPage_ = 0;
    std::shared_ptr<DriverInfo> driverInfo_;
    std::unique_ptr<std::remove_pointer_t<HMODULE>, decltype(&FreeLibrary)> resourceModule_;
    std::unique_ptr<void, decltype(&releaseActivationContext)> activationContext_;
    std::unique_ptr<DllFile> richEditLibrary_;
    ComUser comUser_;
    std::shared_ptr<DIContainer> container_;
    std::shared_ptr<ListenerSet> listeners_;
    std::shared_ptr<StringValueProvider> values_;
    std::shared_ptr<LocalStorage> storage_;
    std::shared_ptr<UserRegistoryStorage> userRegistry_;
    std::shared_ptr<ShortcutModel> shortcutModel_;
    std::shared_ptr<UserSettingRepository> repository_;
    std::vector<std::shared_ptr<Screen::PropertyPage>> pages_;
    std::vector<HPROPSHEETPAGE> pageHandles_;
};
