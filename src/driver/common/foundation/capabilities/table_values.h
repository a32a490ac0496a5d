// The text in which a list of rows travels as one value: "a:b;c:d;" holds two rows of two cells.
// Inside a cell ":" is written "\c", ";" is "\r" and a backslash is doubled.
#pragma once

#include "foundation/system/basic_types.h"

std::u16string escapeTableCell(std::u16string_view text);
std::u16string unescapeTableCell(std::u16string_view text);
void escapeTableRow(WideStrings& cells);
void unescapeTableRow(WideStrings& cells);

// At least one cell. What follows the last ";" is no part of the row.
WideStrings parseTableRow(std::u16string_view text);
std::vector<WideStrings> parseTableValue(std::u16string_view text);
