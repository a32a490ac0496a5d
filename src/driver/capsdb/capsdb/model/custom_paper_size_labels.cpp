/*
 * Builds the texts under which registered paper sizes appear, such as a name followed by "(210.0 x
 * 297.0 mm)", and puts them on the options of the paper size items. The language-dependent parts
 * are read first and kept by the caller, who hands them in again whenever the registrations
 * change.
 */
#include <windows.h>

#include <algorithm>

#include "foundation/text/decimal_text.h"
#include "foundation/text/strings.h"
#include "input/printer_info_accessor.h"
#include "model/custom_paper_sizes.h"
#include "model/item_table.h"
#include "model/pick_one_item.h"

namespace {

using Column = PaperSizeColumn;

// Where a column's item is missing, so is its unit: its lengths are those of the built-in A4 size.
unsigned readDecimals(const ItemTable& table, std::size_t column) {
    const bool isInch = column == Column::WidthInch || column == Column::LengthInch;
    CapsItem* item = table.find(paperSizeColumns[column]);
    // The fallbacks match the A4 numbers: 8266 with three decimals is 8.266 inches, and 2100 with
    // one decimal is 210 mm.
    if (!item)
        return isInch ? 3 : 1;
    // Needs a name of its own, since get_if returns a pointer into it.
    const ItemDetail detail = item->detail();
    const auto* limits = std::get_if<RangeLimits>(&detail.kindData);
    constexpr LONG mostDigits = 9;
    // A magnification outside 0 to 9 is pulled to the nearer end, so 12 gives 9.
    return limits ? std::clamp<LONG>(limits->magnification, 0, mostDigits) : isInch ? 2 : 1;
}

// 0x0401 and 0x0C01, Arabic for two countries, both leave 0x01.
bool isArabicUserInterface() {
    // The lower ten bits are the language, without its country.
    return (GetUserDefaultUILanguage() & 0x3FF) == 0x01;
}

}  // namespace

PaperSizeWording readPaperSizeWording(const ItemTable& table, const PrinterInfoAccessor& printer,
                                      const std::u16string& modelName) {
    PaperSizeWording wording{
        u" x ", printer.askComponent(paperSizeColumns[Column::Unit].c_str(), u"mm", modelName)};
    // An empty answer would leave the numbers without a unit.
    if (wording.millimetres.empty())
        wording.millimetres = u"mm";
    // A letter between two numbers would turn them round in a text that runs from right to left.
    const CapsItem* rightToLeft = table.find(u"rtl_language_support");
    if (rightToLeft && rightToLeft->currentValue() == u"on" && isArabicUserInterface())
        wording.separator = u" × ";
    return wording;
}

// Rows are indexed without a check, so each needs all the columns. The first row belongs to
// "custompapersize1"; items and options that aren't there are skipped.
void labelCustomPaperSizes(const ItemTable& table, const std::vector<WideStrings>& registrations,
                           const PaperSizeWording& wording) {
    unsigned decimals[Column::Count] = {};
    for (std::size_t i = Column::WidthInch; i < Column::Count; ++i)
        decimals[i] = readDecimals(table, i);

    const auto length = [&](const WideStrings& row, std::size_t column) {
        return formatDouble(parseInt(row[column]), decimals[column]);
    };
    const auto label = [&](const WideStrings& row) {
        const std::u16string size =
            row[Column::Unit] == u"inch"
                ? length(row, Column::WidthInch) + u"\"" + wording.separator +
                      length(row, Column::LengthInch) + u"\""
                : length(row, Column::WidthMm) + wording.separator + length(row, Column::LengthMm) +
                      u" " + wording.millimetres;
        return row[Column::Name] + u"(" + size + u")";
    };

    for (std::u16string_view itemName : paperSizeItems) {
        const auto* item = findItem<PickOneItem>(table, itemName);
        for (std::size_t i = 0; item && i < registrations.size(); ++i) {
            if (auto* option = item->findOption(u"custompapersize" + toWideNumber(i + 1)))
                option->setDisplayText(label(registrations[i]));
        }
    }
}
