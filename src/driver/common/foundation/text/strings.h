#pragma once

#include <map>
#include <optional>
#include <utility>

#include "foundation/system/basic_types.h"

// Null counts as empty.
inline std::u16string textOrEmpty(const WCHAR* text) {
    return text ? text : u"";
}
std::u16string toUpperString(std::u16string_view text);
std::u16string toLowerString(std::u16string_view text);
std::u16string joinStrings(const WideStrings& texts, std::u16string_view separator);
// Empty elements between separators are kept; `dropTrailingEmpty` is for the one after the last.
WideStrings splitString(std::u16string_view text, std::u16string_view separator,
                        bool dropTrailingEmpty = false);
std::u16string truncateAtAnyOf(std::u16string_view text, std::u16string_view characters);
std::u16string replaceChar(std::u16string_view text, WCHAR from, WCHAR to);
// A JSON object of texts; an empty map gives the empty text.
std::u16string makeQuotedPairList(const std::map<std::u16string, std::u16string>& pairs);

// Decimal, as std::to_string does it for narrow text.
std::u16string toWideNumber(long long value);
// As the C library's wide atoi: blanks, sign, digits; 0 without a number.
int parseInt(std::u16string_view text);
// None when anything else is in the text, and for more than 18 digits.
std::optional<long long> parseWholeNumber(std::u16string_view text);
// The same for a number that must fit its type.
template <class Integer>
std::optional<Integer> parseWholeNumber(std::u16string_view text) {
    const std::optional<long long> value = parseWholeNumber(text);
    if (!value || !std::in_range<Integer>(*value))
        return std::nullopt;
    return static_cast<Integer>(*value);
}
