// The checks of string values; their character types are those of CharType.
#pragma once

#include "model/item_detail.h"

bool isValidStringChars(std::u16string_view chartype, std::u16string_view value);
// What comes before the first character that isn't valid.
std::u16string filterStringChars(std::u16string_view chartype, std::u16string_view value);

// In bytes of the user interface's code page.
std::size_t measureStringLength(const std::u16string& value);
// `testRequired`: whether an empty value must be long enough for a required text too.
bool checkStringLength(const std::u16string& value, const StringLimits& limits, bool testRequired);
// False when nothing had to be cut or the value is too short.
bool truncateStringToMax(std::u16string& value, const StringLimits& limits);
bool checkStringValue(const std::u16string& value, const StringLimits& limits, bool testRequired);
