// Patterns of file names.
#pragma once

#include <string_view>

namespace platform {

// "*" for any text, "?" for one character; letters without regard to case. "*.*" takes names
// without a dot too.
bool matchesPattern(std::u16string_view name, std::u16string_view pattern);

}  // namespace platform
