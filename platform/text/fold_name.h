// The platform's case folding: file names, registry names and printer names that fold to the same
// text are the same name.
#pragma once

#include <windef.h>

#include <string>
#include <string_view>

namespace platform {

WCHAR foldCharacter(WCHAR character);
std::u16string foldName(std::u16string_view name);
bool sameName(std::u16string_view first, std::u16string_view second);

}  // namespace platform
