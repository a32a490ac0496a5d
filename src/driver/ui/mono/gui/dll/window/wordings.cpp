#include "window/wordings.h"

#include "foundation/capabilities/lang_db_if.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/text/strings.h"

namespace {

LangDBIF* getLangDB(MetaDataIF* settings) {
    return settings ? settings->getLangDB() : nullptr;
}

}  // namespace

std::u16string getLanguage(MetaDataIF* settings) {
    LangDBIF* langDB = getLangDB(settings);
    return langDB ? textOrEmpty(langDB->getLanguage()) : std::u16string();
}

std::u16string getWording(MetaDataIF* settings, const std::u16string& key, DWORD flags) {
    LangDBIF* langDB = getLangDB(settings);
    return langDB ? textOrEmpty(langDB->getWording(key.c_str(), flags)) : std::u16string();
}

std::u16string getWordingOr(MetaDataIF* settings, const std::u16string& key,
                            const std::u16string& fallback, DWORD flags) {
    const std::u16string text = getWording(settings, key, flags);
    return text.empty() ? fallback : text;
}

std::u16string getElementWording(MetaDataIF* settings, const std::u16string& element,
                                 const std::u16string& key, DWORD flags) {
    LangDBIF* langDB = getLangDB(settings);
    return langDB ? textOrEmpty(langDB->getElementWording(element.c_str(), key.c_str(), flags))
                  : std::u16string();
}

std::u16string cutBeforeColon(std::u16string_view text) {
    return truncateAtAnyOf(text, u":\uFF1A");
}

std::u16string getDetailedWording(MetaDataIF* settings, const std::u16string& key) {
    const std::u16string detailed = cutBeforeColon(getWording(settings, key + u"_detail"));
    return detailed.empty() ? cutBeforeColon(getWording(settings, key)) : detailed;
}

std::u16string getItemDisplayName(MetaDataIF* settings, const std::u16string& key) {
    const std::u16string text = getDetailedWording(settings, key);
    return text.empty() ? key : text;
}
