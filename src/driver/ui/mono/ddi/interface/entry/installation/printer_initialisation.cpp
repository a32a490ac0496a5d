#include "entry/installation/printer_initialisation.h"

#include <winreg.h>
#include <winspool.h>

#include <algorithm>

#include "devmode/databases/device_db.h"
#include "devmode/legacy/legacy_printer_settings.h"
#include "devmode/record/installed_settings.h"
#include "entry/capabilities/device_capability_cache.h"
#include "entry/component_factory.h"
#include "entry/installation/device_upgrade.h"
#include "entry/installation/package_values.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/printer/printer_folders.h"
#include "foundation/printer/win_spool.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/registry.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/environment.h"
#include "services/install/installer_ini.h"
#include "services/install/module_package.h"
#include "services/install/zan_db_ini.h"
#include "services/log/trace_logger.h"
#include "services/printer_storage.h"
#include "services/program.h"

namespace {

constexpr const WCHAR* uiScope = u"ui_scope";
constexpr const WCHAR* commonScope = u"common_scope";
// The number of the last set-up file that the printer took over.
constexpr const WCHAR* takenInstallerFile = u"Installed_File";

constexpr const WCHAR* popupItems[] = {u"popup_jobtype", u"popup_usercode",
                                       u"popup_authentications", u"popup_billingcode",
                                       u"popup_singlesignon"};

// A step that fails leaves the others their turn; without memory there is no going on.
template <class Step>
void attempt(Step step) try {
    step();
} catch (const std::bad_alloc&) {
    throw;
} catch (const std::exception&) {
}

class PrinterInitialisation {
public:
    explicit PrinterInitialisation(const DriverCall& call)
        : call_(call),
          environment_(call.environment()),
          driverName_(call.printer().getDriverName()),
          data_(environment_.printer, environment_.lock),
          isFirst_(!data_.hasValue(u"Device_Settings", uiScope)) {}

    bool run() {
        if (isFirst_)
            copyUserSettingRepository();
        const bool imported = importInstallRegistry(environment_, call_.translator());
        prepareStorage();
        deployModulePackage(environment_.module, driverName_);
        takeSetUpFile();
        attempt([&] { installer_->importPrinterDataEntries(); });
        importUiCustomize(environment_, *installer_);
        attempt([&] { importLegacySettings(); });
        attempt([&] { registerModels(environment_); });
        attempt([&] { prepareSettings(); });
        createFaxLogSetting();
        // The upgraded driver may answer otherwise. The cache itself stays where it is.
        if (!isFirst_)
            for (const CacheKind kind : {CacheKind::Folder, CacheKind::PrinterData})
                clearDeviceCapabilities(environment_, nullptr, kind);
        if (imported)
            removeStaleModuleCacheFolders(environment_.module, driverName_);
        return imported && isStored_ && newInstallerFile_ == 0;
    }

private:
    enum class DeviceSettings { Known, New, Upgraded };

    void copyUserSettingRepository() {
        DWORD repository;
        if (readRegistryDword(HKEY_LOCAL_MACHINE, u"SOFTWARE\\MORVA\\MORVA_DRV",
                              u"UserSettingRepository", &repository))
            data_.setDword(u"UserSettingRepository", repository, u"capsdb_scope");
    }

    // An upgraded driver reports its printers anew: a folder that is there keeps what lies in it.
    void prepareStorage() {
        const bool hasFolder =
            !getPrinterDirectoryName(environment_.printer, environment_.lock).empty();
        if (hasFolder && !isFirst_)
            return;
        setupPrinterStorageFolder(driverName_, hasFolder ? nullptr : environment_.printer,
                                  environment_.lock);
        startObsoleteStorageCleanup(driverName_, environment_.lock, true);
    }

    // The old settings are stored with a model of their own, which they may change.
    void importLegacySettings() {
        LegacyPrinterSettings legacy(environment_, call_.translator());
        if (legacy.generation() == LegacyPrinterSettings::Generation::None)
            return;
        const DriverCall migration(usePrinterHandle(call_.printer().getHandle()),
                                   migrationCall | anyCall | pluginCall);
        ComponentFactory factory(migration);
        const auto settings = factory.createMetaData();
        // Settings that couldn't be stored are taken over the next time.
        if (!legacy.apply(settings->getCapsDB()) ||
            storeSettings(*settings, *factory.createValidation(settings.get(), nullptr),
                          legacy.getItemValues(), DeviceSettings::New))
            legacy.removeMark();
    }

    void prepareSettings() {
        ComponentFactory factory(call_);
        const auto settings = factory.createMetaData();
        const auto validation = factory.createValidation(settings.get(), &handlerLogger());
        CapsDBIF* const capsDB = settings->getCapsDB();
        if (!capsDB)
            return;
        if (data_.hasValue(u"Device_Settings", uiScope)) {
            // A new printer's are a former driver's, which have just come.
            validation->useRegistoryStream();
            validation->deserialize(nullptr, nullptr);
        }
        const bool hasAnswered =
            updateFromDevice(environment_, *capsDB, validation.get(), *installer_, isFirst_);
        if (getItemCurrentValueString(capsDB, u"enable_jobstatusmonitor") == u"on")
            setupJobStatusMonitor();
        storeMediaTypeAsBinSupport(capsDB);
        storeCustomisationSwitches(capsDB);
        const bool isUpgraded = hasAnswered && !isFirst_;
        if (!storeSettings(*settings, *validation, installer_->getItemValues(),
                           isUpgraded ? DeviceSettings::Upgraded
                           : isFirst_ ? DeviceSettings::New
                                      : DeviceSettings::Known))
            isStored_ = false;
        else if (newInstallerFile_ != 0 &&
                 data_.setDword(takenInstallerFile, newInstallerFile_, uiScope))
            newInstallerFile_ = 0;
    }

    // A program or a former release may have stored the installed name in everybody's default.
    // There it stays open, for the next one to come.
    void openPrinterDefault() {
        const ItemValues installed = readInstalledSettings(environment_, call_.translator());
        DrvDevmode_S printerDefault{};
        if (installed.empty() ||
            !DeviceDB::create(environment_, true)->getPrinterDevmode(&printerDefault))
            return;
        auto& core = printerDefault.core;
        ItemValues values = readStream({std::begin(core), std::end(core)});
        if (std::erase_if(values,
                          [&](const auto& value) { return holdsValue(installed, value); }) == 0)
            return;
        const Bytes stream = makeStream(values);
        if (stream.size() >= sizeof core)
            return;
        std::ranges::fill(std::ranges::copy(stream, core).out, std::end(core), BYTE(0));
        signDevmode(printerDefault);
        PRINTER_INFO_8W information{&printerDefault.dmPublic};
        WinSpool::create(environment_.printer, environment_.lock)->setPrinter(8, &information, 0);
    }

    // Each printer takes a set-up file once. It counts as taken when all of it is stored.
    void takeSetUpFile() {
        DWORD last = 0;
        data_.getDword(takenInstallerFile, last, uiScope);
        const int taken = isFirst_ ? -1 : static_cast<int>(last);
        InstallerFile file;
        isStored_ = false;
        attempt([&] {
            file = takeInstallerFile(environment_, call_.translator(), taken);
            isStored_ = true;
        });
        const bool isNew = file.number > taken;
        newInstallerFile_ = isNew ? static_cast<DWORD>(file.number) : 0;
        installer_.emplace(environment_, isNew ? file.values : InstallerValues());
        if (isNew)
            attempt([&] { openPrinterDefault(); });
    }

    // The one place that decides what an installation stores: settings of the device in the
    // printer's data, and whatever else was given for everybody who uses the printer. The rest of
    // the model's values isn't stored: some, such as a login name, are those of the spooler.
    bool storeSettings(MetaDataIF& settings, ValidationIF& validation, const ItemValues& given,
                       DeviceSettings device) {
        CapsDBIF* const capsDB = settings.getCapsDB();
        const auto streams = Serialize::create(environment_, capsDB);
        if (!streams)
            return false;
        ItemValues forUsers;
        for (const auto& [item, value] : given) {
            if (!streams->isDeviceSetting(item))
                forUsers[item] = value;
            else if (capsDB->SetItemCurrentValue(item.c_str(), value.c_str(), 1) &&
                     device == DeviceSettings::Known)
                device = DeviceSettings::New;
        }
        if (!addInstalledSettings(environment_, call_.translator(), forUsers))
            return false;
        // They come last: with them, the printer is no longer new.
        validation.useRegistoryStream();
        return device == DeviceSettings::Known ||
               (device == DeviceSettings::Upgraded ? validation.serializeUpgrade()
                                                   : validation.serialize());
    }

    void storeCustomisationSwitches(CapsDBIF* capsDB) {
        const auto isOn = [&](const WCHAR* item) {
            return getItemCurrentValueString(capsDB, item) == u"on";
        };
        storeSwitch(u"EnablePopup", u"gr_scope", std::ranges::any_of(popupItems, isOn));
        storeSwitch(u"Customize_Enable", commonScope, isOn(u"customize_enable"));
    }

    // Off goes only what a customisation switched on itself.
    void storeSwitch(const std::u16string& name, const WCHAR* scope, bool isWanted) {
        const std::u16string mark = name + u"_Customised";
        DWORD isOn = 0;
        data_.getDword(name, isOn, scope);
        if (isWanted && !isOn) {
            data_.setDword(mark, 1, scope);
            data_.setDword(name, 1, scope);
        } else if (!isWanted && data_.hasValue(mark, scope)) {
            data_.setDword(name, 0, scope);
            data_.deleteValue(mark, scope);
        }
    }

    // The monitor program keeps its settings for all users; what is there stays.
    void setupJobStatusMonitor() {
        const auto beside = [&](const WCHAR* stem, const WCHAR* extension) {
            return makeSiblingModulePath(environment_.module, 6, stem, extension);
        };
        const std::u16string folder =
            getCommonAppDataFolder() + u"\\Job Status Monitor\\" + escapeFileName(driverName_);
        const std::u16string logFolder = folder + u"\\log";
        ensureStorageFolder(folder, 0, true);
        ensureStorageFolder(logFolder, 0, true);
        copyFileLocked(beside(u"js", u"ini"), folder + u"\\settings.ini", false);
        copyFileLocked(beside(u"jl", u"xml"), logFolder + u"\\log4j.xml", false);
        // One that runs is of the former driver.
        if (!isFirst_)
            startProgram(beside(u"jn", u"exe"), u"\"/shutdown\"");
    }

    void storeMediaTypeAsBinSupport(CapsDBIF* capsDB) {
        DWORD driverType = 0;
        data_.getDword(u"DriverType", driverType, commonScope);
        if (driverType != 2 || data_.getPageLanguage() != u"PostScript")
            return;
        const std::u16string value =
            getItemCurrentValueString(capsDB, u"devicecapabilities_mediatypeasbinsupport");
        data_.setStringValue(u"MediaTypeAsBinSupport", value.empty() ? u"off" : value, commonScope);
    }

    void createFaxLogSetting() {
        constexpr std::string_view usual = R"({"output":"on","days":30})";
        const std::u16string path =
            makePrinterDataFolderPath(driverName_, u"", true) + u"faxlogsetting.json";
        if (data_.getPageLanguage() == u"KDFAX" && !driverName_.empty() && !fileExistsLocked(path))
            writeFileLocked(path, {usual.begin(), usual.end()});
    }

    const DriverCall& call_;
    PrinterEnvironment environment_;
    std::u16string driverName_;
    PrinterDataStore data_;
    bool isFirst_;
    std::optional<InstallerIni> installer_;
    DWORD newInstallerFile_ = 0;  // its number until all of it is stored
    bool isStored_ = true;
};

}  // namespace

bool initialisePrinter(const DriverCall& call) {
    return PrinterInitialisation(call).run();
}
