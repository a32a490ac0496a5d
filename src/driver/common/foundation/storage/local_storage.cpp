#include "foundation/storage/local_storage.h"

#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/checked_allocation.h"
#include "foundation/text/text_conversion.h"

namespace {

constexpr std::u16string_view commonScope = u"_common";

std::u16string relativeItemPath(const std::u16string& scope, const std::u16string& name) {
    return normalizeFolderPath(scope) + appendJsonExtension(name);
}

}  // namespace

std::unique_ptr<LocalStorage> LocalStorage::create(const std::u16string& driverName,
                                                   const std::u16string& printerDirectoryName,
                                                   const std::u16string& packagePath,
                                                   const WideStrings& extensionNames,
                                                   const std::u16string& archiveExtension) {
    auto storage = ownChecked("LocalStorage", new (std::nothrow) LocalStorage);
    storage->driverName_ = driverName;
    storage->printerDirectoryName_ = printerDirectoryName;
    storage->readOnly_ = ReadOnly::create(packagePath, extensionNames,
                                          storage->getCommonDataFolder(), archiveExtension);
    return storage;
}

LocalStorage::~LocalStorage() = default;

const std::u16string& LocalStorage::getDataFolder() {
    if (dataFolder_.empty())
        dataFolder_ = makePrinterDataFolderPath(driverName_, printerDirectoryName_, sharedFolder_);
    return dataFolder_;
}

std::u16string LocalStorage::getCommonDataFolder() const {
    return driverName_.empty()
               ? std::u16string()
               : makePrinterDataFolderPath(driverName_, std::u16string(commonScope), true);
}

void LocalStorage::setModeFlag() {
    sharedFolder_ = true;
    dataFolder_.clear();
}

void LocalStorage::clearModeFlag() {
    sharedFolder_ = false;
    dataFolder_.clear();
}

void LocalStorage::keepQuiet() {
    readOnly_->keepQuiet();
}

// Empty for an item that would lie outside the data folder: no file operation finds that.
std::u16string LocalStorage::itemPath(const std::u16string& relativePath) {
    return isSafeRelativePath(relativePath) ? getDataFolder() + relativePath : std::u16string();
}

bool LocalStorage::readUserData(Bytes& bytes, const std::u16string& scope,
                                const std::u16string& name) {
    const std::u16string relativePath = relativeItemPath(scope, name);
    if (const auto unsaved = unsavedData_.find(relativePath); unsaved != unsavedData_.end()) {
        bytes = unsaved->second;
        return true;
    }
    bytes.clear();
    return readFileLocked(itemPath(relativePath), bytes);
}

bool LocalStorage::readData(Bytes& bytes, const std::u16string& scope, const std::u16string& name,
                            StorageLayer layer) {
    if (layer != StorageLayer::Package && readUserData(bytes, scope, name))
        return true;
    return layer != StorageLayer::User && readOnly_->readData(bytes, scope, name, {});
}

bool LocalStorage::writeData(const Bytes& bytes, const std::u16string& scope,
                             const std::u16string& name) {
    const std::u16string relativePath = relativeItemPath(scope, name);
    const std::u16string path = itemPath(relativePath);
    const bool written = !path.empty() && writeFileLocked(path, bytes);
    if (written)
        unsavedData_.erase(relativePath);
    else
        unsavedData_[relativePath] = bytes;
    return written;
}

bool LocalStorage::removeData(const std::u16string& scope, const std::u16string& name) {
    const std::u16string relativePath = relativeItemPath(scope, name);
    const std::u16string path = itemPath(relativePath);
    const bool removed = !path.empty() && deleteFileLocked(path);
    if (removed)
        unsavedData_.erase(relativePath);
    return removed;
}

bool LocalStorage::exists(const std::u16string& scope, const std::u16string& name,
                          StorageLayer layer) {
    if (layer != StorageLayer::Package) {
        const std::u16string relativePath = relativeItemPath(scope, name);
        if (unsavedData_.contains(relativePath) || fileExistsLocked(itemPath(relativePath)))
            return true;
    }
    return layer != StorageLayer::User && readOnly_->contains(scope, name, {});
}

// False, too, after a syntax error, which was reported then.
bool LocalStorage::loadUserDocument(Json::Value& document, const std::u16string& scope,
                                    const std::u16string& name) {
    Bytes bytes;
    if (!readUserData(bytes, scope, name))
        return false;
    std::u16string messages;
    if (parseJsonText(textUpToZero(bytes), document, messages))
        return true;
    readOnly_->reportSyntaxError(relativeItemPath(scope, name), messages);
    return false;
}

Json::Value* LocalStorage::getDocument(const std::u16string& scope, const std::u16string& name) {
    if (name.empty())
        return nullptr;
    const std::u16string key = joinKeyPath(scope, name);
    const auto cached = documentCache_.find(key);
    if (cached != documentCache_.end())
        return &cached->second;

    Json::Value document;
    if (!loadUserDocument(document, scope, name) &&
        !readOnly_->parseDocument(document, scope, name))
        document = Json::Value();
    return &documentCache_.emplace(key, std::move(document)).first->second;
}

void LocalStorage::preloadDocument(const std::u16string& scope, const std::u16string& name) {
    const std::u16string key = joinKeyPath(scope, name);
    Json::Value document;
    if (!documentCache_.contains(key) && loadUserDocument(document, scope, name))
        documentCache_.emplace(key, std::move(document));
}

bool LocalStorage::saveDocument(const std::u16string& scope, const std::u16string& name,
                                bool styled) {
    const Json::Value* document = getDocument(scope, name);
    if (!document)
        return false;
    const std::string text = writeJsonText(*document, styled);
    return writeData(Bytes(text.begin(), text.end()), scope, name);
}

std::u16string LocalStorage::serializeDocument(const std::u16string& scope,
                                               const std::u16string& name, bool styled) {
    const Json::Value* document = getDocument(scope, name);
    return document ? utf8ToWide(writeJsonText(*document, styled)) : std::u16string();
}

std::int32_t LocalStorage::readInt(const std::u16string& scope, const std::u16string& name,
                                   std::u16string_view path) {
    const Json::Value* document = getDocument(scope, name);
    return document ? getJsonInt(*document, path) : 0;
}

void LocalStorage::writeInt(const std::u16string& scope, const std::u16string& name,
                            std::u16string_view path, std::int32_t value) {
    if (Json::Value* document = getDocument(scope, name))
        setJsonInt(*document, path, value);
}

void LocalStorage::writeString(const std::u16string& scope, const std::u16string& name,
                               std::u16string_view path, std::u16string_view value,
                               const JsonPathArgs& args) {
    if (Json::Value* document = getDocument(scope, name))
        setJsonString(*document, path, value, args);
}

void LocalStorage::writeBool(const std::u16string& scope, const std::u16string& name,
                             std::u16string_view path, bool value, const JsonPathArgs& args) {
    if (Json::Value* document = getDocument(scope, name))
        setJsonBool(*document, path, value, args);
}

JsonValueKind LocalStorage::getValueKind(const std::u16string& scope, const std::u16string& name,
                                         std::u16string_view path, const JsonPathArgs& args) {
    const Json::Value* document = getDocument(scope, name);
    return document ? getJsonValueKind(*document, path, args) : JsonValueKind::None;
}

void LocalStorage::removeMember(const std::u16string& scope, const std::u16string& name,
                                std::u16string_view path, std::u16string_view member,
                                const JsonPathArgs& args) {
    if (Json::Value* document = getDocument(scope, name))
        removeJsonMember(*document, path, member, args);
}

WideStrings LocalStorage::getMemberNames(const std::u16string& scope, const std::u16string& name,
                                         std::u16string_view path, const JsonPathArgs& args) {
    const Json::Value* document = getDocument(scope, name);
    return document ? getJsonMemberNames(*document, path, args) : WideStrings();
}

std::uint32_t LocalStorage::getSize(const std::u16string& scope, const std::u16string& name,
                                    std::u16string_view path, const JsonPathArgs& args) {
    const Json::Value* document = getDocument(scope, name);
    return document ? getJsonSize(*document, path, args) : 0;
}

std::u16string getDocumentString(LocalStorage& storage, const std::u16string& scope,
                                 const std::u16string& name, std::u16string_view path,
                                 const JsonPathArgs& args) {
    const Json::Value* document = storage.getDocument(scope, name);
    return document ? getJsonString(*document, path, args) : std::u16string();
}

WideStrings getDocumentStringList(LocalStorage& storage, const std::u16string& scope,
                                  const std::u16string& name, std::u16string_view path,
                                  const JsonPathArgs& args) {
    const Json::Value* document = storage.getDocument(scope, name);
    return document ? getJsonStringArray(*document, path, args) : WideStrings();
}

JsonValueKind LocalStorage::getTempValueKind(std::u16string_view path,
                                             const JsonPathArgs& args) const {
    return getJsonValueKind(tempDocument_, path, args);
}

void LocalStorage::pushSnapshot() {
    snapshots_.push_back({documentCache_, tempDocument_});
}

void LocalStorage::popSnapshot() {
    if (!snapshots_.empty())
        snapshots_.pop_back();
}

void LocalStorage::restoreSnapshot() {
    if (snapshots_.empty())
        return;
    documentCache_ = std::move(snapshots_.back().documents);
    tempDocument_ = std::move(snapshots_.back().temporary);
    snapshots_.pop_back();
}

void LocalStorage::setMainKeys(const std::u16string& first, const std::u16string& second) {
    mainKeys_ = {first, second};
}
