#include "foundation/text/strings.h"

#include <algorithm>
#include <cctype>
#include <limits>

#include "foundation/json/json_path.h"

namespace {

template <class Mapping>
std::u16string mapLatin(std::u16string_view text, Mapping mapping) {
    std::u16string result(text);
    for (WCHAR& unit : result)
        if (unit < 256)
            unit = static_cast<WCHAR>(mapping(unit));
    return result;
}

}  // namespace

std::u16string toUpperString(std::u16string_view text) {
    return mapLatin(text, [](int unit) { return std::toupper(unit); });
}

std::u16string toLowerString(std::u16string_view text) {
    return mapLatin(text, [](int unit) { return std::tolower(unit); });
}

std::u16string joinStrings(const WideStrings& texts, std::u16string_view separator) {
    std::u16string result;
    for (std::size_t i = 0; i < texts.size(); ++i) {
        if (i > 0)
            result += separator;
        result += texts[i];
    }
    return result;
}

WideStrings splitString(std::u16string_view text, std::u16string_view separator,
                        bool dropTrailingEmpty) {
    WideStrings parts;
    for (std::size_t match; (match = text.find(separator)) != text.npos;) {
        parts.emplace_back(text.substr(0, match));
        text.remove_prefix(match + separator.size());
    }
    if (!text.empty() || !dropTrailingEmpty)
        parts.emplace_back(text);
    return parts;
}

std::u16string truncateAtAnyOf(std::u16string_view text, std::u16string_view characters) {
    return std::u16string(text.substr(0, text.find_first_of(characters)));
}

std::u16string replaceChar(std::u16string_view text, WCHAR from, WCHAR to) {
    std::u16string result(text);
    std::ranges::replace(result, from, to);
    return result;
}

std::u16string makeQuotedPairList(const std::map<std::u16string, std::u16string>& pairs) {
    if (pairs.empty())
        return {};
    std::u16string result = u"{";
    for (const auto& [key, value] : pairs)
        result += u"\"" + escapeJsonText(key) + u"\":\"" + escapeJsonText(value) + u"\",";
    result.back() = u'}';
    return result;
}

std::u16string toWideNumber(long long value) {
    const std::string digits = std::to_string(value);
    return {digits.begin(), digits.end()};
}

int parseInt(std::u16string_view text) {
    const std::size_t begin = text.find_first_not_of(u" \t\n\v\f\r");
    if (begin == text.npos)
        return 0;
    text.remove_prefix(begin);
    const bool negative = text.front() == u'-';
    if (negative || text.front() == u'+')
        text.remove_prefix(1);

    constexpr long long largest = std::numeric_limits<int>::max();
    long long value = 0;
    for (const WCHAR unit : text) {
        if (unit < u'0' || unit > u'9')
            break;
        value = std::min(value * 10 + (unit - u'0'), largest + 1);
    }
    return static_cast<int>(negative ? -value : std::min(value, largest));
}

std::optional<long long> parseWholeNumber(std::u16string_view text) {
    const bool negative = text.starts_with(u'-');
    if (negative || text.starts_with(u'+'))
        text.remove_prefix(1);
    if (text.empty() || text.size() > 18 || text.find_first_not_of(u"0123456789") != text.npos)
        return std::nullopt;
    long long value = 0;
    for (const WCHAR digit : text)
        value = value * 10 + (digit - u'0');
    return negative ? -value : value;
}
