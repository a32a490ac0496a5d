#include "session/gui_session.h"

#include <stdexcept>

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/lang_db_if.h"
#include "foundation/capabilities/paper_db_if.h"
#include "foundation/printer/driver_info.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/user_registory_storage.h"
#include "foundation/system/contain_failures.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"
#include "script/di/di_container.h"
#include "script/di/di_lua_loader.h"
#include "session/builders/described_screens.h"
#include "session/dialog_template.h"
#include "session/gui_types.h"
#include "session/property_sheet.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"
#include "window/centered_message_box.h"
#include "window/image_hack.h"
#include "window/listener_set.h"
#include "window/module_instance.h"
#include "window/string_value_provider.h"
#include "window/usage_log.h"
#include "window/wordings.h"

namespace {

const std::u16string hookSet = u"msgbox_hook";

void requireArguments(MetaDataIF* settings, PrinterHandle* printer, CriticalSection* lock) {
    if (!printer)
        throw std::invalid_argument("PritnerHandle iss NULL.");
    if (!settings)
        throw std::invalid_argument("MetaDataIF is NULL.");
    if (!settings->getCapsDB() || !settings->getLangDB() || !settings->getPaperDB())
        throw std::invalid_argument("Member of MetaDataIF is NULL.");
    if (!lock)
        throw std::invalid_argument("Critical Section NULL.");
}

}  // namespace

CenteredMessageBoxes::CenteredMessageBoxes(CriticalSection* lock) : lock_(lock) {
    if (ImageHack::registerHookSet(hookSet, getModuleInstance(), lock_))
        installImportHook(hookSet, u"user32.dll", u"MessageBoxW",
                          reinterpret_cast<FARPROC>(messageBoxCentered));
}

CenteredMessageBoxes::~CenteredMessageBoxes() {
    ImageHack::removeHookSet(hookSet, lock_);
}

GuiObjects_S::GuiObjects_S(MetaDataIF* settings, bool isDeviceSheet, PrinterHandle* printer,
                           CriticalSection* lock, UserSettingRepository::Callback callback)
    : printer_((requireArguments(settings, printer, lock), printer)),
      settings_(settings),
      lock_(lock),
      messageBoxes_(lock),
      sheetKind_(isDeviceSheet ? u"deviceproperties" : u"documentproperties"),
      driverInfo_(DriverInfo::create(lock, getModuleInstance(), printer)),
      resourceModule_(nullptr, FreeLibrary),
      activationContext_(createActivationContext(
                             driverInfo_->getConfigFilePath(u"GUI_DllName", u"ui_scope").c_str()),
                         releaseActivationContext),
      comUser_(lock) {
    loadResources();
    openStorages();
    seedDefaults();
    createObjects(std::move(callback));
    createPages();
}

GuiObjects_S::~GuiObjects_S() {
    try {
        writeUsageLog();
    } catch (...) {
        // The sheet ends all the same.
    }
}

GuiEnvironment GuiObjects_S::getEnvironment() const {
    return {printer_, settings_,  lock_,    driverInfo_,    container_,
            values_,  listeners_, storage_, shortcutModel_, rightToLeft_};
}

void GuiObjects_S::loadResources() {
    const std::u16string named = driverInfo_->getConfigFilePath(u"Resource_DllName", u"ui_scope");
    resourceModule_.reset(LoadLibraryW(named.c_str()));
    if (!resourceModule_)
        resourceModule_.reset(LoadLibraryW(u"zanres.dll"));
    if (!resourceModule_)
        throw std::runtime_error("Cannot load resource.");

    // Its window class is there as long as the library is loaded.
    const std::u16string systemDirectory = getSystemDirectory();
    if (systemDirectory.empty())
        throw std::runtime_error("SystemDirectory NULL.");
    richEditLibrary_ = DllFile::create((systemDirectory + u"\\MSFTEDIT.dll").c_str(), false);
    if (!richEditLibrary_)
        throw BadAllocation("");
}

void GuiObjects_S::openStorages() {
    const HMODULE module = getModuleInstance();
    const std::u16string driverName = driverInfo_->getDriverName();
    const std::u16string folderName = getPrinterDirectoryName(printer_, lock_);
    storage_ = LocalStorage::create(driverName, folderName,
                                    getPackageFileName(module, PackageKind::Archive),
                                    ExtensionInfo(module, printer_).names(), u"cfz");
    storage_->setMainKeys(u"gui/main", defaultsName());
    userRegistry_ =
        UserRegistoryStorage::create(driverName, driverInfo_->getPrinterName(), folderName);
}

// What the user stored last goes before the file. Without either, the device's own defaults are
// taken, which are never written by themselves.
void GuiObjects_S::seedDefaults() {
    Bytes stored;
    if (userRegistry_ &&
        userRegistry_->getValue(u"gui", defaultsName(), stored, u"gui\\main", u"json")) {
        storage_->writeData(stored, u"gui/main", defaultsName());
        return;
    }
    if (storage_->exists(u"gui/main", defaultsName(), StorageLayer::User))
        return;
    constexpr std::pair<const WCHAR*, const WCHAR*> texts[] = {
        {u"initial_page", u".initial_page"},
        {u"initial_menu", u".initial_menu"},
        {u"initial_shortcut_view", u".shortcut_view"}};
    for (const auto& [item, path] : texts) {
        if (const auto value = findItemCurrentValue(settings_->getCapsDB(), item))
            storage_->writeString(u"gui/main", defaultsName(), path, *value);
    }
    constexpr WCHAR expanded[] = u"initial_shortcutlist_expanded";
    if (const auto value = findItemCurrentValue(settings_->getCapsDB(), expanded))
        storage_->writeBool(u"gui/main", defaultsName(), std::u16string(u".") + expanded,
                            *value == u"expand");
}

void GuiObjects_S::createObjects(UserSettingRepository::Callback callback) {
    values_ = std::make_shared<StringValueProvider>(settings_);
    listeners_ = std::make_shared<ListenerSet>();
    shortcutModel_ =
        ShortcutModel::create(Application::create(settings_, driverInfo_, values_, listeners_),
                              storage_, settings_, driverInfo_, sheetKind_);
    container_ = std::make_shared<DIContainer>(storage_, u"gui/layout");
    container_->addObject(
        std::make_shared<DILuaLoader>(storage_, getModuleInstance(), printer_, lock_, settings_));
    registerGuiTypes(*container_);
    repository_ = std::make_shared<UserSettingRepository>(settings_, storage_, sheetKind_,
                                                          std::move(callback), userRegistry_);
}

void GuiObjects_S::createPages() {
    const std::shared_ptr<DIObject> description = container_->get(sheetKind_);
    if (!description)
        throw std::runtime_error("Cannot find screen definition file.");
    description->resolve();
    const auto sheet = description->property<Screen::PropertySheet>(sheetKind_);
    if (!sheet)
        throw std::runtime_error("The screen definition file describes no sheet.");

    rightToLeft_ = isRightToLeftWanted();
    patchDialogTemplate(resourceModule_.get(), sheetKind_, sheet->pageWidth, sheet->pageHeight,
                        rightToLeft_);

    const auto& [scope, name] = storage_->getMainKeys();
    const std::u16string startPage = getDocumentString(*storage_, scope, name, u".initial_page");
    for (const std::u16string& pageName : sheet->pageNames) {
        const auto hiddenBy = sheet->pageHiddenBy.find(pageName);
        if (hiddenBy != sheet->pageHiddenBy.end() && !hasSettings(*container_, hiddenBy->second))
            continue;
        const auto page = std::make_shared<Screen::PropertyPage>(
            pageName, getEnvironment(), resourceModule_.get(), repository_, false);
        // A page that can't be made is missing on the sheet.
        containFailures([&] {
            const HPROPSHEETPAGE handle =
                page->createPage(activationContext_.get(), sheet->showHelp);
            if (pageName == startPage && sheetKind_ == u"documentproperties")
                startPage_ = static_cast<DWORD>(pageHandles_.size());
            pageHandles_.push_back(handle);
            pages_.push_back(page);
        });
    }
    pageHandles_.push_back(nullptr);
    description->release();
}

bool GuiObjects_S::isRightToLeftWanted() const {
    const std::u16string language = getLanguage(settings_);
    return getItemCurrentValueString(settings_->getCapsDB(), u"rtl_language_support") == u"on" &&
           (language == u"arabic" || language == u"Arabic");
}

void GuiObjects_S::writeUsageLog() {
    if (sheetKind_ == u"documentproperties" && repository_ && repository_->isApplied())
        UsageLog(settings_, storage_, u"gui/log", u"feature_count", u"btn_.+|torviskportname")
            .collect();
}
