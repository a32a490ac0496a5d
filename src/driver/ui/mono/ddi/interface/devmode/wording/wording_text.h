// What happens to a wording between its document and the user.
#pragma once

#include <string>
#include <string_view>

// Backslash sequences as C has them.
std::u16string decodeWordingEscapes(std::u16string_view text);
std::u16string replaceWordingToken(std::u16string_view text, std::u16string_view token,
                                   std::u16string_view value);
// Takes out the last "(&X)" or, where there is none, the last "&" before a letter or digit.
std::u16string removeAccessKey(const std::u16string& text);
