/*
 * Turns wording texts into what the user sees, in three passes that do not depend on each other:
 * backslash sequences become characters, a token gives way to a value, and the mark of an access
 * key goes. Each pass returns a new string and leaves its input as it was. The one thing kept
 * between calls is the pair of patterns that removeAccessKey builds when it first needs them.
 */
#include "devmode/wording/wording_text.h"

#include <algorithm>

#include "foundation/text/wide_regex.h"

namespace {

constexpr std::u16string_view octalDigits = u"01234567";
constexpr std::u16string_view hexDigits = u"0123456789abcdefABCDEF";

// Takes digits that parseDigits has already found in its set. Setting bit 0x20 folds capitals onto
// small letters: 'B' (0x42) becomes 'b' and gives 11.
int digitValue(WCHAR digit) {
    return digit <= u'9' ? digit - u'0' : (digit | 0x20) - u'a' + 10;
}

// Reads up to three digits and moves `position` behind them.
WCHAR parseDigits(std::u16string_view text, std::size_t& position, std::u16string_view digits,
                  int base) {
    // Three digits are the limit for hexadecimal too, so "\x0041" gives U+0004 and then a plain
    // "1".
    const std::size_t end = std::min(text.size(), position + 3);
    int value = 0;
    for (; position < end && digits.find(text[position]) != digits.npos; ++position)
        value = value * base + digitValue(text[position]);
    return static_cast<WCHAR>(value);
}

}  // namespace

std::u16string decodeWordingEscapes(std::u16string_view text) {
    constexpr std::u16string_view letters = u"abfnrtv";
    constexpr std::u16string_view controls = u"\a\b\f\n\r\t\v";
    std::u16string decoded;
    for (std::size_t i = 0; i < text.size();) {
        const WCHAR unit = text[i++];
        if (unit != u'\\') {
            decoded += unit;
            continue;
        }
        // A backslash at the very end has nothing to escape and is dropped.
        if (i == text.size())
            break;
        const WCHAR escape = text[i];
        // `position` stays on this digit, as it is already the first one of the number.
        if (octalDigits.find(escape) != octalDigits.npos) {
            decoded += parseDigits(text, i, octalDigits, 8);
            continue;
        }
        ++i;
        if (escape == u'x' || escape == u'X') {
            if (i < text.size() && hexDigits.find(text[i]) != hexDigits.npos)
                decoded += parseDigits(text, i, hexDigits, 16);
        } else {
            const std::size_t control = letters.find(escape);
            decoded += control == letters.npos ? escape : controls[control];
        }
    }
    return decoded;
}

// A value is not searched again, so it may contain the token itself. The token must not be empty,
// since each round has to shorten the text.
std::u16string replaceWordingToken(std::u16string_view text, std::u16string_view token,
                                   std::u16string_view value) {
    std::u16string result;
    for (std::size_t found; (found = text.find(token)) != text.npos;) {
        result.append(text.substr(0, found)).append(value);
        text.remove_prefix(found + token.size());
    }
    return result.append(text);
}

std::u16string removeAccessKey(const std::u16string& text) {
    if (text.find(u'&') == text.npos)
        return text;
    // The greedy first group makes the last mark match. This pattern goes first, or "Print(&P)"
    // would become "Print(P)" instead of "Print".
    static const WideRegex inParentheses(u"^(.*)[(]\\&[[:alnum:]][)](.*)$");
    static const WideRegex inText(u"^(.*)\\&([[:alnum:]].*)$");
    for (const WideRegex* mark : {&inParentheses, &inText}) {
        if (const auto groups = mark->match(text))
            return (*groups)[1] + (*groups)[2];
    }
    return text;
}
