#pragma once

#include <map>
#include <string>
#include <string_view>

// The values of an ini file, of any length, by section, backslash and key. These are in lower case.
std::map<std::u16string, std::u16string> readIniText(std::u16string_view text);
