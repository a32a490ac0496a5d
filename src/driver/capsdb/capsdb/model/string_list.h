// Writes what foundation/capabilities/table_values.h reads.
#pragma once

#include "foundation/system/basic_types.h"

// Each row brings its own closing semicolon, so rows can be appended directly.
std::u16string writeStringListRow(const WideStrings& row);
std::u16string writeStringList(const std::vector<WideStrings>& rows);
