#pragma once

#include "model/caps_item.h"

struct TableDefinition {
    void serialize(ByteStream& stream) const;

    DWORD minRows = 0;
    DWORD maxRows = 0;
    bool definitionFlag = false;
    ItemSelectors selectors = {};  // an active one switches the definition off
};

// A definition that always holds.
std::vector<TableDefinition> upToRows(DWORD maxRows);

// Rows of texts, kept as one table value. Such items are made after a model was loaded; stored
// models can't hold them.
class TableItem : public CapsItem {
public:
    TableItem(ItemData data, WideStrings columns, std::vector<TableDefinition> definitions)
        : CapsItem(std::move(data)),
          columns_(std::move(columns)),
          definitions_(std::move(definitions)) {}

    const WideStrings& columns() const { return columns_; }
    bool isValidRowCount(std::size_t rows);
    // Only SetNow tests the number of rows.
    virtual bool setValueWithMode(std::u16string_view text, int mode);

    std::u16string_view familyName() const override { return u"table"; }
    bool setCurrentValue(std::u16string_view text, int mode) override;
    bool setDefault(std::u16string_view text) override;
    std::u16string dataValue(LONG) const override { return currentValue_; }
    std::vector<DataItem> dataItems() const override;
    ItemDetail detail() override;
    bool valueChoices(std::u16string&, WideStrings&) const override { return false; }
    void serialize(ByteStream& stream) const override;

protected:
    void storeRows(const std::vector<WideStrings>& rows);
    void setDefinitions(std::vector<TableDefinition> definitions) {
        definitions_ = std::move(definitions);
    }

private:
    WideStrings columns_;
    std::vector<TableDefinition> definitions_;
};

// More rows than the user interface can edit are never allowed.
constexpr DWORD largestRowCount = 0xFFFE;
// The number of rows that a model allows by the value of an item.
DWORD readRowLimit(const ItemTable& table, std::u16string_view itemName, DWORD withoutItem);

// False, with `rows` unchanged, when a row has another number of fields.
bool parseTableText(std::u16string_view text, std::vector<WideStrings>& rows,
                    std::size_t columnCount);
bool checkTableTextAgainstLimits(std::u16string_view text, const TableLimits& limits);
