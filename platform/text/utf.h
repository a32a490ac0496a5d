// Between the host's UTF-8 and 16-bit text. Lone surrogates survive the way there and back.
#pragma once

#include <string>
#include <string_view>

namespace platform {

std::u16string toWide(std::string_view text);
std::string toUtf8(std::u16string_view text);

}  // namespace platform
