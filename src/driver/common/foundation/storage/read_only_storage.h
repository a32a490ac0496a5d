#pragma once

#include "foundation/files/archive_file_access.h"
#include "foundation/storage/local_storage.h"

// Names the package's base content alone; holds characters that no extension name can have.
inline constexpr std::u16string_view basePackageOnly = u"\\/:*\"<>|";

// The shipped package with the overlays of its extensions. `package` is empty for the base and
// then every extension, `basePackageOnly`, or the name of one extension.
class LocalStorage::ReadOnly {
public:
    static std::shared_ptr<ReadOnly> create(const std::u16string& packagePath,
                                            const WideStrings& extensionNames,
                                            const std::u16string& commonFolder,
                                            const std::u16string& archiveExtension);

    const ZipEntryPosition* find(const std::u16string& folder, const std::u16string& name,
                                 std::u16string_view package);
    bool contains(const std::u16string& folder, const std::u16string& name,
                  std::u16string_view package);
    bool readData(Bytes& bytes, const std::u16string& folder, const std::u16string& name,
                  std::u16string_view package);
    // The base version and that of every extension that has one.
    bool readAllLayers(std::vector<Bytes>& list, const std::u16string& folder,
                       const std::u16string& name);
    bool parseDocument(Json::Value& document, const std::u16string& folder,
                       const std::u16string& name);
    // Parsed once and kept for the layer's life; null when there is none.
    const Json::Value* getDocument(const std::u16string& folder, const std::u16string& name);

    const std::shared_ptr<ArchiveFileAccess>& archive() const { return archive_; }

    // Tells the user of a damaged document, unless the storage is quiet.
    void reportSyntaxError(const std::u16string& path, const std::u16string& messages) const;
    void keepQuiet() { isQuiet_ = true; }

private:
    explicit ReadOnly(const WideStrings& extensionNames) : extensionNames_(extensionNames) {}
    void loadIndex();
    const ZipEntryIndex::value_type* findEntry(const std::u16string& key);
    template <class Visit>
    bool visitLayers(const std::u16string& folder, const std::u16string& name,
                     std::u16string_view package, Visit visit);
    bool readEntry(const ZipEntryIndex::value_type& entry, Bytes& bytes);

    std::shared_ptr<ArchiveFileAccess> archive_;
    WideStrings extensionNames_;
    std::map<std::u16string, Json::Value> documentCache_;
    std::u16string indexPath_;
    ZipEntryIndex packageIndex_;
    bool isQuiet_ = false;
};
