/*
 * Checks texts against StringLimits in two independent ways: characters by the parsed character
 * type, and length in bytes after conversion to a code page. checkStringValue joins both, while
 * the filter and the cut help callers that would rather shorten a value than refuse it.
 */
#include "model/string_checks.h"

#include <algorithm>
#include <optional>

#include "foundation/text/char_type.h"
#include "foundation/text/text_conversion.h"
#include "model/platform_helpers.h"

namespace {

// None for a character type that refuses every value, even the empty one.
std::optional<std::size_t> countValidChars(std::u16string_view chartype,
                                           std::u16string_view value) {
    const std::optional<CharType> type = CharType::parse(chartype);
    if (!type)
        return std::nullopt;
    const auto invalid = std::ranges::find_if_not(value, [&](WCHAR c) { return type->accepts(c); });
    // The offset of the first refused character is also the number of accepted ones before it; if
    // none is refused, it equals the length.
    return invalid - value.begin();
}

}  // namespace

bool isValidStringChars(std::u16string_view chartype, std::u16string_view value) {
    // An empty optional equals no size, so a type that can't be parsed refuses even the empty
    // text, whereas a valid type accepts it with 0 == 0.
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
    // An empty text passes whatever the minimum is, unless it is required and that is tested; then
    // 0 must lie within the limits.
    if (length == 0 && !(limits.required && testRequired))
        return true;
    return limits.min <= length && length <= limits.max;
}

bool truncateStringToMax(std::u16string& value, const StringLimits& limits) {
    const std::size_t length = measureStringLength(value);
    // Bytes count, not characters: three characters of two bytes each make 6 and exceed a maximum
    // of 5.
    if (length < limits.min || length <= limits.max)
        return false;
    truncateToByteLength(value, limits.max);
    return true;
}

bool checkStringValue(const std::u16string& value, const StringLimits& limits, bool testRequired) {
    return checkStringLength(value, limits, testRequired) &&
           isValidStringChars(limits.chartype, value);
}
