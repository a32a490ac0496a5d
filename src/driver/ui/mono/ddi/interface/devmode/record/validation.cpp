#include "devmode/record/validation.h"

#include "devmode/databases/device_db.h"
#include "services/driver_context.h"

std::unique_ptr<Validation> Validation::create(const PrinterEnvironment& environment,
                                               Encrypt* translator,
                                               const std::u16string& printerName,
                                               const std::u16string& driverName,
                                               MetaDataIF* settings, const DriverContext* context,
                                               TraceLogger* logger) try {
    if (!environment.module || !environment.printer || printerName.empty() || driverName.empty() ||
        !settings || !context)
        return nullptr;
    auto devmode = DriverDevmode::create(environment, printerName, settings, logger);
    if (!devmode)
        return nullptr;
    return std::unique_ptr<Validation>(
        new Validation(environment, translator, settings, context, std::move(devmode)));
} catch (const std::exception&) {
    return nullptr;
}

bool Validation::convert(const DEVMODEW* input, DrvDevmode_S* output) {
    useRegistoryStream();
    const bool read = deserialize(input, output);
    skipRegistoryStream();
    return serialize() && read;
}

bool Validation::deserialize(const DEVMODEW* input, DrvDevmode_S* output) try {
    devmode_->setupDevmode(input, output);
    CapsDBIF* const capsDB = settings_->getCapsDB();
    if (!capsDB)
        return false;
    // What the DEVMODE doesn't tell must not be left over from the one before.
    capsDB->RestoreOpenedValues();
    Deserialize reader(capsDB);
    if (useRegistory_)
        reader.applyStream(brisel_.loadDeviceSettings());
    if (useJobcode_)
        reader.applyStream(brisel_.deserializeBrisel());
    if (input) {
        if (usePlugin_)
            reader.applyStream(devmode_->readStream(DevmodeArea::Plugin));
        reader.applyStream(devmode_->readStream(DevmodeArea::Core));
        // The public fields win: applications know no others.
        devmode_->applyPublicDevmode();
        devmode_->adjustLoadedSettings();
        // The user's preferences may be older than what was installed for them.
        if (useJobcode_ && context_->has(userDefaultCall))
            reader.applyStream(brisel_.newInstalledSettings());
    }
    return true;
} catch (...) {
    return false;
}

void Validation::beginChanges() try {
    const auto streams = Serialize::create(environment_, settings_->getCapsDB());
    if (!streams)
        return;
    device_.shown = readStream(streams->buildRegistoryStream());
    jobcode_.shown = readStream(streams->buildJobcodeStream());
    // What is stored may be about the model that the printer was before.
    const ItemValues stored = readStream(brisel_.loadDeviceSettings());
    if (const auto model = stored.find(settingsModelKey); model != stored.end())
        device_.shown[settingsModelKey] = model->second;
} catch (const std::exception&) {
    // What isn't known to be unchanged is stored.
}

bool Validation::store(SharedStream& shared, Bytes stream) {
    if (shared.shown.empty())
        return (brisel_.*shared.save)(stream);
    ItemValues values = readStream(stream);
    // Those of another model belong together.
    if (values[settingsModelKey] == shared.shown[settingsModelKey]) {
        ItemValues merged = values;
        for (const auto& [item, value] : readStream((brisel_.*shared.load)()))
            if (values[item] == shared.shown[item])
                merged[item] = value;
        stream = makeStream(merged);
    }
    if (!(brisel_.*shared.save)(stream))
        return false;
    shared.shown = std::move(values);
    return true;
}

Serialize* Validation::writer() {
    if (!writer_)
        writer_ = Serialize::create(environment_, settings_->getCapsDB());
    return writer_.get();
}

bool Validation::serializeUpgrade() try {
    return writer() && brisel_.saveUpgradeSettings(writer()->buildRegistoryStream());
} catch (...) {
    return false;
}

bool Validation::serialize() try {
    if (!writer())
        return false;
    // Who may not write the device settings can still change the DEVMODE.
    bool written = false;
    if (useRegistory_)
        written = store(device_, writer_->buildRegistoryStream());
    const bool isDeviceSaved = written || !useRegistory_;
    if (useJobcode_)
        written = store(jobcode_, writer_->buildJobcodeStream());
    if (!devmode_->store())
        return written;
    if (usePlugin_) {
        const Bytes plugin = writer_->buildPluginStream();
        if (!plugin.empty() && !devmode_->writeStream(DevmodeArea::Plugin, plugin))
            return false;
    }
    Bytes core = writer_->buildDevmodeStream(isForEverybody_);
    const bool propertySheet = context_->has(propertySheetCall) && !context_->has(printSchemaCall);
    if (propertySheet || context_->has(conversionCall))
        devmode_->setCustomPaperFeedDirection(core);
    return devmode_->writeStream(DevmodeArea::Core, core) && devmode_->storeDevmode() &&
           isDeviceSaved;
} catch (...) {
    return false;
}

bool Validation::resetToDefault(DrvDevmode_S* output) {
    useRegistoryStream();
    useJobcodeStream();
    usePluginStream();
    DrvDevmode_S defaults;
    DeviceDBIF* const deviceDB = settings_->getDeviceDB();
    const bool known = deviceDB && deviceDB->getFactoryDevmode(&defaults);
    const bool read = deserialize(known ? &defaults.dmPublic : nullptr, output);
    skipRegistoryStream();
    skipJobcodeStream();
    return serialize() && read;
}

bool Validation::addInstalledSettings(DrvDevmode_S* preferences) try {
    if (!brisel_.hasInstalledSettings())
        return true;
    useRegistoryStream();
    const bool read = deserialize(&preferences->dmPublic, preferences);
    skipRegistoryStream();
    if (!read)
        return false;
    Deserialize(settings_->getCapsDB()).applyStream(brisel_.newInstalledSettings());
    return serialize();
} catch (...) {
    return false;
}
