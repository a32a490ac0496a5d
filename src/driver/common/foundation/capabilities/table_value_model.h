#pragma once

#include <set>

#include "foundation/system/basic_types.h"

// One table value while it is edited. Its first column holds the rows' keys. Every cell that is
// given or returned is plain text; a refusal leaves the rows as they were.
class TableValueModel {
public:
    static constexpr WORD noRow = 0xFFFF;

    TableValueModel(WideStrings columns, DWORD maxRows, DWORD minRows)
        : columns_(std::move(columns)), maxRows_(maxRows), minRows_(minRows) {}

    // The column's cells are page ranges, and no two rows may share a page.
    void addValueRangeColumn(const std::u16string& name) { valueRangeColumns_.insert(name); }

    // Takes the rows as they come, whatever their number and keys; a row of the wrong width empties
    // the table.
    void setText(std::u16string_view text);
    std::u16string toText() const;

    std::vector<WideStrings> rows() const;
    WideStrings rowByKey(std::u16string_view key) const;
    WORD indexOfKey(std::u16string_view key) const;
    // `collapseRepeats` leaves out a value that equals the one before it.
    WideStrings columnValues(std::u16string_view column, bool collapseRepeats) const;

    WORD addRow(const WideStrings& cells);
    // `changeKey` gives the row the key of its new first cell; otherwise it answers to the old one.
    WORD modifyRow(std::u16string_view oldKey, const WideStrings& cells, bool changeKey);
    WORD modifyRow(const WideStrings& cells);
    // True also when no row has the key.
    bool deleteRow(std::u16string_view key);
    bool deleteAll();
    bool validateValueRanges() const;

    void sortRows();
    void sortRowsAsValue();
    // Rows without a page come last.
    void sortRowsAsRange();

private:
    // Both escaped, as they stand in the text.
    struct TableRow {
        std::u16string key;
        WideStrings cells;
        auto operator<=>(const TableRow&) const = default;
    };

    std::size_t findRow(std::u16string_view key) const;
    template <class Rank>
    void sortRowsBy(Rank rank);

    WideStrings columns_;
    std::set<std::u16string> valueRangeColumns_;
    std::vector<TableRow> rows_;
    DWORD maxRows_;
    DWORD minRows_;
};
