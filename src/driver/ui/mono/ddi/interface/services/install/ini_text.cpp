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

IniText::IniText(std::u16string_view text) {
    Values* section = &sections_[u""];
    for (const std::u16string& whole : splitString(text, u"\n")) {
        const std::u16string_view line = trim(whole);
        const std::size_t equals = line.find(u'=');
        if (line.starts_with(u';') || line.starts_with(u'#'))
            continue;
        if (line.starts_with(u'['))
            section = &sections_[toLowerString(trim(line.substr(1, line.rfind(u']') - 1)))];
        else if (equals != line.npos)
            (*section)[toLowerString(trim(line.substr(0, equals)))] = trim(line.substr(equals + 1));
    }
}

std::optional<std::u16string> IniText::find(const std::u16string& section,
                                            const std::u16string& key) const {
    const auto values = sections_.find(toLowerString(section));
    if (values == sections_.end())
        return std::nullopt;
    const auto value = values->second.find(toLowerString(key));
    return value == values->second.end() ? std::nullopt : std::optional(value->second);
}
