/*
 * Installs an archive of additional model wordings and keeps a compressed copy of one model's
 * documents in the printer's data. Installing also writes a table of each model's version, stamped
 * with the archive's file time, so that later questions about versions needn't open the archive.
 * An update compares that version with the id stored beside the copy and rebuilds the copy when it
 * is older, missing or of another model. Loading a wording reads the copy alone, so the update has
 * to come first.
 */
#include "devmode/wording/ext_lang_storage.h"

#include <charconv>

#include "devmode/databases/string_hash.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/files/zip_archive.h"
#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/compressed_blob.h"
#include "foundation/storage/printer_data_store.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "services/driver_archive.h"
#include "services/json_members.h"

namespace {

constexpr std::u16string_view documentExtension = u".json";
constexpr std::u16string_view informationFile = u"info.json";
// Stands for the version of a model whose information file is missing, can't be read or names
// none.
constexpr std::u16string_view firstVersion = u"1.0";
constexpr WCHAR idSeparator = u'@';
constexpr DWORD versionTableCapacity = 0x20000;

const std::u16string versionTableFile = u"extwording_version_hash.dat";
const std::u16string installedArchive = u"extbin.cfz";
const std::u16string scope = u"ui_scope";
// Holds "<version>@<model key>" and describes what lies in the value below.
const std::u16string idValue = u"ExtModelWordingID";
// Holds one compressed JSON object with the documents of all languages of a single model.
const std::u16string wordingValue = u"ExtModelWording";

// How archive and stored values name a model.
std::u16string makeModelKey(const std::u16string& model) {
    // parseEntryName takes folder names as they come, so a model's folder in the archive must
    // already have this form to be found.
    return toLowerString(escapeFileName(model));
}

struct WordingEntry {
    std::u16string modelKey;
    std::u16string file;
};

// Takes apart "wording/<model>/<language>.json", with either separator and below any folder.
std::optional<WordingEntry> parseEntryName(const std::u16string& entryName) {
    // For "extra/wording/abc/en.json" start is 6 and end is 17, so the model is the three
    // characters from 14, "abc", and the file is "en.json". In "wording/en.json" the last
    // separator belongs to the folder itself (7 < 8), so there is no model and the entry is
    // refused.
    constexpr std::u16string_view folder = u"wording/";
    const std::u16string name = unifyPathSeparators(entryName, u'/');
    const std::size_t start = name.rfind(folder);
    const std::size_t end = name.rfind(u'/');
    if (start == name.npos || end < start + folder.size() || !name.ends_with(documentExtension))
        return std::nullopt;
    const std::size_t model = start + folder.size();
    return WordingEntry{name.substr(model, end - model), name.substr(end + 1)};
}

std::optional<std::vector<int>> parseVersion(const std::u16string& text) {
    std::vector<int> numbers;
    for (const std::u16string& part : splitString(text, u".", true)) {
        const std::string digits = wideToUtf8(part);
        const char* end = digits.data() + digits.size();
        int number = 0;
        const auto result = std::from_chars(digits.data(), end, number);
        // The whole part must be a number that fits an int: "1.0a" stops before the end and a too
        // large number reports an error, and either makes the version unusable.
        if (result.ec != std::errc() || result.ptr != end)
            return std::nullopt;
        numbers.push_back(number);
    }
    return numbers;
}

// Versions that can't be compared are no reason to replace what is there.
bool isOlderVersion(const std::u16string& stored, const std::u16string& current) {
    const auto storedNumbers = parseVersion(stored);
    const auto currentNumbers = parseVersion(current);
    // Numbers are compared from left to right, so "1.9" is older than "1.10", which a comparison
    // of texts would turn around. "1.0" and "1.0.1" differ in length and count as not comparable.
    return storedNumbers && currentNumbers && storedNumbers->size() == currentNumbers->size() &&
           *storedNumbers < *currentNumbers;
}

struct WordingId {
    std::u16string version;
    std::u16string modelKey;
};

WordingId readWordingId(PrinterDataStore& printerData) {
    std::u16string id;
    if (!printerData.getString(idValue, id, scope))
        return {};
    // The first separator counts: "1.10@abc" gives version "1.10" and key "abc", and a further "@"
    // stays in the key. Without a value or separator both parts are empty, which matches no model
    // that has a name.
    const std::size_t separator = id.find(idSeparator);
    return separator == id.npos ? WordingId()
                                : WordingId{id.substr(0, separator), id.substr(separator + 1)};
}

// The documents go in as they are.
std::string joinDocuments(const std::u16string& modelKey,
                          const std::map<std::u16string, std::string>& documents) {
    // This object has no "model_name", so readStoredWording doesn't accept it as the copy of a
    // named model, and isUpToDate asks for a rebuild the next time.
    if (documents.empty())
        return "{}";
    const auto quoted = [](const std::u16string& text) {
        return '"' + wideToUtf8(escapeJsonText(text)) + '"';
    };
    // Gives {"model_name" : "abc", "de" : {...},"en" : {...}}, with the languages in the order of
    // the map. As the documents are not parsed here, one that isn't valid JSON makes the whole
    // copy unreadable later.
    std::string text = "{\"model_name\" : " + quoted(modelKey) + ", ";
    std::string_view separator;
    for (const auto& [language, document] : documents) {
        text.append(separator).append(quoted(language)).append(" : ").append(document);
        separator = ",";
    }
    return text + "}";
}

}  // namespace

bool ExtLangStorage::installArchive(const WCHAR* source) try {
    const std::u16string folder = getDriverCommonFolder(environment_.printer);
    if (folder.empty())
        return false;
    const std::u16string sourcePath =
        source ? unifyPathSeparators(source, u'\\') : folder + u"extraw.cfz";
    const std::u16string target = folder + installedArchive;
    if (!fileExistsLocked(sourcePath)) {
        // The versions describe the archive that is about to go, so they go first.
        deleteFileLocked(folder + versionTableFile);
        // A target that doesn't exist counts as removed; otherwise nothing to delete would look
        // like a failure.
        return waitForPackageReaders(
            [&] { return !fileExistsLocked(target) || deleteFileLocked(target); });
    }
    // The table is built from the copied file, not from the source, because getWordingVersion
    // later asks with the time of the installed file.
    return waitForPackageReaders([&] { return copyFileLocked(sourcePath, target, true); }) &&
           buildVersionTable(target);
} catch (const std::exception&) {
    return false;
}

bool ExtLangStorage::buildVersionTable(const std::u16string& archivePath) {
    DateTime archiveTime;
    // The time is fetched before the archive is opened and goes into the table as its stamp;
    // without it no table is written.
    const auto archive = tryGetFileTimeLocked(archivePath, archiveTime)
                             ? ZipArchive::openZipArchive(archivePath)
                             : nullptr;
    if (!archive)
        return false;

    StringHash versions;
    for (const auto& entry : archive->entries()) {
        const auto wording = parseEntryName(entry.first);
        Bytes bytes;
        // An information file that can't be read is passed over here, and its model gets the first
        // version in the second loop.
        if (!wording || wording->file != informationFile || !archive->readEntryAt(entry, bytes))
            continue;
        const std::u16string version =
            readJsonStringMember(textUpToZero(bytes), u"release_version");
        versions.set(wording->modelKey, version.empty() ? firstVersion : version);
    }
    // Only after all information files were seen is it known which models have no version. They
    // need an entry too, since getWordingVersion answers empty for a model that the table lacks.
    for (const auto& entry : archive->entries()) {
        const auto wording = parseEntryName(entry.first);
        if (wording && !versions.get(wording->modelKey))
            versions.set(wording->modelKey, firstVersion);
    }
    return StringHashCacheFile(versionTableFile, environment_.printer)
        .save(versions, versionTableCapacity, archiveTime);
}

std::u16string ExtLangStorage::getWordingVersion(const std::u16string& model) try {
    const std::u16string archivePath = getDriverCommonPath(environment_.printer, installedArchive);
    DateTime archiveTime;
    StringHash versions;
    // The table is loaded with the archive's present time, the same stamp that buildVersionTable
    // saves it with. Without archive or table there is no version.
    if (!tryGetFileTimeLocked(archivePath, archiveTime) ||
        !StringHashCacheFile(versionTableFile, environment_.printer).load(versions, archiveTime))
        return {};
    const std::u16string* version = versions.get(makeModelKey(model));
    return version ? *version : std::u16string();
} catch (const std::exception&) {
    return {};
}

std::u16string ExtLangStorage::getModelWordingId(const std::u16string& model) {
    PrinterDataStore printerData(environment_.printer, environment_.lock);
    const WordingId id = readWordingId(printerData);
    // The loader of the wording tables makes this part of the identity of its cache, so a new
    // version of the copy has to change it.
    return id.modelKey == makeModelKey(model) ? id.version : std::u16string();
}

Json::Value ExtLangStorage::readStoredWording(const std::u16string& modelKey) {
    PrinterDataStore printerData(environment_.printer, environment_.lock);
    Bytes blob;
    Bytes text;
    Json::Value document;
    std::u16string messages;
    // Each step needs the result of the one before, and the first failure makes the copy unusable.
    // The name inside the document is checked as well, because the id is a separate value and
    // can't vouch for the blob.
    const bool usable = printerData.getBinary(wordingValue, blob, scope) &&
                        uncompressBuffer(blob, text) &&
                        parseJsonText(textUpToZero(text), document, messages) &&
                        getJsonMemberStringOrEmpty(document, u"model_name") == modelKey;
    return usable ? document : Json::Value();
}

std::optional<Json::Value> ExtLangStorage::loadModelWording(const std::u16string& model,
                                                            const std::u16string& language) try {
    const Json::Value stored = readStoredWording(makeModelKey(model));
    // Members are named after the files in the archive, so these must be in lower case to be
    // found. The member lies inside `stored`, which ends with this method, hence the copy in the
    // result.
    const Json::Value* document = jsonFindMember(stored, toLowerString(language));
    return document ? std::optional(*document) : std::nullopt;
} catch (const std::exception&) {
    return std::nullopt;
}

bool ExtLangStorage::updateModelWording(const std::u16string& model) try {
    const std::u16string modelKey = makeModelKey(model);
    const std::u16string version = getWordingVersion(model);
    // The archive is opened only when the stored copy doesn't do; an up to date copy already
    // counts as success.
    return !model.empty() &&
           (isUpToDate(modelKey, version) || rebuildModelWording(modelKey, version));
} catch (const std::exception&) {
    return false;
}

bool ExtLangStorage::isUpToDate(const std::u16string& modelKey, const std::u16string& version) {
    PrinterDataStore printerData(environment_.printer, environment_.lock);
    const WordingId id = readWordingId(printerData);
    // With "1.0@abc" stored and "1.2" installed the copy is older and gets rebuilt. An empty
    // version, for a model that the archive lacks, is never newer, so an existing copy stays. The
    // copy itself is read last, as the id alone doesn't show that it can be used.
    return id.modelKey == modelKey && !isOlderVersion(id.version, version) &&
           !readStoredWording(modelKey).isNull();
}

bool ExtLangStorage::rebuildModelWording(const std::u16string& modelKey,
                                         const std::u16string& version) {
    const auto archive =
        ZipArchive::openZipArchive(getDriverCommonPath(environment_.printer, installedArchive));
    if (!archive)
        return false;
    std::map<std::u16string, std::string> documents;
    for (const auto& entry : archive->entries()) {
        const auto wording = parseEntryName(entry.first);
        if (!wording || wording->modelKey != modelKey || wording->file == informationFile)
            continue;
        Bytes bytes;
        archive->readEntryAt(entry, bytes);
        // "en.json" becomes the member "en". Of two entries for the same language the first one
        // stays.
        documents.try_emplace(
            wording->file.substr(0, wording->file.size() - documentExtension.size()), bytes.begin(),
            bytes.end());
    }

    const std::string text = joinDocuments(modelKey, documents);
    Bytes blob;
    PrinterDataStore printerData(environment_.printer, environment_.lock);
    // The id comes last: it tells that the copy is there.
    return compressBuffer({text.begin(), text.end()}, blob) &&
           printerData.setBytes(wordingValue, blob, scope) &&
           printerData.setStringValue(idValue, version + idSeparator + modelKey, scope);
}
