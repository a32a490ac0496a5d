#include "model/table_item.h"

#include <algorithm>

#include "foundation/capabilities/table_values.h"
#include "foundation/text/strings.h"
#include "input/byte_stream.h"
#include "model/item_table.h"
#include "model/string_list.h"

void TableDefinition::serialize(ByteStream& stream) const {
    stream.writeU32(minRows);
    stream.writeU32(maxRows);
    stream.writeU8(definitionFlag);
    serializeSelectors(stream, selectors);
}

std::vector<TableDefinition> upToRows(DWORD maxRows) {
    std::vector<TableDefinition> definitions;
    definitions.push_back({.maxRows = maxRows});
    return definitions;
}

bool TableItem::isValidRowCount(std::size_t rows) {
    // The last definition that isn't switched off decides.
    const auto definition = std::find_if(
        definitions_.rbegin(), definitions_.rend(),
        [](TableDefinition& candidate) { return !isSwitchedOff(candidate.selectors); });
    return definition != definitions_.rend() && definition->minRows <= rows &&
           rows <= definition->maxRows;
}

bool TableItem::setValueWithMode(std::u16string_view text, int mode) {
    std::vector<WideStrings> rows;
    if (!parseTableText(text, rows, columns_.size()))
        return false;
    if (mode == SetNow && !isValidRowCount(rows.size()))
        return false;
    storeRows(rows);
    return true;
}

void TableItem::storeRows(const std::vector<WideStrings>& rows) {
    std::u16string text = writeStringList(rows);
    // Tables are checked again when they are read: a text that is in use stays where it is.
    if (text != currentValue_)
        currentValue_ = std::move(text);
}

bool TableItem::setCurrentValue(std::u16string_view text, int mode) {
    if (locked_ || ((constrained_ || rule_) && mode != SetDeferred))
        return false;
    return setValueWithMode(text, mode);
}

bool TableItem::setDefault(std::u16string_view text) {
    std::vector<WideStrings> rows;
    if (!parseTableText(text, rows, columns_.size()) || !isValidRowCount(rows.size()))
        return false;
    defaultValue_ = writeStringList(rows);
    currentValue_ = defaultValue_;
    return true;
}

std::vector<DataItem> TableItem::dataItems() const {
    const std::u16string& value = currentValue();
    return {{-1, u"string", static_cast<LONG>(value.size() + 1), value}};
}

ItemDetail TableItem::detail() {
    ItemDetail detail = CapsItem::detail();
    detail.kindName = familyName();
    if (const TableDefinition* definition = firstInUse(definitions_))
        detail.kindData = TableLimits{definition->minRows, definition->maxRows,
                                      writeStringListRow(columns_), definition->definitionFlag};
    return detail;
}

void TableItem::serialize(ByteStream& stream) const {
    stream.writeWString(u"table");
    writeCommonItemRecord(stream);
    stream.writeU32(static_cast<DWORD>(columns_.size()));
    for (const std::u16string& column : columns_)
        stream.writeWString(column);
    stream.writeU32(static_cast<DWORD>(definitions_.size()));
    for (const TableDefinition& definition : definitions_)
        definition.serialize(stream);
}

DWORD readRowLimit(const ItemTable& table, std::u16string_view itemName, DWORD withoutItem) {
    const CapsItem* item = table.find(itemName);
    return item ? static_cast<DWORD>(std::clamp<LONG>(parseInt(item->currentValue()), 0,
                                                      static_cast<LONG>(largestRowCount)))
                : withoutItem;
}

bool parseTableText(std::u16string_view text, std::vector<WideStrings>& rows,
                    std::size_t columnCount) {
    std::vector<WideStrings> parsed = parseTableValue(text);
    if (!std::all_of(parsed.begin(), parsed.end(),
                     [columnCount](const auto& row) { return row.size() == columnCount; }))
        return false;
    rows = std::move(parsed);
    return true;
}

bool checkTableTextAgainstLimits(std::u16string_view text, const TableLimits& limits) {
    std::vector<WideStrings> rows;
    return parseTableText(text, rows, parseTableRow(limits.columns).size()) &&
           limits.minRows <= rows.size() && rows.size() <= limits.maxRows;
}
