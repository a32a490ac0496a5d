#include "model/string_checks.h"

#include <algorithm>
#include <optional>

#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "model/platform_helpers.h"

namespace {

struct CharType {
    std::u16string word;
    std::u16string allowed;
    std::u16string forbidden;
};

// The low eight bits of a hexadecimal number. Only ASCII characters can be listed: 0 stands for an
// entry that matches nothing.
WCHAR parseCharacterCode(std::u16string_view digits) {
    unsigned code = 0;
    for (WCHAR c : digits) {
        if (c >= u'0' && c <= u'9')
            code = code * 16 + (c - u'0');
        else if ((c | 0x20) >= u'a' && (c | 0x20) <= u'f')
            code = code * 16 + ((c | 0x20) - u'a' + 10);
        else
            break;
    }
    code &= 0xFF;
    return code < 0x80 ? static_cast<WCHAR>(code) : u'\0';
}

bool isHexEntry(std::u16string_view entry) {
    return entry.starts_with(u"0x") || entry.starts_with(u"0X");
}

std::optional<CharType> parseCharType(std::u16string_view text) {
    const WideStrings pieces = splitString(text, u";", true);
    if (pieces.empty() || pieces.size() > 2)
        return std::nullopt;

    CharType type{pieces[0], {}, {}};
    if (pieces.size() == 2) {
        for (const std::u16string& piece : splitString(pieces[1], u",", true)) {
            std::u16string_view entry = piece;
            const bool forbidden = entry.starts_with(u'^');
            if (forbidden)
                entry.remove_prefix(1);
            if (isHexEntry(entry))
                (forbidden ? type.forbidden : type.allowed) += parseCharacterCode(entry.substr(2));
        }
    }
    return type;
}

bool isAlpha(WCHAR c) {
    return (c | 0x20) >= u'a' && (c | 0x20) <= u'z';
}

bool isDigit(WCHAR c) {
    return c >= u'0' && c <= u'9';
}

bool isControl(WCHAR c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0);
}

bool isOfType(WCHAR c, const std::u16string& word) {
    if (word == u"alphabet")
        return isAlpha(c);
    if (word == u"numeric")
        return isDigit(c);
    if (word == u"alphanumeric")
        return isAlpha(c) || isDigit(c);
    if (word == u"printableascii")
        return c < 0x80 && !isControl(c);
    if (word == u"validpjl")
        return (!isControl(c) || c == u'\t') && c != u'"';
    return true;
}

// None for a character type that refuses every value, even the empty one.
std::optional<std::size_t> countValidChars(std::u16string_view chartype,
                                           std::u16string_view value) {
    const auto type = parseCharType(chartype);
    if (!type)
        return std::nullopt;
    if (type->word == u"nocheck")
        return value.size();

    const auto invalid = std::find_if_not(value.begin(), value.end(), [&](WCHAR c) {
        return type->forbidden.find(c) == std::u16string::npos &&
               (isOfType(c, type->word) || type->allowed.find(c) != std::u16string::npos);
    });
    return invalid - value.begin();
}

}  // namespace

bool isValidStringChars(std::u16string_view chartype, std::u16string_view value) {
    return countValidChars(chartype, value) == value.size();
}

std::u16string filterStringChars(std::u16string_view chartype, std::u16string_view value) {
    return std::u16string(value.substr(0, countValidChars(chartype, value).value_or(0)));
}

std::size_t measureStringLength(const std::u16string& value) {
    return wideToMultiByte(value, getUiCodePage()).size();
}

bool checkStringLength(const std::u16string& value, const StringLimits& limits, bool testRequired) {
    const std::size_t length = measureStringLength(value);
    if (length == 0 && !(limits.required && testRequired))
        return true;
    return limits.min <= length && length <= limits.max;
}

bool truncateStringToMax(std::u16string& value, const StringLimits& limits) {
    const std::size_t length = measureStringLength(value);
    if (length < limits.min || length <= limits.max)
        return false;
    truncateToByteLength(value, limits.max);
    return true;
}

bool checkStringValue(const std::u16string& value, const StringLimits& limits, bool testRequired) {
    return checkStringLength(value, limits, testRequired) &&
           isValidStringChars(limits.chartype, value);
}
