#include "foundation/storage/user_registory_storage.h"

#include <winreg.h>

#include "foundation/files/locked_files.h"
#include "foundation/printer/printer_folders.h"
#include "foundation/storage/registry.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/checked_allocation.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"

namespace {

const std::u16string baseKey = u"SOFTWARE\\MORVA\\MORVA_DRV\\";

}  // namespace

std::unique_ptr<UserRegistoryStorage> UserRegistoryStorage::create(
    const std::u16string& driverName, const std::u16string& printerName,
    const std::u16string& directoryName) {
    if (driverName.empty() || printerName.empty() || directoryName.empty())
        return nullptr;
    auto storage = ownChecked("UserRegistoryStorage", new (std::nothrow) UserRegistoryStorage);
    storage->driverName_ = driverName;
    storage->printerName_ = printerName;
    storage->directoryName_ = directoryName;
    return storage;
}

std::u16string UserRegistoryStorage::valueKey(const std::u16string& key) const {
    return baseKey + driverName_ + u"\\" + directoryName_ + u"\\" + key;
}

bool UserRegistoryStorage::getValue(const std::u16string& key, const std::u16string& name,
                                    Bytes& bytes, const std::u16string& folder,
                                    const std::u16string& extension) {
    if (readRegistryBinary(HKEY_CURRENT_USER, valueKey(key), name, bytes))
        return true;
    std::u16string path =
        makePrinterDataFolderPath(driverName_, directoryName_, false) + folder + u"\\" + name;
    if (!extension.empty())
        path += u"." + extension;
    Bytes contents;
    if (!readFileLocked(path, contents))
        return false;
    bytes = std::move(contents);
    return true;
}

bool UserRegistoryStorage::getDwordValue(const std::u16string& key, const std::u16string& name,
                                         DWORD& value) {
    return readRegistryDword(HKEY_CURRENT_USER, valueKey(key), name, &value);
}

bool UserRegistoryStorage::setValue(const std::u16string& key, const std::u16string& name,
                                    const Bytes& bytes) {
    return prepareWriting() && writeRegistryBytes(HKEY_CURRENT_USER, valueKey(key), name, bytes);
}

bool UserRegistoryStorage::setDwordValue(const std::u16string& key, const std::u16string& name,
                                         DWORD value) {
    return prepareWriting() && writeRegistryDword(HKEY_CURRENT_USER, valueKey(key), name, value);
}

bool UserRegistoryStorage::isWritable() {
    return toLowerString(getUserName(true)) != u"system";
}

bool UserRegistoryStorage::prepareWriting() {
    if (!isWritable())
        return false;
    registerPrinterCode();
    return true;
}

bool UserRegistoryStorage::deleteValue(const std::u16string& key, const std::u16string& name) {
    return deleteRegistryValue(HKEY_CURRENT_USER, valueKey(key), name);
}

bool UserRegistoryStorage::registerPrinterCode() {
    codeRegistered_ =
        codeRegistered_ || UserPrinterFolders(HKEY_CURRENT_USER, baseKey + driverName_, driverName_)
                               .record(printerName_, directoryName_);
    return codeRegistered_;
}
