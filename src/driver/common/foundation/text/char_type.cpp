#include "foundation/text/char_type.h"

#include <algorithm>

#include "foundation/text/strings.h"

namespace {

bool isLetter(WCHAR c) {
    return (c | 0x20) >= u'a' && (c | 0x20) <= u'z';
}

bool isDigit(WCHAR c) {
    return c >= u'0' && c <= u'9';
}

bool isControl(WCHAR c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0);
}

constexpr std::pair<std::u16string_view, bool (*)(WCHAR)> classes[] = {
    {u"alphabet", isLetter},
    {u"numeric", isDigit},
    {u"alphanumeric", [](WCHAR c) { return isLetter(c) || isDigit(c); }},
    {u"printableascii", [](WCHAR c) { return c < 0x80 && !isControl(c); }},
    {u"validpjl", [](WCHAR c) { return (!isControl(c) || c == u'\t') && c != u'"'; }}};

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

}  // namespace

std::optional<CharType> CharType::parse(std::u16string_view description) {
    const WideStrings pieces = splitString(description, u";", true);
    if (pieces.empty() || pieces.size() > 2)
        return std::nullopt;

    CharType type;
    if (pieces[0] == u"nocheck")
        return type;
    for (const auto& [word, isOfClass] : classes) {
        if (pieces[0] == word)
            type.isOfClass_ = isOfClass;
    }
    if (pieces.size() == 1)
        return type;
    for (const std::u16string& piece : splitString(pieces[1], u",", true)) {
        std::u16string_view entry = piece;
        const bool forbidden = entry.starts_with(u'^');
        if (forbidden)
            entry.remove_prefix(1);
        if (isHexEntry(entry))
            (forbidden ? type.forbidden_ : type.allowed_) += parseCharacterCode(entry.substr(2));
    }
    return type;
}

bool CharType::accepts(WCHAR character) const {
    return forbidden_.find(character) == std::u16string::npos &&
           (!isOfClass_ || isOfClass_(character) ||
            allowed_.find(character) != std::u16string::npos);
}
