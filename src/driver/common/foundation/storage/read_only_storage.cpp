/*
 * Finds, reads and parses items of a zip package in which extensions lay their own versions over
 * the base content. A lookup turns folder, name and extension into a lower-case key and searches
 * an index of the package, loaded at the first lookup, from a saved file if that still fits.
 * `visitLayers` decides which layers are asked and in what order, and the reading calls build on
 * it. Parsed documents merge the layers and stay in a cache.
 */
#include "foundation/storage/read_only_storage.h"

#include <algorithm>

#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/json/json_merge.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/binary_buffer.h"
#include "foundation/system/checked_allocation.h"
#include "foundation/text/strings.h"

namespace {

// Folder `gui\layout`, name `Main` and extension `Wide` give
// `extension/wide/gui/layout/main.json`; for the base the key starts at `gui`. Lower case makes
// the lookup independent of the caller's spelling.
std::u16string entryKey(const std::u16string& folder, const std::u16string& name,
                        std::u16string_view extension) {
    std::u16string key;
    if (!extension.empty())
        key = u"extension/" + std::u16string(extension) + u"/";
    key += appendPathSeparator(unifyPathSeparators(folder, u'/'), u'/');
    return toLowerString(key + appendJsonExtension(name));
}

// Expects the count, then a name and two numbers for each entry, in the order in which
// `writeIndexFile` puts them; change both together. On false, `index` may be half filled, so the
// caller must replace it, as `loadIndex` does.
bool readIndexFile(const std::u16string& path, ZipEntryIndex& index) {
    Bytes image;
    BinaryBuffer buffer;
    std::uint32_t count;
    if (!readFileLocked(path, image) || !buffer.assign(image) || !buffer.read(&count, 1))
        return false;
    for (; count > 0; --count) {
        const WCHAR* name = buffer.readString();
        std::uint32_t position[2];
        if (!name || !buffer.read(position, 2))
            return false;
        // The names were written in the index's own order, so each belongs at the end and the hint
        // spares a search.
        index.emplace_hint(index.end(), name, ZipEntryPosition{position[0], position[1]});
    }
    return !index.empty();
}

void writeIndexFile(const std::u16string& path, const ZipEntryIndex& index,
                    const DateTime& packageTime) {
    BinaryBuffer buffer;
    buffer.allocate(0x10000);
    const auto count = static_cast<std::uint32_t>(index.size());
    buffer.writeWords(&count, 1);
    for (const auto& [name, position] : index) {
        buffer.writeString(name);
        buffer.writeWords(&position.directoryOffset, 1);
        buffer.writeWords(&position.fileNumber, 1);
    }
    writeDerivedFileLocked(path, buffer.finish(), packageTime);
}

}  // namespace

std::shared_ptr<LocalStorage::ReadOnly> LocalStorage::ReadOnly::create(
    const std::u16string& packagePath, const WideStrings& extensionNames,
    const std::u16string& commonFolder, const std::u16string& archiveExtension) {
    // The constructor is private, so std::make_shared cannot call it.
    auto layer =
        makeSharedChecked(std::unique_ptr<ReadOnly>(new (std::nothrow) ReadOnly(extensionNames)));
    layer->archive_ =
        makeSharedChecked(std::unique_ptr<ArchiveFileAccess>(new (std::nothrow) ArchiveFileAccess));
    layer->archive_->setArchivePath(packagePath);
    // No separator is added, so the folder must end with one: `D:\common\` and `zip` give
    // `D:\common\zip_index.dat`.
    if (!commonFolder.empty())
        layer->indexPath_ = commonFolder + archiveExtension + u"_index.dat";
    return layer;
}

void LocalStorage::ReadOnly::loadIndex() {
    // Taken before the package is listed. If the package is replaced during the listing, the index
    // is saved with the older time, fails the comparison at the next load and is built again.
    const DateTime packageTime = getFileDateTime(archive_.get());
    if (packageTime == getFileTimeLocked(indexPath_) && readIndexFile(indexPath_, packageIndex_))
        return;
    packageIndex_ = archive_->listEntries();
    // Without a package every lookup comes here, so that one put there later is found.
    if (!packageIndex_.empty())
        writeIndexFile(indexPath_, packageIndex_, packageTime);
}

// The pointer leads into `packageIndex_`, which is loaded only while it is empty, so it stays
// valid for the layer's life.
const ZipEntryIndex::value_type* LocalStorage::ReadOnly::findEntry(const std::u16string& key) {
    if (packageIndex_.empty())
        loadIndex();
    const auto found = packageIndex_.find(key);
    return found != packageIndex_.end() ? &*found : nullptr;
}

// Calls `visit` with the item's entry in each layer that `package` names and that has one, until
// it answers true.
template <class Visit>
bool LocalStorage::ReadOnly::visitLayers(const std::u16string& folder, const std::u16string& name,
                                         std::u16string_view package, Visit visit) {
    const auto visitLayer = [&](std::u16string_view extension) {
        const auto* entry = findEntry(entryKey(folder, name, extension));
        return entry && visit(*entry);
    };
    if (package == basePackageOnly)
        return visitLayer({});
    if (!package.empty())
        return visitLayer(package);
    // With extensions `a` and `b` the order is base, `a`, `b`. An extension is reached only when
    // the layers before it have no entry or `visit` refused theirs.
    return visitLayer({}) || std::ranges::any_of(extensionNames_, visitLayer);
}

const ZipEntryPosition* LocalStorage::ReadOnly::find(const std::u16string& folder,
                                                     const std::u16string& name,
                                                     std::u16string_view package) {
    const ZipEntryPosition* position = nullptr;
    visitLayers(folder, name, package, [&](const ZipEntryIndex::value_type& entry) {
        position = &entry.second;
        return true;
    });
    return position;
}

bool LocalStorage::ReadOnly::contains(const std::u16string& folder, const std::u16string& name,
                                      std::u16string_view package) {
    return find(folder, name, package) != nullptr;
}

bool LocalStorage::ReadOnly::readData(Bytes& bytes, const std::u16string& folder,
                                      const std::u16string& name, std::u16string_view package) {
    bytes.clear();
    // An entry that cannot be read answers false, so the next layer gets its turn.
    return visitLayers(folder, name, package, [&](const ZipEntryIndex::value_type& entry) {
        return readEntry(entry, bytes);
    });
}

bool LocalStorage::ReadOnly::readEntry(const ZipEntryIndex::value_type& entry, Bytes& bytes) {
    // By its name when the package was replaced since it was indexed.
    return archive_->readEntry(entry, bytes) || archive_->readFile(entry.first, bytes);
}

// Appends to `list`, the base first and then the extensions in their order. Layers without a
// readable version leave no gap, so a position in the list does not tell which extension it came
// from.
bool LocalStorage::ReadOnly::readAllLayers(std::vector<Bytes>& list, const std::u16string& folder,
                                           const std::u16string& name) {
    const std::size_t before = list.size();
    const auto addLayer = [&](std::u16string_view package) {
        Bytes bytes;
        if (readData(bytes, folder, name, package))
            list.push_back(std::move(bytes));
    };
    addLayer(basePackageOnly);
    std::ranges::for_each(extensionNames_, addLayer);
    return list.size() > before;
}

// Parses the base into `document` and merges each extension into it in turn. A syntax error in one
// layer ends the work with false, and `document` may by then hold earlier layers, so use it only
// after true.
bool LocalStorage::ReadOnly::parseDocument(Json::Value& document, const std::u16string& folder,
                                           const std::u16string& name) {
    // Tells a document that no layer has from a good one, since `parseLayer` answers true for a
    // missing layer too.
    bool found = false;
    // The layer's version; false for a syntax error, which was reported then.
    const auto parseLayer = [&](Json::Value& layer, std::u16string_view package,
                                const std::u16string& packageFolder) {
        Bytes bytes;
        if (!readData(bytes, folder, name, package))
            return true;
        found = true;
        std::u16string messages;
        if (parseJsonText(textUpToZero(bytes), layer, messages))
            return true;
        // For extension `Wide`, folder `gui` and name `main` the user sees
        // `extension\Wide\gui\main.json`.
        reportSyntaxError(packageFolder + normalizeFolderPath(folder) + appendJsonExtension(name),
                          messages);
        return false;
    };

    if (!parseLayer(document, basePackageOnly, {}))
        return false;
    for (const std::u16string& extension : extensionNames_) {
        Json::Value layer;
        if (!parseLayer(layer, extension, normalizeFolderPath(u"extension/" + extension)))
            return false;
        if (!layer.isNull())
            mergeJson(document, layer);
    }
    return found;
}

void LocalStorage::ReadOnly::reportSyntaxError(const std::u16string& path,
                                               const std::u16string& messages) const {
    if (!isQuiet_)
        reportJsonSyntaxError(path, messages);
}

// A failed parse is not cached, so the next call parses again and reports a syntax error again.
// Pointers handed out survive later additions, because std::map does not move its nodes.
const Json::Value* LocalStorage::ReadOnly::getDocument(const std::u16string& folder,
                                                       const std::u16string& name) {
    if (name.empty())
        return nullptr;
    // The key has the extension added, so `main` and `main.json` share one cached document.
    const std::u16string key = joinKeyPath(folder, name);
    const auto cached = documentCache_.find(key);
    if (cached != documentCache_.end())
        return &cached->second;
    Json::Value document;
    if (!parseDocument(document, folder, name))
        return nullptr;
    return &documentCache_.emplace(key, std::move(document)).first->second;
}
