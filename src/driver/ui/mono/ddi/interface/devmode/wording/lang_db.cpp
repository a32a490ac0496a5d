/*
 * Answers wording keys with texts in the user's language, for one model at a time. A text of the
 * device comes first, then the exact table, then the wildcard table through the shared index; what
 * is found is decoded, gets its limits filled in and is remembered. Every returned text is kept in
 * a pool of the object, so callers may hold the pointer while the object lives. After a change of
 * model refreshForModel has to be called, since tables, index and remembered answers belong to the
 * model that was loaded.
 */
#include "devmode/wording/lang_db.h"

#include <unordered_map>
#include <unordered_set>

#include "devmode/capabilities/item_values.h"
#include "devmode/wording/ext_lang_storage.h"
#include "devmode/wording/wildcard_index.h"
#include "devmode/wording/wording_tables.h"
#include "devmode/wording/wording_text.h"
#include "foundation/files/locked_files.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/text/strings.h"
#include "services/driver_archive.h"

namespace {

constexpr WCHAR rightToLeftEmbedding = 0x202B;
// Tells a raw text from the plain one of the same key.
constexpr char16_t rawMark[] = u"\as";
constexpr char16_t languageDocument[] = u"wording.json";

class WordingDatabase : public LangDB {
public:
    // load() swallows its failures, so the object comes up even without tables and then has only
    // the device's texts to offer.
    WordingDatabase(const PrinterEnvironment& environment, CapsDBIF* capsDB)
        : environment_(environment), capsDB_(capsDB) {
        load();
    }

    const WCHAR* getWording(const WCHAR* key, DWORD flags) override;
    const WCHAR* getElementWording(const WCHAR* feature, const WCHAR* option, DWORD flags) override;
    const WCHAR* getLanguage() override { return keep(languages_.display); }
    const WCHAR* getDefaultLanguage() override { return keep(languages_.fallback); }
    void refreshForModel() override;
    // Installing or updating leaves the loaded tables as they are; the new texts show up with the
    // next load.
    bool installExtensionWording(const WCHAR* path) override {
        return ExtLangStorage(environment_).installArchive(path);
    }
    bool updateExtensionModelWording(const WCHAR* model) override {
        return model && ExtLangStorage(environment_).updateModelWording(model);
    }
    bool installEwzArchive(const WCHAR* path) override;
    bool removeEwzArchive() override;
    const WCHAR* getLanguageList() override;

private:
    void load();
    bool isRightToLeft();
    void forgetCaches(const std::u16string& commonFolder);

    // The same text until the object goes, however often it is replaced in the tables.
    const WCHAR* keep(const std::u16string& text) { return texts_.insert(text).first->c_str(); }
    const WCHAR* displayString(const WCHAR* item, const WCHAR* option, DWORD flags);
    const WCHAR* find(const std::u16string& key, DWORD flags);
    const WCHAR* format(const std::u16string& key, const std::u16string& text, bool raw);
    bool replaceLimits(const std::u16string& key, std::u16string& text);

    PrinterEnvironment environment_;
    CapsDBIF* capsDB_;
    DisplayLanguages languages_;
    // The model that tables and index were loaded for; refreshForModel compares with it.
    std::u16string model_;
    bool rightToLeft_ = false;
    std::unique_ptr<WordingTables> tables_;
    // Stays null when loading failed before it was made, so each use checks it.
    std::unique_ptr<WildcardIndex> index_;
    std::u16string languageList_;
    // The set doesn't move its strings when it grows, which keeps the pointers handed out valid.
    // For the same reason a change of model doesn't clear it.
    std::unordered_set<std::u16string> texts_;
    // Answers that hold until the model changes.
    std::unordered_map<std::u16string, const WCHAR*> answers_;
};

void WordingDatabase::load() try {
    const auto archive = openDriverStorage(environment_);
    const DateTime archiveTime = getArchiveTime(*archive);
    // Without this document both languages stay empty, no tables are loaded and find() has no text
    // for any key.
    if (const Json::Value* selection =
            archive->getReadOnly()->getDocument(wordingFolder, languageDocument))
        languages_ = chooseDisplayLanguages(*selection, capsDB_);
    if (const WCHAR* model = capsDB_->GetModelName())
        model_ = model;
    // Languages and model must be known by now: the tables depend on both, and the writing
    // direction on the display language.
    if (!languages_.display.empty()) {
        rightToLeft_ = isRightToLeft();
        tables_ = loadWordingTables(environment_, *archive, archiveTime, model_, languages_);
    }
    // An empty name lets the index match patterns without remembering them, as there is no model
    // to file them under.
    index_ = std::make_unique<WildcardIndex>(
        environment_,
        model_.empty() ? std::u16string() : makeWordingCacheName(model_, u"index.dat"),
        archiveTime);
} catch (const std::exception&) {
    // What was loaded so far answers.
}

bool WordingDatabase::isRightToLeft() {
    return getItemCurrentValueString(capsDB_, u"rtl_language_support") == u"on" &&
           toLowerString(languages_.display) == u"arabic";
}

void WordingDatabase::refreshForModel() try {
    const WCHAR* model = capsDB_->GetModelName();
    // Without a display language nothing was loaded that could be out of date.
    if (languages_.display.empty() || !model || model == model_)
        return;
    // The index goes before load() makes the next one, so that it can store its new matches under
    // the old model's name.
    index_.reset();
    tables_.reset();
    // Answers are filed by key alone, so those of the old model would otherwise be given for the
    // new one.
    answers_.clear();
    languages_ = {};
    languageList_.clear();
    model_.clear();
    rightToLeft_ = false;
    load();
} catch (const std::exception&) {
}

const WCHAR* WordingDatabase::getWording(const WCHAR* key, DWORD flags) try {
    if (!key)
        return u"";
    if (const WCHAR* own = displayString(key, nullptr, flags))
        return own;
    const WCHAR* text = find(key, flags);
    // A key without wording gives an empty text; null is left for failures.
    return text ? text : u"";
} catch (...) {
    return nullptr;
}

const WCHAR* WordingDatabase::getElementWording(const WCHAR* feature, const WCHAR* option,
                                                DWORD flags) try {
    if (!feature || !option)
        return u"";
    if (const WCHAR* own = displayString(feature, option, flags))
        return own;
    // For feature "PageSize" and option "A4" the key is "PageSize_A4". If that has no text or an
    // empty one, the wording of "A4" alone is taken.
    const WCHAR* text = find(feature + std::u16string(u"_") + option, flags);
    return text && *text ? text : getWording(option, flags);
} catch (...) {
    return nullptr;
}

// The device's own text, which stands over the documents; null for none.
const WCHAR* WordingDatabase::displayString(const WCHAR* item, const WCHAR* option, DWORD flags) {
    // The raw text is asked for as the documents have it, so the device has no say in it.
    if (flags & rawWording)
        return nullptr;
    // The text belongs to the capabilities and goes back to them; keep() copies it before that
    // happens.
    const auto release = [this](WCHAR* text) { capsDB_->ReleaseStream(text); };
    const std::unique_ptr<WCHAR, decltype(release)> text(capsDB_->GetDisplayString(item, option),
                                                         release);
    return text && *text ? keep(text.get()) : nullptr;
}

const WCHAR* WordingDatabase::find(const std::u16string& key, DWORD flags) {
    if (!tables_)
        return nullptr;
    const std::u16string* text = tables_->exact.get(key);
    // This must come before the look at the answers: they also hold texts found by a pattern,
    // which a caller who wants only the exact key must not get.
    if (!text && (flags & exactWordingKey || !index_))
        return nullptr;
    const bool raw = flags & rawWording;
    // Raw and plain texts of a key differ by their access keys, so each has an answer of its own.
    const auto answer = answers_.find(raw ? key + rawMark : key);
    if (answer != answers_.end())
        return answer->second;
    if (!text) {
        // A key that matches nothing gets no entry among the answers; the index remembers the miss
        // instead.
        const std::u16string pattern = index_->findPattern(key, tables_->wildcard);
        text = pattern.empty() ? nullptr : tables_->wildcard.get(pattern);
    }
    return text ? format(key, *text, raw) : nullptr;
}

const WCHAR* WordingDatabase::format(const std::u16string& key, const std::u16string& text,
                                     bool raw) try {
    std::u16string formatted = decodeWordingEscapes(text);
    // The key serves as the name of the item whose limits are asked for.
    const bool hasLimits = replaceLimits(key, formatted);
    if (!raw)
        formatted = removeAccessKey(formatted);
    const WCHAR* answer = keep(formatted);
    // Limits can change at any time.
    if (!hasLimits)
        answers_[raw ? key + rawMark : key] = answer;
    return answer;
} catch (const std::exception&) {
    // The text is then given undecoded, as the document has it, rather than not at all.
    return keep(text);
}

// Answers whether it put any in.
bool WordingDatabase::replaceLimits(const std::u16string& key, std::u16string& text) {
    constexpr std::u16string_view maximum = u"$max";
    constexpr std::u16string_view minimum = u"$min";
    // Spares the item's lookup for texts that have no limits to fill in.
    if (text.find(maximum) == text.npos && text.find(minimum) == text.npos)
        return false;
    const CapsItem item = getCapsItem(capsDB_, key.c_str());
    // The key names no item, so the tokens stay in the text, and as no limit is in it the answer
    // can be remembered.
    if (!item)
        return false;
    const auto replace = [&](std::u16string_view token, std::u16string limit) {
        // The mark goes behind a minus sign, so "-5" gets it at position 1. Without a sign find()
        // gives npos, and adding 1 wraps to 0, which puts it in front.
        if (rightToLeft_)
            limit.insert(limit.find(u'-') + 1, 1, rightToLeftEmbedding);
        text = replaceWordingToken(text, token, limit);
    };
    replace(maximum, getItemMaximumText(item.get()));
    replace(minimum, getItemMinimumText(item.get()));
    return true;
}

bool WordingDatabase::installEwzArchive(const WCHAR* path) try {
    const std::u16string folder = getDriverCommonFolder(environment_.printer);
    if (!path || !*path || folder.empty())
        return false;
    const bool installed = copyFileLocked(path, folder + extensionWordingArchive, false);
    // Cached tables and matches were made with the former archive. They are dropped even when the
    // copy failed; the next load makes them again.
    forgetCaches(folder);
    return installed;
} catch (const std::exception&) {
    return false;
}

bool WordingDatabase::removeEwzArchive() try {
    const std::u16string folder = getDriverCommonFolder(environment_.printer);
    if (folder.empty())
        return false;
    const std::u16string archive = folder + extensionWordingArchive;
    // No archive counts as removed, so the call can be repeated.
    const bool removed = !fileExistsLocked(archive) || deleteFileLocked(archive);
    deleteFileLocked(folder + u"ewz_index.dat");
    forgetCaches(folder);
    return removed;
} catch (const std::exception&) {
    return false;
}

void WordingDatabase::forgetCaches(const std::u16string& commonFolder) {
    // The index is discarded before the folder goes; otherwise its destructor could write the old
    // matches back into it.
    if (index_)
        index_->discard();
    removeDirectoryTreeLocked(commonFolder + wordingCacheFolder);
}

const WCHAR* WordingDatabase::getLanguageList() try {
    if (languageList_.empty()) {
        const auto archive = openDriverStorage(environment_);
        const Json::Value* selection =
            archive->getReadOnly()->getDocument(wordingFolder, languageDocument);
        if (!selection)
            return u"";
        // With default "en" and locales "en" and "de" the list is "en,en,de,": the default stands
        // first, duplicates stay and each name ends with a comma.
        languageList_ = getJsonString(*selection, u".default") + u",";
        const std::uint32_t count = getJsonSize(*selection, u".locales");
        for (std::uint32_t i = 0; i < count; ++i)
            languageList_ += getJsonString(*selection, u".locales[%].language", {i}) + u",";
    }
    return keep(languageList_);
} catch (const std::exception&) {
    return u"";
}

}  // namespace

std::unique_ptr<LangDB> LangDB::create(const PrinterEnvironment& environment,
                                       CapsDBIF* capsDB) try {
    if (!capsDB)
        return nullptr;
    return std::make_unique<WordingDatabase>(environment, capsDB);
} catch (const std::exception&) {
    return nullptr;
}
