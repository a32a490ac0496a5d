#include "shortcut/shortcut_storage.h"

#include "foundation/files/locked_files.h"
#include "foundation/json/json_path.h"
#include "foundation/printer/driver_info.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/user_registory_storage.h"
#include "shortcut/writable_shortcut_storage.h"

namespace {

const std::u16string registryKey = u"shortcut\\";
const std::u16string fileFolder = u"gui\\shortcut";

class PrinterDataShortcutStorage : public WritableShortcutStorage {
public:
    PrinterDataShortcutStorage(ShortcutKind kind, std::shared_ptr<const ShortcutAuth> auth,
                               std::shared_ptr<DriverInfo> driverInfo, std::u16string scope)
        : WritableShortcutStorage(kind, std::move(auth)),
          driverInfo_(std::move(driverInfo)),
          scope_(std::move(scope)) {}

    bool exists(const std::u16string& name) override {
        PrinterDataStore* const data = driverInfo_->getPrinterData();
        return data && data->hasValue(name, scope_);
    }

protected:
    bool readBytes(const std::u16string& name, Bytes& bytes) override {
        PrinterDataStore* const data = driverInfo_->getPrinterData();
        return data && data->getBinary(name, bytes, scope_);
    }

    bool writeBytes(const std::u16string& name, const Bytes& bytes) override {
        return change([&](PrinterDataStore& data) { return data.setBytes(name, bytes, scope_); });
    }

    bool removeBytes(const std::u16string& name) override {
        return change([&](PrinterDataStore& data) { return data.deleteValue(name, scope_); });
    }

    std::u16string location() const override {
        return scope_ + u"\\" + driverInfo_->getPrinterName();
    }

private:
    template <class Change>
    bool change(Change change) {
        PrinterDataStore* const data = driverInfo_->getPrinterData();
        if (data && change(*data))
            return true;
        // The sheet's handle may have been opened for printing alone.
        const std::unique_ptr<PrinterHandle> printer =
            PrinterHandle::create(driverInfo_->getPrinterName().c_str(), 1, 0);
        if (!printer)
            return false;
        PrinterDataStore writable(printer.get(), nullptr);
        return change(writable);
    }

    std::shared_ptr<DriverInfo> driverInfo_;
    std::u16string scope_;
};

// Values in the registry, for which files stand in.
class RegistryShortcutStorage : public WritableShortcutStorage {
public:
    RegistryShortcutStorage(std::shared_ptr<const ShortcutAuth> auth,
                            std::unique_ptr<UserRegistoryStorage> registry, std::u16string folder)
        : WritableShortcutStorage(ShortcutKind::Personal, std::move(auth)),
          registry_(std::move(registry)),
          folder_(std::move(folder)) {}

    bool exists(const std::u16string& name) override {
        Bytes bytes;
        return readBytes(name, bytes);
    }

protected:
    bool readBytes(const std::u16string& name, Bytes& bytes) override {
        return registry_ && registry_->getValue(registryKey, name, bytes, fileFolder, u"json");
    }
    bool writeBytes(const std::u16string& name, const Bytes& bytes) override {
        return registry_ && registry_->setValue(registryKey, name, bytes);
    }
    bool removeBytes(const std::u16string& name) override {
        return registry_ && registry_->deleteValue(registryKey, name);
    }
    std::u16string location() const override { return folder_; }
    const std::u16string& folder() const { return folder_; }

private:
    std::unique_ptr<UserRegistoryStorage> registry_;
    std::u16string folder_;
};

// Files, into which values that the registry still has are moved.
class FileShortcutStorage : public RegistryShortcutStorage {
public:
    using RegistryShortcutStorage::RegistryShortcutStorage;

    bool exists(const std::u16string& name) override {
        return RegistryShortcutStorage::exists(name) || fileExistsLocked(pathOf(name));
    }

protected:
    bool readBytes(const std::u16string& name, Bytes& bytes) override {
        return RegistryShortcutStorage::readBytes(name, bytes) ||
               readFileLocked(pathOf(name), bytes);
    }
    bool writeBytes(const std::u16string& name, const Bytes& bytes) override {
        if (!writeFileLocked(pathOf(name), bytes))
            return false;
        RegistryShortcutStorage::removeBytes(name);
        // A value that stays in the registry would hide the file.
        Bytes stored;
        return readBytes(name, stored) && stored == bytes;
    }
    bool removeBytes(const std::u16string& name) override {
        const bool removedValue = RegistryShortcutStorage::removeBytes(name);
        return deleteFileLocked(pathOf(name)) || removedValue;
    }

private:
    std::u16string pathOf(const std::u16string& name) const { return folder() + name + u".json"; }
};

// What an administrator gave the printer, over what the driver ships.
class FactoryShortcutStorage : public ShortcutStorage {
public:
    FactoryShortcutStorage(const std::shared_ptr<const ShortcutAuth>& auth,
                           std::shared_ptr<LocalStorage> localStorage,
                           const std::shared_ptr<DriverInfo>& driverInfo)
        : ShortcutStorage(ShortcutKind::Factory, auth),
          printerData_(ShortcutKind::Factory, auth, driverInfo, u"factory_shortcut"),
          localStorage_(std::move(localStorage)) {}

    bool exists(const std::u16string& name) override {
        return printerData_.exists(name) ||
               (localStorage_ && localStorage_->getReadOnly()->contains(scope, name, {}));
    }

    const Json::Value& document(const std::u16string& name) override {
        const Json::Value& own = printerData_.document(name);
        const Json::Value* shipped =
            localStorage_ ? localStorage_->getReadOnly()->getDocument(scope, name) : nullptr;
        if (!shipped || !shipped->isObject())
            return own;
        if (!own.isObject())
            return *shipped;
        if (name != shortcutIndex)
            return own;
        index_ = own;
        for (const std::string& member : shipped->getMemberNames()) {
            if (index_[member].isNull())
                index_[member] = (*shipped)[member];
        }
        return index_;
    }

    bool save(const std::u16string&, const Json::Value&) override { return false; }
    bool remove(const std::u16string&) override { return false; }

private:
    static inline const std::u16string scope = u"gui/shortcut";

    PrinterDataShortcutStorage printerData_;
    std::shared_ptr<LocalStorage> localStorage_;
    Json::Value index_;
};

}  // namespace

WideStrings ShortcutStorage::readList(const std::u16string& name, const std::u16string& list) {
    return getJsonStringArray(document(name), u".%", {list});
}

std::u16string ShortcutStorage::idList() const {
    switch (kind_) {
        case ShortcutKind::Factory:
            return u"factory_shortcuts";
        case ShortcutKind::Shared:
            return u"shared_shortcuts";
        default:
            return u"personal_shortcuts";
    }
}

ShortcutStorages openShortcutStorages(const std::shared_ptr<const ShortcutAuth>& auth,
                                      const std::shared_ptr<LocalStorage>& localStorage,
                                      const std::shared_ptr<DriverInfo>& driverInfo,
                                      const std::u16string& repository) {
    std::u16string directory;
    driverInfo->getPrinterDataString(u"PrinterDirectoryName", directory, u"common_scope");
    std::unique_ptr<UserRegistoryStorage> registry = UserRegistoryStorage::create(
        driverInfo->getDriverName(), driverInfo->getPrinterName(), directory);
    const std::u16string folder = localStorage->getDataFolder() + fileFolder + u"\\";

    ShortcutStorages storages;
    storages.factory = std::make_shared<FactoryShortcutStorage>(auth, localStorage, driverInfo);
    storages.shared = std::make_shared<PrinterDataShortcutStorage>(ShortcutKind::Shared, auth,
                                                                   driverInfo, u"shared_shortcut");
    if (repository == u"currentuser")
        storages.personal =
            std::make_shared<RegistryShortcutStorage>(auth, std::move(registry), folder);
    else
        storages.personal =
            std::make_shared<FileShortcutStorage>(auth, std::move(registry), folder);
    return storages;
}
