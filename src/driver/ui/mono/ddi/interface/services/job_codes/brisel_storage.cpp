#include "services/job_codes/brisel_storage.h"

#include <winerror.h>
#include <winreg.h>

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/registry.h"
#include "foundation/storage/storage_names.h"
#include "services/job_codes/job_code_collector.h"
#include "services/job_codes/stored_bytes.h"
#include "services/system_queries.h"

namespace {

// The registry of the user whose token the thread carries.
class UserHive {
public:
    UserHive() {
        if (RegOpenCurrentUser(KEY_ALL_ACCESS, &key_) != ERROR_SUCCESS)
            key_ = HKEY_CURRENT_USER;
    }
    ~UserHive() {
        if (key_ != HKEY_CURRENT_USER)
            RegCloseKey(key_);
    }
    UserHive(const UserHive&) = delete;
    UserHive& operator=(const UserHive&) = delete;
    operator HKEY() const { return key_; }

private:
    HKEY key_ = nullptr;
};

}  // namespace

JobCodeOwner makeJobCodeOwner(const PrinterEnvironment& environment, Encrypt* translator) {
    if (!environment.printer)
        return {};
    return {environment, translator, environment.printer->getDriverName(),
            getPrinterDirectoryName(environment.printer, environment.lock),
            environment.printer->getDsPrinterName()};
}

RegistryBriselStorage::RegistryBriselStorage(const JobCodeOwner& owner)
    : owner_(owner),
      key_(u"SOFTWARE\\MORVA\\JOBCODEv2\\" + owner.driverName),
      directoryKey_(key_ + u"\\" + owner.printerDirectoryName) {}

std::u16string RegistryBriselStorage::valueName(std::u16string_view what) const {
    return std::u16string(what) + u"::" + owner_.printerName;
}

UserPrinterFolders RegistryBriselStorage::folders(HKEY user) const {
    return UserPrinterFolders(user, key_, owner_.driverName);
}

bool RegistryBriselStorage::read(const std::u16string& key, const std::u16string& name,
                                 Bytes& data) {
    Bytes stored;
    return readRegistryBinary(UserHive(), key, name, stored) &&
           decodeStoredBytes(*owner_.translator, stored, data);
}

bool RegistryBriselStorage::write(const std::u16string& key, const std::u16string& name,
                                  const Bytes& data) {
    Bytes stored;
    return encodeStoredBytes(*owner_.translator, data, stored) &&
           writeRegistryBytes(UserHive(), key, name, stored);
}

bool RegistryBriselStorage::getDefaultJobCode(Bytes& code) {
    return read(key_, valueName(u"default_jobcode"), code);
}

bool RegistryBriselStorage::setDefaultJobCode(const Bytes& code) {
    return write(key_, valueName(u"default_jobcode"), code);
}

// Former releases kept the code under the printer's name, and before that in a key of the folder.
bool RegistryBriselStorage::getCurrentJobCode(Bytes& code) {
    if (read(key_, owner_.printerDirectoryName, code))
        return true;
    const UserHive user;
    const std::u16string folder = folders(user).find(owner_.printerName);
    if (!folder.empty())
        return folder == owner_.printerDirectoryName &&
               read(key_, valueName(u"current_jobcode"), code);
    return read(directoryKey_, u"current_jobcode", code) ||
           collectJobCode(owner_.environment, *owner_.translator, code);
}

bool RegistryBriselStorage::setCurrentJobCode(const Bytes& code) {
    if (isProtectedModeBrowserProcess())
        return false;
    const UserHive user;
    return write(key_, owner_.printerDirectoryName, code) &&
           folders(user).record(owner_.printerName, owner_.printerDirectoryName);
}

void RegistryBriselStorage::deleteCurrentJobCode() {
    const UserHive user;
    deleteRegistryValue(user, key_, valueName(u"current_jobcode"));
    deleteRegistryValue(user, directoryKey_, u"current_jobcode");
    folders(user).forget(owner_.printerName);
}

bool RegistryBriselStorage::getFormerInstalledSettings(Bytes& settings) {
    return read(directoryKey_, u"installed_settings", settings);
}

bool RegistryBriselStorage::getTemporaryData(const std::u16string& name, Bytes& data) {
    return read(key_, valueName(u"temporary_" + name), data);
}

bool RegistryBriselStorage::setTemporaryData(const std::u16string& name, const Bytes& data) {
    return write(key_, valueName(u"temporary_" + name), data);
}

void RegistryBriselStorage::deleteTemporaryData(const std::u16string& name) {
    deleteRegistryValue(UserHive(), key_, valueName(u"temporary_" + name));
}

bool RegistryBriselStorage::getPopupResult(const std::u16string& name) {
    DWORD result = 1;
    readRegistryDword(UserHive(), key_, valueName(u"popupresult_" + name), &result);
    return result != 0;
}

void RegistryBriselStorage::setPopupResult(const std::u16string& name, bool result) {
    writeRegistryDword(UserHive(), key_, valueName(u"popupresult_" + name), result);
}

void RegistryBriselStorage::deletePopupResult(const std::u16string& name) {
    deleteRegistryValue(UserHive(), key_, valueName(u"popupresult_" + name));
}

FileBriselStorage::FileBriselStorage(const JobCodeOwner& owner)
    : translator_(*owner.translator),
      folder_(makePrinterDataFolderPath(owner.driverName, u"_common", true)) {}

bool FileBriselStorage::read(const std::u16string& name, Bytes& data) {
    Bytes stored;
    return !folder_.empty() && readFileLocked(folder_ + name + u".dat", stored) &&
           decodeStoredBytes(translator_, stored, data);
}

bool FileBriselStorage::write(const std::u16string& name, const Bytes& data) {
    Bytes stored;
    return !folder_.empty() && encodeStoredBytes(translator_, data, stored) &&
           writeFileLocked(folder_ + name + u".dat", stored);
}

bool FileBriselStorage::deleteDataFile(const std::u16string& name) {
    return !folder_.empty() && deleteFileLocked(folder_ + name + u".dat");
}
