#include "foundation/text/decimal_text.h"

#include <windows.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

// What the conversion answers for a number that no double holds: nothing or more than anything.
double roundOutOfRange(std::string_view digits) {
    const std::size_t exponent = digits.find_first_of("eE");
    const std::size_t first = digits.find_first_not_of('0');
    const bool tiny = exponent != digits.npos ? digits.substr(exponent + 1).starts_with('-')
                                              : digits.substr(first).starts_with('.');
    return tiny ? 0 : std::numeric_limits<double>::infinity();
}

// The leading number of the text with "." for the point, whatever the C locale is; 0 for none.
double parseLeadingNumber(std::string_view text) {
    const std::size_t begin = text.find_first_not_of(" \t\n\v\f\r");
    if (begin == text.npos)
        return 0;
    text.remove_prefix(begin);
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+'))
        text.remove_prefix(1);
    // Words such as "inf" are no numbers here.
    if (text.empty() || std::string_view(".0123456789").find(text.front()) == text.npos)
        return 0;

    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error == std::errc::result_out_of_range)
        value = roundOutOfRange({text.data(), end});
    return negative ? -value : value;
}

}  // namespace

WCHAR getDecimalSeparator() {
    WCHAR separator[4] = {};
    if (GetLocaleInfoW(GetUserDefaultLCID(), LOCALE_SDECIMAL, separator, std::size(separator)) == 0)
        return u'.';
    return separator[0];
}

LONG parseDouble(const std::u16string& text, unsigned decimals) {
    std::string number;
    for (const WCHAR unit : text)
        number += unit > 0 && unit < 0x80 ? static_cast<char>(unit) : '?';
    const std::size_t separator = text.find(getDecimalSeparator());
    if (separator != text.npos)
        number[separator] = '.';

    double value = parseLeadingNumber(number);
    for (unsigned i = 0; i < decimals; ++i)
        value *= 10.0;
    value += value > 0 ? 0.5 : -0.5;
    constexpr double smallest = std::numeric_limits<LONG>::min();
    constexpr double largest = std::numeric_limits<LONG>::max();
    return static_cast<LONG>(std::clamp(std::trunc(value), smallest, largest));
}

std::u16string formatDouble(LONG value, unsigned decimals) {
    double number = value;
    for (unsigned i = 0; i < decimals; ++i)
        number /= 10.0;
    std::string digits(decimals + 16, '\0');
    const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), number,
                                   std::chars_format::fixed, static_cast<int>(decimals))
                         .ptr;
    std::u16string result(digits.data(), end);
    const std::size_t point = result.find(u'.');
    if (point != result.npos)
        result[point] = getDecimalSeparator();
    return result;
}
