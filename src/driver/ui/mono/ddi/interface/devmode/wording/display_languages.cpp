/*
 * Picks the language in which wordings are shown and the one that fills in for it. The selection
 * document names a mode, which decides whether its entries are searched by locale id or by login,
 * and the first matching entry that has a language wins. The item "displaylanguage" is read
 * afterwards, since it overrules that search.
 */
#include "devmode/wording/display_languages.h"

#include <algorithm>

#include "foundation/capabilities/feature_values.h"
#include "foundation/json/json_path.h"
#include "foundation/system/environment.h"

namespace {

// By the language of the user interface or by the user's name, as the document says.
std::u16string chooseLanguage(const Json::Value& selection) {
    const std::u16string mode = getJsonString(selection, u".mode");
    std::u16string list, field, current;
    if (mode == u"locale") {
        list = u".locales";
        field = u".locale_id";
        current = formatLcid();
    } else if (mode == u"user") {
        list = u".users";
        field = u".login";
        current = getEffectiveUserName();
    }
    // An unknown mode also ends here, so the caller falls back to the default.
    if (current.empty())
        return {};
    const std::uint32_t count = getJsonSize(selection, list);
    for (std::uint32_t i = 0; i < count; ++i) {
        const WideStrings ids = getJsonStringArray(selection, list + u"[%]" + field, {i});
        if (std::ranges::find(ids, current) == ids.end())
            continue;
        const std::u16string language = getJsonString(selection, list + u"[%].language", {i});
        // A match without a language doesn't end the search; a later entry can still answer.
        if (!language.empty())
            return language;
    }
    return {};
}

}  // namespace

DisplayLanguages chooseDisplayLanguages(const Json::Value& selection, CapsDBIF* capsDB) {
    DisplayLanguages languages{chooseLanguage(selection), getJsonString(selection, u".default")};
    const std::u16string wanted = getItemCurrentValueString(capsDB, u"displaylanguage");
    // With "system" or no value the language found above stays, and the default steps in only when
    // there is none.
    if (!wanted.empty() && wanted != u"system")
        languages.display = wanted;
    else if (languages.display.empty())
        languages.display = languages.fallback;
    return languages;
}
