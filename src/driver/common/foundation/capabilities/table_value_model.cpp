#include "foundation/capabilities/table_value_model.h"

#include <algorithm>

#include "foundation/capabilities/page_ranges.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"

void TableValueModel::setText(std::u16string_view text) {
    rows_.clear();
    for (const std::u16string& row : splitString(text, u";", true)) {
        WideStrings cells = splitString(row, u":");
        if (cells.size() != columns_.size()) {
            rows_.clear();
            return;
        }
        std::u16string key = cells.front();
        rows_.push_back({std::move(key), std::move(cells)});
    }
}

std::u16string TableValueModel::toText() const {
    std::u16string text;
    for (const TableRow& row : rows_) {
        for (const std::u16string& cell : row.cells)
            text.append(cell).push_back(u':');
        text.back() = u';';
    }
    return text;
}

std::vector<WideStrings> TableValueModel::rows() const {
    std::vector<WideStrings> plain;
    plain.reserve(rows_.size());
    for (const TableRow& row : rows_)
        unescapeTableRow(plain.emplace_back(row.cells));
    return plain;
}

std::size_t TableValueModel::findRow(std::u16string_view key) const {
    const std::u16string escaped = escapeTableCell(key);
    return std::find_if(rows_.begin(), rows_.end(),
                        [&](const TableRow& row) { return row.key == escaped; }) -
           rows_.begin();
}

WideStrings TableValueModel::rowByKey(std::u16string_view key) const {
    const std::size_t index = findRow(key);
    if (index == rows_.size())
        return {};
    WideStrings cells = rows_[index].cells;
    unescapeTableRow(cells);
    return cells;
}

WORD TableValueModel::indexOfKey(std::u16string_view key) const {
    const std::size_t index = findRow(key);
    return index < rows_.size() && index < noRow ? static_cast<WORD>(index) : noRow;
}

WideStrings TableValueModel::columnValues(std::u16string_view column, bool collapseRepeats) const {
    WideStrings values;
    const auto index = std::find(columns_.begin(), columns_.end(), column) - columns_.begin();
    if (static_cast<std::size_t>(index) == columns_.size())
        return values;
    for (const TableRow& row : rows_) {
        std::u16string value = unescapeTableCell(row.cells[index]);
        if (!collapseRepeats || values.empty() || values.back() != value)
            values.push_back(std::move(value));
    }
    return values;
}

WORD TableValueModel::addRow(const WideStrings& cells) {
    if (rows_.size() >= maxRows_ || rows_.size() >= noRow || cells.size() != columns_.size() ||
        cells.front().empty() || findRow(cells.front()) != rows_.size())
        return noRow;
    TableRow row{escapeTableCell(cells.front()), cells};
    escapeTableRow(row.cells);
    rows_.push_back(std::move(row));
    if (!validateValueRanges()) {
        rows_.pop_back();
        return noRow;
    }
    return static_cast<WORD>(rows_.size() - 1);
}

WORD TableValueModel::modifyRow(std::u16string_view oldKey, const WideStrings& cells,
                                bool changeKey) {
    if (cells.size() != columns_.size() || oldKey.empty() || cells.front().empty())
        return noRow;
    const WORD target = indexOfKey(oldKey);
    const std::size_t rival = findRow(cells.front());
    if (target == noRow || (rival != rows_.size() && rival != target))
        return noRow;
    TableRow changed{changeKey ? escapeTableCell(cells.front()) : rows_[target].key, cells};
    escapeTableRow(changed.cells);
    std::swap(rows_[target], changed);
    if (!validateValueRanges()) {
        std::swap(rows_[target], changed);
        return noRow;
    }
    return target;
}

WORD TableValueModel::modifyRow(const WideStrings& cells) {
    return cells.empty() ? noRow : modifyRow(cells.front(), cells, false);
}

bool TableValueModel::deleteRow(std::u16string_view key) {
    if (rows_.size() <= minRows_ || key.empty())
        return false;
    const std::size_t index = findRow(key);
    if (index != rows_.size())
        rows_.erase(rows_.begin() + index);
    return true;
}

bool TableValueModel::deleteAll() {
    if (minRows_ != 0)
        return false;
    rows_.clear();
    return true;
}

bool TableValueModel::validateValueRanges() const {
    for (const std::u16string& column : valueRangeColumns_) {
        PageRangeSet taken;
        // Rows that follow one another may name the same pages.
        for (const std::u16string& value : columnValues(column, true)) {
            const PageRangeSet pages(value);
            if (taken.overlaps(pages))
                return false;
            taken.unite(pages);
        }
    }
    return true;
}

// Reads each key once, not at every comparison.
template <class Rank>
void TableValueModel::sortRowsBy(Rank rank) {
    std::vector<std::pair<decltype(rank(rows_.front().key)), std::size_t>> order;
    order.reserve(rows_.size());
    for (std::size_t i = 0; i < rows_.size(); ++i)
        order.emplace_back(rank(rows_[i].key), i);
    std::sort(order.begin(), order.end());
    std::vector<TableRow> sorted;
    sorted.reserve(rows_.size());
    for (const auto& [value, index] : order)
        sorted.push_back(std::move(rows_[index]));
    rows_ = std::move(sorted);
}

void TableValueModel::sortRows() {
    std::stable_sort(rows_.begin(), rows_.end());
}

void TableValueModel::sortRowsAsValue() {
    sortRowsBy([](const std::u16string& key) { return parseDouble(key, 0); });
}

void TableValueModel::sortRowsAsRange() {
    sortRowsBy([](const std::u16string& key) {
        const PageRangeSet pages(key);
        return pages.empty() ? PageRangeSet::highestPage + 1 : pages.ranges().front().from;
    });
}
