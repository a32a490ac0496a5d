#include "services/install/ini_text.h"

#include "foundation/text/strings.h"

namespace {

std::u16string_view trim(std::u16string_view text) {
    constexpr std::u16string_view blanks = u" \t\r";
    const std::size_t begin = text.find_first_not_of(blanks);
    return begin == text.npos ? std::u16string_view()
                              : text.substr(begin, text.find_last_not_of(blanks) + 1 - begin);
}

}  // namespace

std::map<std::u16string, std::u16string> readIniText(std::u16string_view text) {
    std::map<std::u16string, std::u16string> values;
    std::u16string section;
    for (const std::u16string& whole : splitString(text, u"\n")) {
        const std::u16string_view line = trim(whole);
        const std::size_t equals = line.find(u'=');
        if (line.starts_with(u';') || line.starts_with(u'#'))
            continue;
        if (line.starts_with(u'['))
            section = toLowerString(trim(line.substr(1, line.rfind(u']') - 1)));
        else if (equals != line.npos)
            values[section + u'\\' + toLowerString(trim(line.substr(0, equals)))] =
                trim(line.substr(equals + 1));
    }
    return values;
}
