#include "services/job_codes/brisel_storage.h"

#include <algorithm>

#include "foundation/files/locked_files.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/storage/registry.h"
#include "foundation/storage/storage_names.h"
#include "services/job_codes/job_code_collector.h"
#include "services/job_codes/stored_bytes.h"
#include "services/system_queries.h"

namespace {

constexpr std::u16string_view folderMark = u"printer_icon_code";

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

bool RegistryBriselStorage::read(const std::u16string& key, const std::u16string& name,
                                 Bytes& data) {
    Bytes stored;
    return readRegistryBinary(UserHive(), key, name, stored) &&
           decodeStoredBytes(*owner_.translator, stored, data);
}

bool RegistryBriselStorage::write(const std::u16string& name, const Bytes& data) {
    Bytes stored;
    return encodeStoredBytes(*owner_.translator, data, stored) &&
           writeRegistryBytes(UserHive(), key_, name, stored);
}

bool RegistryBriselStorage::getDefaultJobCode(Bytes& code) {
    return read(key_, valueName(u"default_jobcode"), code);
}

bool RegistryBriselStorage::setDefaultJobCode(const Bytes& code) {
    return write(valueName(u"default_jobcode"), code);
}

// Former releases kept the code under the printer's name, and before that in a key of the folder.
bool RegistryBriselStorage::getCurrentJobCode(Bytes& code) {
    if (read(key_, owner_.printerDirectoryName, code))
        return true;
    std::u16string folder;
    if (readRegistryString(UserHive(), key_, valueName(folderMark), folder))
        return folder == owner_.printerDirectoryName &&
               read(key_, valueName(u"current_jobcode"), code);
    return read(directoryKey_, u"current_jobcode", code) ||
           collectJobCode(owner_.environment, *owner_.translator, code);
}

bool RegistryBriselStorage::setCurrentJobCode(const Bytes& code) {
    if (isProtectedModeBrowserProcess())
        return false;
    if (!write(owner_.printerDirectoryName, code))
        return false;
    forgetFolderOfBefore();
    takeFolderFromOthers();
    return writeRegistryString(UserHive(), key_, valueName(folderMark),
                               owner_.printerDirectoryName);
}

// A printer that got another folder leaves a code behind, unless another printer still uses it.
void RegistryBriselStorage::forgetFolderOfBefore() {
    const UserHive user;
    std::u16string before;
    if (!readRegistryString(user, key_, valueName(folderMark), before) ||
        before == owner_.printerDirectoryName)
        return;
    WideStrings names;
    listRegistryValueNames(user, key_, names);
    const bool used = std::ranges::any_of(names, [&](const std::u16string& name) {
        std::u16string folder;
        return name.starts_with(folderMark) && name != valueName(folderMark) &&
               readRegistryString(user, key_, name, folder) && folder == before;
    });
    if (!used)
        deleteRegistryValue(user, key_, before);
}

void RegistryBriselStorage::takeFolderFromOthers() {
    const UserHive user;
    WideStrings names;
    listRegistryValueNames(user, key_, names);
    for (const std::u16string& name : names) {
        std::u16string folder;
        if (name.starts_with(folderMark) && name != valueName(folderMark) &&
            readRegistryString(user, key_, name, folder) && folder == owner_.printerDirectoryName)
            deleteRegistryValue(user, key_, name);
    }
}

void RegistryBriselStorage::deleteCurrentJobCode() {
    const UserHive user;
    deleteRegistryValue(user, key_, valueName(u"current_jobcode"));
    deleteRegistryValue(user, directoryKey_, u"current_jobcode");
    deleteRegistryValue(user, key_, valueName(folderMark));
}

bool RegistryBriselStorage::getTemporaryData(const std::u16string& name, Bytes& data) {
    return read(key_, valueName(u"temporary_" + name), data);
}

bool RegistryBriselStorage::setTemporaryData(const std::u16string& name, const Bytes& data) {
    return write(valueName(u"temporary_" + name), data);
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
