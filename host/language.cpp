/*
 * Keeps one row of a fixed table of languages as the current language of the whole process.
 * setLanguage picks the row by its code and passes its id on to the platform; wording then reads
 * from that row, so it follows the last successful setLanguage.
 */
#include "language.h"

#include <platform/control.h>

#include <algorithm>
#include <iterator>

#include "errors.h"
#include "foundation/text/text_conversion.h"

namespace {

struct Language {
    const WCHAR* code;
    LANGID id;
    const WCHAR* userDefinedSize;
    const WCHAR* millimetres;
};

constexpr Language languages[] = {
    {u"en", 0x0409, u"Custom Paper Size", u"mm"},    {u"ar", 0x0401, u"حجم ورق مخصص", u"مم"},
    {u"de", 0x0407, u"Eigenes Papierformat", u"mm"}, {u"fr", 0x040C, u"Format personnalisé", u"mm"},
    {u"ja", 0x0411, u"ユーザー定義サイズ", u"mm"},
};

// Starts at the first row, which therefore has to stay English.
const Language* current = languages;

}  // namespace

void setLanguage(const std::u16string& code) {
    const auto* language = std::find_if(std::begin(languages), std::end(languages),
                                        [&](const Language& one) { return one.code == code; });
    // Throwing before current is assigned keeps the earlier language in force after an unknown
    // code.
    if (language == std::end(languages))
        throw UsageError("unknown language " + wideToUtf8(code));
    current = language;
    platform::setUserInterfaceLanguage(language->id);
    platform::setUserLocale(language->id);
    platform::setSystemLocale(language->id);
}

const WCHAR* wording(std::u16string_view item, std::u16string_view option) {
    if (item == u"papersettings_papersize" && option == u"userdefinedsize")
        return current->userDefinedSize;
    if (item == u"custompapersize_unit_register" && option == u"mm")
        return current->millimetres;
    return nullptr;
}
