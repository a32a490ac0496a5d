/*
 * Keeps the registered paper sizes as a table value and the option texts of the paper size items
 * in step with it. A new item gets default rows from start; grow lays the known rows over a longer
 * set of defaults. Both end in setValueWithMode, which parses, repairs, labels and stores. The
 * labels live in other items of the same table, so putting back the opened value has to write them
 * again.
 */
#include "model/custom_paper_sizes.h"

#include <algorithm>
#include <iterator>

#include "foundation/text/strings.h"
#include "input/printer_info_accessor.h"
#include "model/item_table.h"
#include "model/range_item.h"
#include "model/string_list.h"
#include "model/table_item.h"

// The order must be that of PaperSizeColumn, whose values index this list.
const WideStrings paperSizeColumns = {
    u"custompapersize_name_register",       u"custompapersize_unit_register",
    u"custompapersize_width_inch_register", u"custompapersize_length_inch_register",
    u"custompapersize_width_mm_register",   u"custompapersize_length_mm_register"};

namespace {

using Column = PaperSizeColumn;

constexpr std::u16string_view itemName = u"custompapersize_setting";
constexpr std::u16string_view countName = u"custompapersize_maxentries";

// The unit and the lengths of A4, in the columns' order.
constexpr const char16_t* a4Size[] = {u"mm", u"8266", u"11690", u"2100", u"2970"};

class CustomPaperSizeItem : public TableItem {
public:
    // The size items should be in the table and have their values by now, since the default size
    // is taken from them here.
    CustomPaperSizeItem(const ItemTable& table, DWORD count);

    // To be called once after construction, which leaves the item without default rows.
    void start(const PrinterInfoAccessor& printer, const std::u16string& modelName);
    void grow(DWORD count, const PrinterInfoAccessor& printer, const std::u16string& modelName);

    // Bad rows are repaired and bad texts are ignored; neither is an error.
    bool setValueWithMode(std::u16string_view text, int mode) override;
    // Keeps the number of registrations.
    bool setDefault(std::u16string_view text) override;
    void restoreOpenedValue() override;

private:
    // Doesn't report a failed parse; the caller gets the rows that were read, perhaps none.
    std::vector<WideStrings> readRows(std::u16string_view text) const;
    std::vector<WideStrings> makeDefaultRows(DWORD count, const PrinterInfoAccessor& printer,
                                             const std::u16string& modelName) const;
    void useDefaultRows(const std::vector<WideStrings>& rows, const PrinterInfoAccessor& printer,
                        const std::u16string& modelName);
    void repairSizes(std::vector<WideStrings>& rows) const;

    // Used for as long as the item lives, so the table must outlive it.
    const ItemTable& table_;
    // The limit at construction. Growing leaves it alone, so each later count is compared with
    // this one.
    const DWORD firstCount_;
    // The five cells from Unit to LengthMm, without the name, so its first cell goes to column
    // Unit.
    WideStrings defaultSize_;
    PaperSizeWording wording_;
    // The text last given to setDefault, uncut, so that rows beyond the present limit can come
    // back when the item grows.
    std::u16string givenDefault_;
};

CustomPaperSizeItem::CustomPaperSizeItem(const ItemTable& table, DWORD count)
    : TableItem({.name = std::u16string(itemName), .category = u"feature", .priority = 0},
                paperSizeColumns, upToRows(count)),
      table_(table),
      firstCount_(count) {
    for (std::size_t i = 0; i < std::size(a4Size); ++i) {
        const CapsItem* item = table.find(paperSizeColumns[Column::Unit + i]);
        // Decided for each cell alone: a missing or empty item takes only its own A4 number.
        const bool hasValue = item && !item->currentValue().empty();
        defaultSize_.push_back(hasValue ? item->currentValue() : a4Size[i]);
    }
}

void CustomPaperSizeItem::start(const PrinterInfoAccessor& printer,
                                const std::u16string& modelName) {
    useDefaultRows(makeDefaultRows(firstCount_, printer, modelName), printer, modelName);
}

// With a limit that goes from 10 to 20, rows 11 to 20 are new defaults unless the given default
// has them. The result becomes the default as well as the current value.
void CustomPaperSizeItem::grow(DWORD count, const PrinterInfoAccessor& printer,
                               const std::u16string& modelName) {
    if (count <= firstCount_)
        return;
    // Comes before the rows are set, because SetNow checks their number.
    setDefinitions(upToRows(count));
    std::vector<WideStrings> rows = makeDefaultRows(count, printer, modelName);
    // What the user has now wins over the default that was given.
    for (const std::u16string& text : {givenDefault_, currentValue_}) {
        std::vector<WideStrings> known = readRows(text);
        // Cuts what exceeds the new limit; moving more would write past the end of rows.
        known.resize(std::min(known.size(), rows.size()));
        std::ranges::move(known, rows.begin());
    }
    useDefaultRows(rows, printer, modelName);
}

std::vector<WideStrings> CustomPaperSizeItem::readRows(std::u16string_view text) const {
    std::vector<WideStrings> rows;
    parseTableText(text, rows, Column::Count);
    return rows;
}

// Without a translated name or size items, the first row is "Custom Paper Size1", mm, 8266, 11690,
// 2100, 2970.
std::vector<WideStrings> CustomPaperSizeItem::makeDefaultRows(
    DWORD count, const PrinterInfoAccessor& printer, const std::u16string& modelName) const {
    std::u16string name =
        printer.askComponent(u"papersettings_papersize", u"userdefinedsize", modelName);
    if (name.empty())
        name = u"Custom Paper Size";
    std::vector<WideStrings> rows;
    rows.reserve(count);
    for (DWORD i = 1; i <= count; ++i) {
        rows.push_back({name + toWideNumber(i)});
        rows.back().insert(rows.back().end(), defaultSize_.begin(), defaultSize_.end());
    }
    return rows;
}

void CustomPaperSizeItem::useDefaultRows(const std::vector<WideStrings>& rows,
                                         const PrinterInfoAccessor& printer,
                                         const std::u16string& modelName) {
    // Has to be read before the value is set, which writes the labels with it.
    wording_ = readPaperSizeWording(table_, printer, modelName);
    defaultValue_ = writeStringList(rows);
    setValueWithMode(defaultValue_, SetNow);
}

// Of the modes, only SetNow checks the number of rows; a wrong number leaves value and labels as
// they were.
bool CustomPaperSizeItem::setValueWithMode(std::u16string_view text, int mode) {
    std::vector<WideStrings> rows;
    if (!parseTableText(text, rows, Column::Count) ||
        (mode == SetNow && !isValidRowCount(rows.size())))
        return true;
    repairSizes(rows);
    labelCustomPaperSizes(table_, rows, wording_);
    storeRows(rows);
    return true;
}

// A size that the model can never take becomes the default one; its name stays.
void CustomPaperSizeItem::repairSizes(std::vector<WideStrings>& rows) const {
    // The entries for Name and Unit stay null and aren't used. If one of the four length items is
    // missing, no row is repaired.
    RangeItem* lengths[Column::Count] = {};
    for (std::size_t i = Column::WidthInch; i < Column::Count; ++i) {
        lengths[i] = findItem<RangeItem>(table_, paperSizeColumns[i]);
        if (!lengths[i])
            return;
    }
    for (WideStrings& row : rows) {
        // Only the two lengths in the row's own unit are checked, and the length column must
        // directly follow its width.
        const std::size_t width = row[Column::Unit] == u"mm" ? Column::WidthMm : Column::WidthInch;
        const std::size_t length = width + 1;
        // The copy replaces the unit and the lengths in both units, so an inch row with a bad
        // width can turn into a millimetre row.
        if (!lengths[width]->isKnownValue(row[width]) ||
            !lengths[length]->isKnownValue(row[length]))
            std::ranges::copy(defaultSize_, row.begin() + Column::Unit);
    }
}

// Three given rows over ten defaults replace the first three and leave the other seven; surplus
// rows are cut. The current value is replaced too.
bool CustomPaperSizeItem::setDefault(std::u16string_view text) {
    std::vector<WideStrings> given;
    if (!parseTableText(text, given, Column::Count))
        return false;
    givenDefault_ = text;
    std::vector<WideStrings> rows = readRows(defaultValue_);
    given.resize(std::min(given.size(), rows.size()));
    std::ranges::move(given, rows.begin());
    if (!isValidRowCount(rows.size()))
        return false;
    defaultValue_ = writeStringList(rows);
    return setValueWithMode(defaultValue_, SetNow);
}

void CustomPaperSizeItem::restoreOpenedValue() {
    if (currentValue_ == openedValue_)
        return;
    // Must run first, since the labels are made from the restored value.
    TableItem::restoreOpenedValue();
    labelCustomPaperSizes(table_, readRows(currentValue_), wording_);
}

}  // namespace

std::unique_ptr<CapsItem> createCustomPaperSizeItem(ItemTable& table,
                                                    const PrinterInfoAccessor& printer,
                                                    const std::u16string& modelName) {
    // The item isn't put into the table here; that is left to the caller.
    if (!table.find(countName))
        return nullptr;
    auto item = std::make_unique<CustomPaperSizeItem>(table, readRowLimit(table, countName, 0));
    item->start(printer, modelName);
    return item;
}

void growCustomPaperSizeItem(const ItemTable& table, const PrinterInfoAccessor& printer,
                             const std::u16string& modelName) {
    if (auto* item = findItem<CustomPaperSizeItem>(table, itemName))
        item->grow(readRowLimit(table, countName, 0), printer, modelName);
}
