#pragma once

#include <windef.h>

#include <vector>

namespace platform {

// Empty for a file that can't be read, and for one that is too large for a picture or a film.
std::vector<BYTE> readWholeFile(LPCWSTR path);

}  // namespace platform
