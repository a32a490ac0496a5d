#include "devmode/record/brisel.h"

#include <fileapi.h>
#include <sysinfoapi.h>

#include <algorithm>
#include <cstring>

#include "devmode/record/personal_data.h"
#include "devmode/record/settings_streams.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/path_lock.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/system/binary_buffer.h"
#include "services/job_codes/stored_bytes.h"
#include "services/printer_storage.h"

namespace {

constexpr const WCHAR* uiScope = u"ui_scope";
constexpr const WCHAR* commonScope = u"common_scope";

// Stands before the settings in the shared file, and alone in the printer's data.
struct SettingsStamp {
    FILETIME written;
    DWORD checkWord;
};
static_assert(sizeof(SettingsStamp) == 12);

SettingsStamp makeStamp() {
    SettingsStamp stamp{};
    GetSystemTimeAsFileTime(&stamp.written);
    stamp.checkWord = computeBufferChecksum(&stamp.written, sizeof stamp.written);
    return stamp;
}

bool readStamp(const Bytes& bytes, SettingsStamp& stamp) {
    if (bytes.size() < sizeof stamp)
        return false;
    std::memcpy(&stamp, bytes.data(), sizeof stamp);
    return true;
}

void dropUpgrade(PrinterDataStore& data) {
    data.deleteValue(u"Upgrade_Bidi_Settings", uiScope);
    data.deleteValue(u"Upgrade_Bidi_ModelName", commonScope);
}

// By a policy.
bool isRuledOut(CapsDBIF* capsDB, const WCHAR* itemName, const std::u16string& optionName) {
    const CapsItem item = getCapsItem(capsDB, itemName);
    if (!item || !isItemKind(item->kind, u"pickone"))
        return false;
    const auto* option = static_cast<const CDB_PickOneElement_S*>(item->kindData);
    while (option && option->name != optionName)
        option = option->next;
    return option && option->locked;
}

}  // namespace

bool Brisel::saveDeviceSettings(const Bytes& stream) {
    Bytes stored;
    if (stream.empty() || !translator_ || !encodeStoredBytes(*translator_, stream, stored))
        return false;
    const PathLock lock(sharedSettingsPath());
    PrinterDataStore data(environment_.printer, environment_.lock);
    applyPendingUpgrade(data);
    if (!writePrinterSettings(data, stream, stored))
        return writeSharedSettingsFile(data, stream, stored);
    dropSharedSettings(data);
    return true;
}

bool Brisel::saveUpgradeSettings(const Bytes& stream) {
    Bytes stored;
    const PathLock lock(sharedSettingsPath());
    PrinterDataStore data(environment_.printer, environment_.lock);
    applyPendingUpgrade(data);
    if (stream.empty() || !translator_ || !encodeStoredBytes(*translator_, stream, stored) ||
        !writeUpgrade(data, stored, readStream(stream)[settingsModelKey]))
        return false;
    dropSharedSettings(data);
    return true;
}

Bytes Brisel::loadDeviceSettings() try {
    PrinterDataStore data(environment_.printer, environment_.lock);
    // Whoever stores settings now takes it over; readers wait for nobody.
    if (data.isUpgradePending())
        if (const auto lock = PathLock::tryLock(sharedSettingsPath()))
            applyPendingUpgrade(data);
    // Read in the opposite order of their writing: settings that outdate the file are there by now.
    Bytes shared = readSharedSettings(data);
    Bytes stream = readPrinterSettings(data);
    return !shared.empty() && isUserUpdateEnabled(stream) ? shared : stream;
} catch (const std::exception&) {
    return {};
}

Bytes Brisel::storedDeviceSettings() {
    Bytes stored;
    Bytes file;
    PrinterDataStore(environment_.printer, environment_.lock)
        .getBinary(u"Device_Settings", stored, uiScope);
    const std::u16string path = sharedSettingsPath();
    if (!path.empty() && readFileLocked(path, file))
        stored.insert(stored.end(), file.begin(), file.end());
    return stored;
}

// While an upgrade waits, the store answers what it brought.
Bytes Brisel::readPrinterSettings(PrinterDataStore& data) {
    Bytes stored;
    Bytes stream;
    data.getBinary(u"Device_Settings", stored, uiScope);
    if (translator_)
        decodeStoredBytes(*translator_, stored, stream);
    return stream;
}

bool Brisel::writePrinterSettings(PrinterDataStore& data, const Bytes& stream,
                                  const Bytes& stored) {
    if (data.isUpgradePending())
        return false;
    if (isForPrintersModel(data, stream))
        return data.setBytes(u"Device_Settings", stored, uiScope);
    // With another model, the settings and its name change at once.
    if (!writeUpgrade(data, stored, readStream(stream)[settingsModelKey]))
        return false;
    applyPendingUpgrade(data);
    return true;
}

bool Brisel::writeUpgrade(PrinterDataStore& data, const Bytes& stored,
                          const std::u16string& model) {
    // From the last of them on, all count.
    const bool written = !data.isUpgradePending() && !model.empty() &&
                         data.setBytes(u"Upgrade_Bidi_Settings", stored, uiScope) &&
                         data.setStringValue(u"Upgrade_Bidi_ModelName", model, commonScope) &&
                         data.setDword(u"Upgrade_Bidi_Worked", 1, commonScope);
    if (!written && !data.isUpgradePending())
        dropUpgrade(data);
    return written;
}

void Brisel::applyPendingUpgrade(PrinterDataStore& data) {
    if (!data.isUpgradePending())
        return;
    Bytes settings;
    std::u16string model;
    // Until the last step, readers take what waits.
    const bool isComplete = data.getBinary(u"Upgrade_Bidi_Settings", settings, uiScope) &&
                            data.getString(u"Upgrade_Bidi_ModelName", model, commonScope);
    if (isComplete && (!data.setBytes(u"Device_Settings", settings, uiScope) ||
                       !data.setStringValue(u"PrinterModelName", model, commonScope)))
        return;
    if (data.setDword(u"Upgrade_Bidi_Worked", 0, commonScope))
        dropUpgrade(data);
}

bool Brisel::isForPrintersModel(PrinterDataStore& data, const Bytes& stream) {
    const std::u16string model = readStream(stream)[settingsModelKey];
    std::u16string name;
    data.getString(u"PrinterModelName", name, commonScope);
    return model.empty() || name == model;
}

std::u16string Brisel::sharedSettingsPath() {
    const std::u16string folder = getPrinterFolder(environment_.printer, environment_.lock);
    return folder.empty() ? folder : folder + u"Device_Settings.dat";
}

bool Brisel::isUserUpdateEnabled(const Bytes& printerStream) {
    constexpr const WCHAR* name = u"updatewithbidi_enableuser";
    CapsDBIF* const capsDB = settings_ ? settings_->getCapsDB() : nullptr;
    const auto stored = readStream(printerStream);
    const auto value = stored.find(name);
    // The printer's own value counts less than a policy and more than where the model begins.
    const bool isStored = value != stored.end() && !isRuledOut(capsDB, name, value->second);
    return (isStored ? value->second : getItemCurrentValueString(capsDB, name)) == u"on";
}

bool Brisel::writeSharedSettingsFile(PrinterDataStore& data, const Bytes& stream,
                                     const Bytes& stored) {
    const std::u16string path = sharedSettingsPath();
    if (path.empty() || !isUserUpdateEnabled(readPrinterSettings(data)) ||
        !isForPrintersModel(data, stream))
        return false;
    const SettingsStamp stamp = makeStamp();
    Bytes file(sizeof stamp + stored.size());
    std::ranges::copy(
        stored, std::copy_n(reinterpret_cast<const BYTE*>(&stamp), sizeof stamp, file.begin()));
    return writeFileLocked(path, file);
}

Bytes Brisel::readSharedSettings(PrinterDataStore& data) {
    Bytes file;
    SettingsStamp inFile{};
    const std::u16string path = sharedSettingsPath();
    if (path.empty() || !readFileLocked(path, file) || file.size() <= sizeof inFile ||
        !readStamp(file, inFile))
        return {};
    Bytes stored;
    SettingsStamp inPrinterData{};
    if (data.getBinary(u"Device_Settings_TimeStamp", stored, uiScope) &&
        readStamp(stored, inPrinterData) &&
        CompareFileTime(&inFile.written, &inPrinterData.written) <= 0)
        return {};
    Bytes stream;
    const bool isUsable =
        translator_ &&
        decodeStoredBytes(*translator_, {file.begin() + sizeof inFile, file.end()}, stream) &&
        isForPrintersModel(data, stream);
    return isUsable ? stream : Bytes();
}

// A file that can't be removed is outdated by the stamp.
void Brisel::dropSharedSettings(PrinterDataStore& data) {
    const SettingsStamp stamp = makeStamp();
    data.setBinary(u"Device_Settings_TimeStamp", reinterpret_cast<const BYTE*>(&stamp),
                   sizeof stamp, uiScope);
    if (const std::u16string path = sharedSettingsPath(); !path.empty())
        deleteFileLocked(path);
}

bool Brisel::serializeBrisel(const Bytes& stream, const ItemValues& before) {
    const auto personal = PersonalData::create(environment_, translator_, context_);
    return personal && personal->changeCurrentJobCode(before, readStream(stream));
}

Bytes Brisel::deserializeBrisel() try {
    const auto personal = PersonalData::create(environment_, translator_, context_);
    return personal ? makeStream(personal->readCurrentJobCode()) : Bytes();
} catch (const std::exception&) {
    return {};
}

Bytes Brisel::storedJobCode() {
    const auto personal = PersonalData::create(environment_, translator_, context_);
    return personal ? personal->storedJobCode() : Bytes();
}

ItemValues Brisel::installedSettings() {
    return translator_ ? readInstalledSettings(environment_, *translator_) : ItemValues();
}

ItemValues Brisel::formerInstalledSettings() {
    const auto personal = PersonalData::create(environment_, translator_, context_);
    return personal ? personal->readFormerInstalledSettings() : ItemValues();
}
