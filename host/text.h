// Between the command line's UTF-8 and the modules' wide text.
#pragma once

#include <string>
#include <string_view>

std::u16string toWide(std::string_view text);
std::string toUtf8(std::u16string_view text);
