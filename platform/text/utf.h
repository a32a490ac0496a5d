// Between the host's UTF-8 and 16-bit text.
#pragma once

#include <string>
#include <string_view>

namespace platform {

inline constexpr char16_t invalidCharacter = 0xFFFD;

// Bytes that aren't UTF-8 become `invalidCharacter`; lone surrogates survive the way there and
// back.
std::u16string toWide(std::string_view text);
std::string toUtf8(std::u16string_view text);

// Puts `invalidCharacter` in their place; answers whether there were any.
bool replaceLoneSurrogates(std::u16string& text);

}  // namespace platform
