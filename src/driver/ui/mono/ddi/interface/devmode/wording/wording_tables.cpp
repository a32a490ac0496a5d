/*
 * Builds the exact and the wildcard table for one model and display language, or takes them from
 * their cache. Documents are added from the most specific to the most general, and the first text
 * for a key stays, so the order of the calls is the order of precedence. An identity made of the
 * extension's wording id and the checksum of the extra common document goes with the cache, so
 * that it can be told when either of these changes. The cache is written only after a common
 * document was found.
 */
#include "devmode/wording/wording_tables.h"

#include <charconv>

#include "devmode/wording/ext_lang_storage.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/text/strings.h"
#include "services/driver_archive.h"

namespace {

constexpr DWORD exactTableCapacity = 0x20000;
constexpr DWORD wildcardTableCapacity = 0x4000;

const std::u16string commonGroup = u"common";

// Loads the tables of one model and language, from their cache or from the documents.
class WordingLoader {
public:
    WordingLoader(const PrinterEnvironment& environment, LocalStorage& archive,
                  const DateTime& archiveTime, const std::u16string& model,
                  const DisplayLanguages& languages)
        : environment_(environment),
          archive_(archive),
          archiveTime_(archiveTime),
          model_(model),
          languages_(languages),
          extension_(environment) {}

    std::unique_ptr<WordingTables> load();

private:
    enum class Source { None, Archive, Extension };

    void openEwzArchive();
    std::unique_ptr<WordingTables> loadCache();
    void saveCache(const WordingTables& tables, bool checkIdentity);
    StringHashCacheFile cacheFile(const char16_t* name) const;
    Source addModelWordings(WordingTables& tables);
    Source addModelWordings(WordingTables& tables, const std::u16string& language);

    // The references are only good for the call of loadWordingTables, which is as long as the
    // loader lives.
    const PrinterEnvironment& environment_;
    LocalStorage& archive_;
    DateTime archiveTime_;
    const std::u16string& model_;
    const DisplayLanguages& languages_;
    ExtLangStorage extension_;
    // Tells apart the texts that are not the archive's own.
    std::u16string identity_;
    // Stays null unless the package has a common document in the display language.
    std::unique_ptr<LocalStorage> ewz_;
};

bool addDocument(WordingTables& tables, LocalStorage& storage, const std::u16string& group,
                 const std::u16string& language) {
    const Json::Value* document =
        storage.getReadOnly()->getDocument(wordingFolder + escapeFileName(group), language);
    // The result tells whether the document exists, not whether it brought any new key.
    if (document)
        tables.add(*document);
    return document != nullptr;
}

std::unique_ptr<WordingTables> WordingLoader::load() {
    // Both parts of the identity must be in place before the cache is asked, so the extra archive
    // is opened first even if the cache then answers.
    identity_ = extension_.getModelWordingId(model_);
    openEwzArchive();
    if (auto cached = loadCache())
        return cached;

    auto tables = std::make_unique<WordingTables>();
    // The model's own wordings go in first, then the extra common ones, then the archive's common
    // ones; a later document only fills gaps.
    const Source modelSource = addModelWordings(*tables);
    const bool hasEwz = ewz_ && addDocument(*tables, *ewz_, commonGroup, languages_.display);
    // The common document of the fallback language is used only when there is none in the display
    // language; the two are never mixed. With neither, the tables are returned but not cached. The
    // identity also counts when the model had no wordings at all, as the printer's copy may bring
    // some later.
    if (addDocument(*tables, archive_, commonGroup, languages_.display) ||
        addDocument(*tables, archive_, commonGroup, languages_.fallback))
        saveCache(*tables, hasEwz || modelSource != Source::Archive);
    return tables;
}

void WordingLoader::openEwzArchive() {
    const std::u16string path = getDriverCommonPath(environment_.printer, extensionWordingArchive);
    const auto package = fileExistsLocked(path) ? ZipArchive::openZipArchive(path) : nullptr;
    const DWORD crc = package ? package->entryCrc(wordingFolder + commonGroup + u"/" +
                                                  escapeFileName(languages_.display) + u".json")
                              : 0;
    // Zero stands for no package as well as for no usable entry; the identity is then the wording
    // id alone.
    if (crc == 0)
        return;
    // A DWORD has at most 8 hexadecimal digits, so the buffer is always large enough. A checksum
    // of 0x1A2B adds "1a2b" to the identity.
    char digits[8];
    const auto end = std::to_chars(std::begin(digits), std::end(digits), crc, 16).ptr;
    identity_.append(digits, end);
    ewz_ = openDriverStorage(environment_, path, u"ewz");
}

// Each language has a folder below that of its model, as in "abc\english\wordings.dat", so
// languages don't overwrite each other's tables.
StringHashCacheFile WordingLoader::cacheFile(const char16_t* name) const {
    return {makeWordingCacheName(model_, escapeFileName(languages_.display) + u"\\" + name),
            environment_.printer};
}

std::unique_ptr<WordingTables> WordingLoader::loadCache() {
    auto tables = std::make_unique<WordingTables>();
    // Both tables must load, since one alone would leave keys without text. Without a model there
    // is no name to look under.
    const bool loaded =
        !model_.empty() &&
        cacheFile(u"wordings.dat").load(tables->exact, archiveTime_, identity_) &&
        cacheFile(u"wordings_wc.dat").load(tables->wildcard, archiveTime_, identity_);
    return loaded ? std::move(tables) : nullptr;
}

void WordingLoader::saveCache(const WordingTables& tables, bool checkIdentity) {
    if (model_.empty())
        return;
    cacheFile(u"wordings.dat")
        .save(tables.exact, exactTableCapacity, archiveTime_, checkIdentity, identity_);
    cacheFile(u"wordings_wc.dat")
        .save(tables.wildcard, wildcardTableCapacity, archiveTime_, checkIdentity, identity_);
}

WordingLoader::Source WordingLoader::addModelWordings(WordingTables& tables) {
    if (model_.empty())
        return Source::None;
    const Source source = addModelWordings(tables, languages_.display);
    // The fallback is tried only if neither archive nor extension knows the model in the display
    // language, so a model's wordings come from one document.
    return source != Source::None ? source : addModelWordings(tables, languages_.fallback);
}

WordingLoader::Source WordingLoader::addModelWordings(WordingTables& tables,
                                                      const std::u16string& language) {
    // The driver's own archive goes before the printer's copy of an extension.
    if (addDocument(tables, archive_, model_, language))
        return Source::Archive;
    const auto document = extension_.loadModelWording(model_, language);
    if (!document)
        return Source::None;
    tables.add(*document);
    return Source::Extension;
}

}  // namespace

void WordingTables::add(const Json::Value& document) {
    for (const std::u16string& names : getJsonMemberNames(document, u".")) {
        const std::u16string text = getJsonString(document, u".%", {names});
        // A member can serve several keys: "Tray|Tray_*" puts its text under "Tray" into the exact
        // table and under "Tray_*" into the wildcard table.
        for (const std::u16string& key : splitString(names, u"|", true)) {
            StringHash& table = key.find(u'*') == key.npos ? exact : wildcard;
            // The first text for a key stays; the loader's order of precedence rests on this.
            if (!table.get(key))
                table.set(key, text);
        }
    }
}

std::u16string makeWordingCacheName(const std::u16string& model, std::u16string_view file) {
    // All cache files of wordings, the wildcard index included, get their names here and so lie
    // below one folder, which can be removed as a whole.
    return wordingCacheFolder + escapeFileName(model) + u"\\" + std::u16string(file);
}

std::unique_ptr<WordingTables> loadWordingTables(const PrinterEnvironment& environment,
                                                 LocalStorage& archive, const DateTime& archiveTime,
                                                 const std::u16string& model,
                                                 const DisplayLanguages& languages) {
    return WordingLoader(environment, archive, archiveTime, model, languages).load();
}
