#pragma once

#include <json/json.h>

#include <map>
#include <memory>
#include <utility>

#include "foundation/json/json_path.h"
#include "foundation/system/basic_types.h"

enum class StorageLayer : int { Package = 0, User = 1, UserThenPackage = 2 };

// What one user keeps for one printer, over the data that the driver ships. Items are addressed by
// a scope (a folder) and a name, which gets ".json" when it has no extension.
class LocalStorage {
public:
    class ReadOnly;

    static std::unique_ptr<LocalStorage> create(const std::u16string& driverName,
                                                const std::u16string& printerDirectoryName,
                                                const std::u16string& packagePath,
                                                const WideStrings& extensionNames,
                                                const std::u16string& archiveExtension);
    ~LocalStorage();

    const std::u16string& getDataFolder();
    // Empty without a driver, as that of a printer that was removed.
    std::u16string getCommonDataFolder() const;
    const std::shared_ptr<ReadOnly>& getReadOnly() const { return readOnly_; }
    // While set, the data folder is shared by all users.
    void setModeFlag();
    void clearModeFlag();
    // A damaged document opens no box: for hosts where nobody would close it.
    void keepQuiet();

    bool readData(Bytes& bytes, const std::u16string& scope, const std::u16string& name,
                  StorageLayer layer);
    // Bytes that the disk refuses are kept for the rest of the session.
    bool writeData(const Bytes& bytes, const std::u16string& scope, const std::u16string& name);
    bool removeData(const std::u16string& scope, const std::u16string& name);
    bool exists(const std::u16string& scope, const std::u16string& name, StorageLayer layer);

    // The cached document, loaded on first use; null only for an empty name. The pointer is good
    // until restoreSnapshot.
    Json::Value* getDocument(const std::u16string& scope, const std::u16string& name);
    void preloadDocument(const std::u16string& scope, const std::u16string& name);
    bool saveDocument(const std::u16string& scope, const std::u16string& name, bool styled);
    std::u16string serializeDocument(const std::u16string& scope, const std::u16string& name,
                                     bool styled);

    std::int32_t readInt(const std::u16string& scope, const std::u16string& name,
                         std::u16string_view path);
    void writeInt(const std::u16string& scope, const std::u16string& name, std::u16string_view path,
                  std::int32_t value);
    void writeString(const std::u16string& scope, const std::u16string& name,
                     std::u16string_view path, std::u16string_view value,
                     const JsonPathArgs& args = {});
    void writeBool(const std::u16string& scope, const std::u16string& name,
                   std::u16string_view path, bool value, const JsonPathArgs& args = {});
    JsonValueKind getValueKind(const std::u16string& scope, const std::u16string& name,
                               std::u16string_view path, const JsonPathArgs& args = {});
    void removeMember(const std::u16string& scope, const std::u16string& name,
                      std::u16string_view path, std::u16string_view member,
                      const JsonPathArgs& args = {});
    WideStrings getMemberNames(const std::u16string& scope, const std::u16string& name,
                               std::u16string_view path, const JsonPathArgs& args = {});
    std::uint32_t getSize(const std::u16string& scope, const std::u16string& name,
                          std::u16string_view path, const JsonPathArgs& args = {});

    // Values that live as long as the session and are never written.
    Json::Value& tempDocument() { return tempDocument_; }
    JsonValueKind getTempValueKind(std::u16string_view path, const JsonPathArgs& args = {}) const;

    // A dialog pushes on opening, pops on OK and restores on Cancel.
    void pushSnapshot();
    void popSnapshot();
    void restoreSnapshot();

    void setMainKeys(const std::u16string& first, const std::u16string& second);
    const std::pair<std::u16string, std::u16string>& getMainKeys() const { return mainKeys_; }

private:
    using DocumentCache = std::map<std::u16string, Json::Value>;
    struct Snapshot {
        DocumentCache documents;
        Json::Value temporary;
    };

    LocalStorage() = default;
    std::u16string itemPath(const std::u16string& relativePath);
    bool readUserData(Bytes& bytes, const std::u16string& scope, const std::u16string& name);
    bool loadUserDocument(Json::Value& document, const std::u16string& scope,
                          const std::u16string& name);

    DocumentCache documentCache_;
    Json::Value tempDocument_;
    std::vector<Snapshot> snapshots_;
    std::shared_ptr<ReadOnly> readOnly_;
    std::u16string driverName_;
    std::u16string printerDirectoryName_;
    std::u16string dataFolder_;
    bool sharedFolder_ = false;
    std::pair<std::u16string, std::u16string> mainKeys_;
    // By the item's path below the data folder; dropped when a later write or removal succeeds.
    std::map<std::u16string, Bytes> unsavedData_;
};

std::u16string getDocumentString(LocalStorage& storage, const std::u16string& scope,
                                 const std::u16string& name, std::u16string_view path,
                                 const JsonPathArgs& args = {});
WideStrings getDocumentStringList(LocalStorage& storage, const std::u16string& scope,
                                  const std::u16string& name, std::u16string_view path,
                                  const JsonPathArgs& args = {});
