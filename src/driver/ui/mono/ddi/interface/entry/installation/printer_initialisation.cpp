#include "entry/installation/printer_initialisation.h"

#include <winreg.h>

#include <algorithm>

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
        readInstallerFiles();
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
        return imported && !isUpgradeLost_ && !isInstallerLost_;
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
        storeCustomisationSwitches(capsDB, data_, *installer_);
        const bool isUpgraded = hasAnswered && !isFirst_;
        const bool isStored = storeSettings(*settings, *validation, installer_->getItemValues(),
                                            isUpgraded ? DeviceSettings::Upgraded
                                            : isFirst_ ? DeviceSettings::New
                                                       : DeviceSettings::Known);
        isUpgradeLost_ = isUpgraded && !isStored;
        isInstallerLost_ =
            !(isStored && passInstallerFileOn(*Serialize::create(environment_, capsDB)) &&
              noteTakenFile(data_));
    }

    void readInstallerFiles() {
        const int taken = readTakenFile(data_);
        lastInstallerFile_ = taken;
        installerValues_ = readInstallerValues(environment_, call_.translator());
        for (const auto& [name, value] : installerValues_)
            lastInstallerFile_ = std::max(lastInstallerFile_, value.file);
        installerFile_ = InstallerIni::readFile(lastInstallerFile_ + 1);
        if (installerFile_) {
            ++lastInstallerFile_;
            for (const auto& [name, value] : *installerFile_)
                installerValues_[name] = value;
        }
        installer_.emplace(environment_, installerValues_, isFirst_ ? -1 : taken);
    }

    // The file goes once all that it holds is stored.
    bool passInstallerFileOn(const Serialize& streams) {
        if (!installerFile_)
            return true;
        if (!keepInstallerValues(environment_, call_.translator(), installerValues_) ||
            !installNamedPrinters(streams))
            return false;
        InstallerIni::removeFile();
        return true;
    }

    bool installNamedPrinters(const Serialize& streams) {
        bool done = true;
        for (const std::u16string& section : InstallerIni::getSections(*installerFile_)) {
            auto printer = PrinterHandle::create(section.c_str(), 1, 0);
            if (!printer || printer->getDriverName() != driverName_ ||
                InstallerIni::isSectionOf(section, call_.printer().getPrinterName()))
                continue;
            const DriverCall call(std::move(printer), anyCall | pluginCall);
            const PrinterEnvironment environment = call.environment();
            PrinterDataStore data(environment.printer, environment.lock);
            const InstallerIni installer(environment, installerValues_, readTakenFile(data));
            installer.importPrinterDataEntries();
            importUiCustomize(environment, installer);
            storeCustomisationSwitches(ComponentFactory(call).createMetaData()->getCapsDB(), data,
                                       installer);
            ItemValues values = installer.getItemValues();
            // Settings of the device wait for the printer's own upgrade: they need its model.
            const bool isComplete = std::erase_if(values, [&](const auto& value) {
                                        return streams.isDeviceSetting(value.first);
                                    }) == 0;
            done = addInstalledSettings(environment, call_.translator(), values) &&
                   (!isComplete || noteTakenFile(data)) && done;
        }
        return done;
    }

    static int readTakenFile(PrinterDataStore& data) {
        DWORD number = 0;
        data.getDword(takenInstallerFile, number, uiScope);
        return static_cast<int>(number);
    }

    bool noteTakenFile(PrinterDataStore& data) {
        return lastInstallerFile_ == 0 ||
               data.setDword(takenInstallerFile, lastInstallerFile_, uiScope);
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

    static void storeCustomisationSwitches(CapsDBIF* capsDB, PrinterDataStore& data,
                                           const InstallerIni& installer) {
        const auto isOn = [&](const WCHAR* item) {
            return getItemCurrentValueString(capsDB, item) == u"on";
        };
        // What a set-up program switched on stays on.
        if (const bool asks = std::ranges::any_of(popupItems, isOn);
            asks || !installer.hasPrinterDataEntry(u"gr_scope", u"EnablePopup"))
            data.setDword(u"EnablePopup", asks, u"gr_scope");
        if (const bool isCustomised = isOn(u"customize_enable");
            isCustomised || !installer.hasPrinterDataEntry(commonScope, u"Customize_Enable"))
            data.setDword(u"Customize_Enable", isCustomised, commonScope);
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
    InstallerValues installerValues_;               // of all set-up files
    std::optional<InstallerValues> installerFile_;  // of the one that is there now
    int lastInstallerFile_ = 0;
    std::optional<InstallerIni> installer_;
    bool isInstallerLost_ = false;
    bool isUpgradeLost_ = false;
};

}  // namespace

bool initialisePrinter(const DriverCall& call) {
    return PrinterInitialisation(call).run();
}
