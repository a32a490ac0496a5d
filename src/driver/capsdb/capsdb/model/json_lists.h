// The arguments of the exports that change several items at once. What is no text is left out, and
// a text that is no such JSON gives nothing.
#pragma once

#include <utility>

#include "foundation/system/basic_types.h"

WideStrings nameListToVector(const std::u16string& json);
std::vector<std::pair<std::u16string, std::u16string>> nameValueListToPairs(
    const std::u16string& json);
