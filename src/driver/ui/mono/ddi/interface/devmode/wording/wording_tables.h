#pragma once

#include <json/json.h>

#include <memory>

#include "devmode/databases/string_hash.h"
#include "devmode/wording/display_languages.h"
#include "foundation/storage/local_storage.h"

inline constexpr char16_t wordingFolder[] = u"metadata/wording/";

// Common wordings that were installed later, in the driver's "_common".
inline constexpr char16_t extensionWordingArchive[] = u"extbin.ewz";

// The texts of one model and language.
struct WordingTables {
    StringHash exact;
    // By patterns with "*".
    StringHash wildcard;

    // A member names one key or several with "|" between them. Known keys keep their text.
    void add(const Json::Value& document);
};

// Where compiled wordings lie below the driver's "_common".
inline constexpr char16_t wordingCacheFolder[] = u"wording\\";
std::u16string makeWordingCacheName(const std::u16string& model, std::u16string_view file);

// From the cache when it still holds, else from the documents: those of the model, then the common
// ones, each in the display language or, when there is no document, in the other one.
std::unique_ptr<WordingTables> loadWordingTables(const PrinterEnvironment& environment,
                                                 LocalStorage& archive, const DateTime& archiveTime,
                                                 const std::u16string& model,
                                                 const DisplayLanguages& languages);
