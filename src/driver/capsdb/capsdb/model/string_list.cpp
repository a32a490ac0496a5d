/*
 * Writes rows of cells as table text: the cells a and b become "a:b;".
 */
#include "model/string_list.h"

#include "foundation/capabilities/table_values.h"
#include "foundation/text/strings.h"

std::u16string writeStringListRow(const WideStrings& row) {
    WideStrings cells = row;
    // Escaped in a copy, before the real separators are added.
    escapeTableRow(cells);
    return joinStrings(cells, u":") + u";";
}

std::u16string writeStringList(const std::vector<WideStrings>& rows) {
    std::u16string text;
    for (const WideStrings& row : rows)
        text += writeStringListRow(row);
    return text;
}
