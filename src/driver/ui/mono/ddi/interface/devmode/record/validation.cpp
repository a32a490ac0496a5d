/*
 * Loads a DEVMODE and the settings stored outside it into the device's capabilities, and writes
 * them back from there. deserialize lays the sources over one another, the later ones winning;
 * serialize has a Serialize collect the result for the printer's data, the job codes and the
 * DEVMODE. Both obey the use and skip flags, which may be switched between the two steps.
 * serialize fills the DEVMODE that deserialize has set up, so it comes second. beginChanges
 * belongs between them: its snapshots limit what is stored outside the DEVMODE to later changes.
 */
#include "devmode/record/validation.h"

#include "devmode/databases/device_db.h"
#include "devmode/record/installed_settings.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/text/strings.h"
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

// The device settings take part in the reading only: they shape the capabilities but aren't stored
// again. Writing is tried even after a failed reading, though the answer is then false.
bool Validation::convert(const DEVMODEW* input, DrvDevmode_S* output) {
    useRegistoryStream();
    const bool read = deserialize(input, output);
    skipRegistoryStream();
    return serialize() && read;
}

bool Validation::deserialize(const DEVMODEW* input, DrvDevmode_S* output) try {
    // Comes first, as the streams and public fields below are taken from the DEVMODE that is set
    // up here.
    devmode_->setupDevmode(input, output);
    CapsDBIF* const capsDB = settings_->getCapsDB();
    if (!capsDB)
        return false;
    // What the DEVMODE doesn't tell must not be left over from the one before.
    capsDB->RestoreOpenedValues();
    // From here on each source overrides those before it: device settings, job codes, installed
    // names, the plug-ins' stream, the core stream, the public fields. A stream that can't be read
    // changes nothing, so its items keep what an earlier source gave them.
    Deserialize reader(capsDB);
    if (useRegistory_)
        reader.applyStream(brisel_.loadDeviceSettings());
    if (useJobcode_)
        reader.applyStream(brisel_.deserializeBrisel());
    applyInstalledNames();
    if (input) {
        if (usePlugin_)
            reader.applyStream(devmode_->readStream(DevmodeArea::Plugin));
        reader.applyStream(devmode_->readStream(DevmodeArea::Core));
        // The public fields win: applications know no others.
        devmode_->applyPublicDevmode();
        devmode_->adjustLoadedSettings();
        if (!installedNames_.empty() && devmode_->storedValue(decidedKey.c_str()).empty())
            renewFormerNames();
    }
    return true;
} catch (...) {
    return false;
}

// Has to run before the DEVMODE is read, so that a name in there can replace an installed one.
// Only names that the capabilities accept are remembered, because buildDevmodeStream later treats
// installedNames_ as what is inherited.
void Validation::applyInstalledNames() {
    installedNames_.clear();
    const ItemValues installed = brisel_.installedSettings();
    for (const WCHAR* const name : documentNames) {
        const auto given = installed.find(name);
        if (given != installed.end() &&
            settings_->getCapsDB()->SetItemCurrentValue(name, given->second.c_str(), 1))
            installedNames_.insert(*given);
    }
}

// Former releases stored names that nobody had chosen.
void Validation::renewFormerNames() {
    CapsDBIF* const capsDB = settings_->getCapsDB();
    const ItemValues former = brisel_.formerInstalledSettings();
    for (const auto& [name, given] : installedNames_) {
        const CapsItem item = getCapsItem(capsDB, name.c_str());
        const auto known = former.find(name);
        // A name counts as not chosen when it equals what was installed formerly or, if nothing is
        // known of that, the model's reset value. With Lab1 installed formerly and Lab2 now, a
        // DEVMODE with Lab1 gets Lab2, while one with Ann keeps Ann.
        if (item && textOrEmpty(item->currentValue) ==
                        (known != former.end() ? known->second : textOrEmpty(item->resetValue)))
            capsDB->SetItemCurrentValue(name.c_str(), given.c_str(), 1);
    }
}

// Collects the names that may be left out because they are inherited. If Lab is installed and
// still current, a user's or everybody's defaults omit it and so follow a later installation,
// while a document's DEVMODE stores it. Needs writer_, which serialize makes beforehand.
Bytes Validation::buildDevmodeStream() {
    const bool isPreference = isForEverybody_ || context_->has(userDefaultCall);
    ItemValues open;
    for (const WCHAR* const name : documentNames) {
        const auto given = installedNames_.find(name);
        const CapsItem item = getCapsItem(settings_->getCapsDB(), name);
        const std::u16string inherited = given != installedNames_.end() ? given->second
                                         : item ? textOrEmpty(item->resetValue)
                                                : std::u16string();
        // Documents keep a name that there is: what prints them knows no other.
        if (isPreference || inherited.empty())
            open.emplace(name, inherited);
    }
    return writer_->buildDevmodeStream(isForEverybody_, open);
}

// Takes the snapshots from the capabilities as they are now, so the settings must have been read
// before. If no Serialize can be made, earlier snapshots stay as they are.
void Validation::beginChanges() try {
    const auto streams = Serialize::create(environment_, settings_->getCapsDB());
    if (!streams)
        return;
    shownDeviceSettings_ = readStream(streams->buildRegistoryStream());
    shownJobCode_ = readStream(streams->buildJobcodeStream());
    // What is stored may be about the model that the printer was before.
    const ItemValues stored = readStream(brisel_.loadDeviceSettings());
    // Makes a change of model show up as a change. With A stored and B configured, the snapshot
    // says A and the next stream B, so applyChanges stores B; with B in both, A would stay stored.
    if (const auto model = stored.find(settingsModelKey); model != stored.end())
        shownDeviceSettings_[settingsModelKey] = model->second;
} catch (const std::exception&) {
    // What isn't known to be unchanged is stored.
}

bool Validation::storeDeviceSettings() {
    const Bytes stream = writer_->buildRegistoryStream();
    // Without a snapshot nothing is merged, and the whole stream is saved.
    if (shownDeviceSettings_.empty())
        return brisel_.saveDeviceSettings(stream);
    ItemValues values = readStream(stream);
    ItemValues stored =
        applyChanges(readStream(brisel_.loadDeviceSettings()), shownDeviceSettings_, values);
    // Adds the model where the stored settings lack it, even if it didn't change; a name that is
    // there already stays.
    stored.emplace(settingsModelKey, values[settingsModelKey]);
    if (!brisel_.saveDeviceSettings(makeStream(stored)))
        return false;
    // The snapshot moves on only after a successful save. After a failure the same changes still
    // differ from it and are stored by the next call.
    shownDeviceSettings_ = std::move(values);
    return true;
}

bool Validation::storeJobCode() {
    const Bytes stream = writer_->buildJobcodeStream();
    if (stream.empty() || !brisel_.serializeBrisel(stream, shownJobCode_))
        return false;
    // An empty snapshot stays empty. Filling it would make the next call pass on a state to
    // compare with, although beginChanges was never asked for one.
    if (!shownJobCode_.empty())
        shownJobCode_ = readStream(stream);
    return true;
}

// Tries again at each call for as long as create gives null. Once made, the writer is kept along
// with the streams it has already compressed.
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
        written = storeDeviceSettings();
    // Kept apart, since the job codes overwrite `written` next. Device settings that don't take
    // part count as saved.
    const bool isDeviceSaved = written || !useRegistory_;
    if (useJobcode_)
        written = storeJobCode();
    // If store() gives nothing, the answer is that of the last store made above, or false if
    // neither took part.
    if (!devmode_->store())
        return written;
    if (usePlugin_) {
        const Bytes plugin = writer_->buildPluginStream();
        // An empty plug-in stream is no failure and is just not written. A failed write ends here,
        // before the core stream is touched.
        if (!plugin.empty() && !devmode_->writeStream(DevmodeArea::Plugin, plugin))
            return false;
    }
    Bytes core = buildDevmodeStream();
    const bool propertySheet = context_->has(propertySheetCall) && !context_->has(printSchemaCall);
    if (propertySheet || context_->has(conversionCall))
        devmode_->setCustomPaperFeedDirection(core);
    // isDeviceSaved is tested last, so the DEVMODE is completed even when the device settings
    // couldn't be stored; the caller still gets false.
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
    // Without a factory DEVMODE the null input leaves the opened values with the stored settings
    // and installed names on top. Device settings and job codes are then switched off, so the
    // reset reads but never stores them; the plug-ins' stream stays on and is written.
    const bool read = deserialize(known ? &defaults.dmPublic : nullptr, output);
    skipRegistoryStream();
    skipJobcodeStream();
    return serialize() && read;
}
