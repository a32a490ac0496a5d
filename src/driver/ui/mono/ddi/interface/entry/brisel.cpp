/*
 * Moves the device settings and the job codes between plain streams and their stores. Device
 * settings are encoded by the translator and go to the printer's data or, where user updates are
 * enabled, to a shared file as the second choice; time stamps tell a later load which copy to
 * take. Settings from an upgrade wait under names of their own until a load can move them over.
 * Job codes go through a PersonalData that is made for each call.
 */
#include "entry/brisel.h"

#include <algorithm>
#include <cstring>

#include "entry/personal_data.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/files/locked_files.h"
#include "foundation/printer/driver_info.h"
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
    // Covers the time alone, not the settings that follow.
    DWORD checkWord;
};
// The stamp is stored as raw bytes, 8 for the time and 4 for the check word, and the settings in
// the file begin right behind it. Another size would misplace them in files that already exist.
static_assert(sizeof(SettingsStamp) == 12);

SettingsStamp makeStamp() {
    SettingsStamp stamp{};
    GetSystemTimeAsFileTime(&stamp.written);
    stamp.checkWord = computeBufferChecksum(&stamp.written, sizeof stamp.written);
    return stamp;
}

// Looks at the first 12 bytes only, so it serves both the whole file and the value that holds
// nothing but a stamp.
bool readStamp(const Bytes& bytes, SettingsStamp& stamp) {
    if (bytes.size() < sizeof stamp)
        return false;
    std::memcpy(&stamp, bytes.data(), sizeof stamp);
    return true;
}

void copyText(PrinterDataStore& data, const std::u16string& from, const std::u16string& to) {
    std::u16string text;
    if (data.getString(from, text, commonScope) && !text.empty())
        data.setStringValue(to, text, commonScope);
}

}  // namespace

// True when at least one of the two places took the settings.
bool Brisel::saveDeviceSettings(const Bytes& stream) {
    Bytes stored;
    if (stream.empty() || !translator_ || !encodeStoredBytes(*translator_, stream, stored))
        return false;
    PrinterDataStore data(environment_.printer, environment_.lock);
    // Stays 0 when the value is missing, which selects the settings in force.
    DWORD pending = 0;
    data.getDword(u"Upgrade_Bidi_Worked", pending, commonScope);
    // While an upgrade waits, new settings replace the waiting ones. Written to "Device_Settings",
    // they would be overwritten with older ones by the next applyPendingUpgrade.
    const bool written = data.setBytes(pending == 1 ? u"Upgrade_Bidi_Settings" : u"Device_Settings",
                                       stored, uiScope);
    // The call stands first so that it runs even when `written` is true: the time stamp has to
    // follow the settings.
    return writeSharedSettingsFile(data, stored, written) || written;
}

Bytes Brisel::loadDeviceSettings() try {
    PrinterDataStore data(environment_.printer, environment_.lock);
    // Comes before the read, so that settings from an upgrade are already in force where this
    // caller may write them. The merge then works on encoded bytes, and decoding is last.
    applyPendingUpgrade(data);
    Bytes stored;
    // While new settings wait, the store answers those.
    data.getBinary(u"Device_Settings", stored, uiScope);
    mergeSharedSettingsFile(data, stored);
    Bytes stream;
    if (translator_)
        decodeStoredBytes(*translator_, stored, stream);
    return stream;
} catch (const std::exception&) {
    return {};
}

// Returns the bytes still encoded and the file with its stamp, so a rewrite of equal settings
// shows as a change as well. A waiting upgrade is left as it is.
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

void Brisel::applyPendingUpgrade(PrinterDataStore& data) {
    DWORD pending = 0;
    if (!data.getDword(u"Upgrade_Bidi_Worked", pending, commonScope) || pending == 0)
        return;
    // If there are no waiting settings, the rest is still carried out. If there are some but they
    // can't be written, everything stays pending for a later caller.
    Bytes settings;
    if (data.getBinary(u"Upgrade_Bidi_Settings", settings, uiScope) &&
        (!DriverInfo::create(environment_.lock, environment_.module, environment_.printer)
              ->isRegistryWritable() ||
         !data.setBytes(u"Device_Settings", settings, uiScope)))
        return;
    // The spooler may still be on the way to the settings: it stores them as usual then.
    copyText(data, u"Upgrade_Bidi_ModelName", u"PrinterModelName");
    // Only now: until then a reader that comes in between takes the waiting settings.
    data.setDword(u"Upgrade_Bidi_Worked", 0, commonScope);
    // Deleted after the flag is cleared, so that no reader finds the flag set and the settings
    // gone.
    data.deleteValue(u"Upgrade_Bidi_Settings", uiScope);
    data.deleteValue(u"Upgrade_Bidi_ModelName", commonScope);
}

bool Brisel::isUserUpdateEnabled() {
    return settings_ &&
           getItemCurrentValueString(settings_->getCapsDB(), u"updatewithbidi_enableuser") == u"on";
}

// An empty path means that there is no folder; the callers test for it before they touch a file.
std::u16string Brisel::sharedSettingsPath() {
    const std::u16string folder = getPrinterFolder(environment_.printer, environment_.lock);
    return folder.empty() ? folder : folder + u"Device_Settings.dat";
}

// Users who may not write the printer's data leave what they learnt from the device in a file.
bool Brisel::writeSharedSettingsFile(PrinterDataStore& data, const Bytes& settings,
                                     bool inPrinterData) {
    if (!isUserUpdateEnabled())
        return false;
    const SettingsStamp stamp = makeStamp();
    const auto* const head = reinterpret_cast<const BYTE*>(&stamp);
    const std::u16string path = sharedSettingsPath();
    // With a fresh stamp in the printer's data the file is out of date. Should it survive the
    // deletion, its older stamp makes it lose in mergeSharedSettingsFile.
    if (inPrinterData &&
        data.setBinary(u"Device_Settings_TimeStamp", head, sizeof stamp, uiScope)) {
        if (!path.empty())
            deleteFileLocked(path);
        return true;
    }
    // 100 bytes of settings make a file of 112, with the stamp in the first 12.
    Bytes file(sizeof stamp + settings.size());
    std::ranges::copy(settings, std::copy_n(head, sizeof stamp, file.begin()));
    return !path.empty() && writeFileLocked(path, file);
}

// The later of the two copies counts.
void Brisel::mergeSharedSettingsFile(PrinterDataStore& data, Bytes& settings) {
    if (!isUserUpdateEnabled())
        return;
    Bytes file;
    SettingsStamp inFile{};
    const std::u16string path = sharedSettingsPath();
    // A file of just 12 bytes has a stamp but no settings and must not replace the stored ones.
    if (path.empty() || !readFileLocked(path, file) || file.size() <= sizeof inFile ||
        !readStamp(file, inFile))
        return;
    Bytes stored;
    SettingsStamp inPrinterData{};
    // The file also wins when the printer's data has no readable stamp. At equal times the
    // printer's data is kept.
    if (!data.getBinary(u"Device_Settings_TimeStamp", stored, uiScope) ||
        !readStamp(stored, inPrinterData) ||
        CompareFileTime(&inFile.written, &inPrinterData.written) > 0)
        settings.assign(file.begin() + sizeof inFile, file.end());
}

bool Brisel::serializeBrisel(const Bytes& stream) {
    const auto personal = PersonalData::create(environment_, translator_, context_);
    return personal && !stream.empty() && personal->storeCurrentJobCode(stream);
}

Bytes Brisel::deserializeBrisel() try {
    const auto personal = PersonalData::create(environment_, translator_, context_);
    return personal ? personal->readCurrentJobCode() : Bytes();
} catch (const std::exception&) {
    return {};
}

Bytes Brisel::newInstalledSettings() try {
    const auto personal = PersonalData::create(environment_, translator_, context_);
    return personal ? makeStream(personal->findNewInstalledSettings()) : Bytes();
} catch (const std::exception&) {
    return {};
}
