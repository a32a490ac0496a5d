// The few types that nearly every file passes around.
#pragma once

#include <windef.h>

#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<BYTE>;
using WideStrings = std::vector<std::u16string>;
