#include "foundation/capabilities/table_values.h"

#include "foundation/text/strings.h"

std::u16string escapeTableCell(std::u16string_view text) {
    std::u16string escaped;
    escaped.reserve(text.size());
    for (const WCHAR unit : text) {
        if (unit == u':')
            escaped += u"\\c";
        else if (unit == u';')
            escaped += u"\\r";
        else if (unit == u'\\')
            escaped += u"\\\\";
        else
            escaped += unit;
    }
    return escaped;
}

std::u16string unescapeTableCell(std::u16string_view text) {
    std::u16string plain;
    plain.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != u'\\') {
            plain += text[i];
        } else if (++i < text.size()) {
            if (text[i] == u'\\')
                plain += u'\\';
            else if (text[i] == u'c')
                plain += u':';
            else if (text[i] == u'r')
                plain += u';';
        }
    }
    return plain;
}

void escapeTableRow(WideStrings& cells) {
    for (std::u16string& cell : cells)
        cell = escapeTableCell(cell);
}

void unescapeTableRow(WideStrings& cells) {
    for (std::u16string& cell : cells)
        cell = unescapeTableCell(cell);
}

WideStrings parseTableRow(std::u16string_view text) {
    WideStrings cells = splitString(text.substr(0, text.rfind(u';')), u":");
    unescapeTableRow(cells);
    return cells;
}

std::vector<WideStrings> parseTableValue(std::u16string_view text) {
    std::vector<WideStrings> rows;
    for (const std::u16string& row : splitString(text, u";", true))
        rows.push_back(parseTableRow(row));
    return rows;
}
