// "custompapersize_setting": the paper sizes that the user named, one row for each that the model
// can keep, and the texts under which the paper size items offer them.
#pragma once

#include <memory>

#include "foundation/system/basic_types.h"

class CapsItem;
class ItemTable;
class PrinterInfoAccessor;

// The columns of a registration. Lengths are whole numbers in the units of the items that the
// columns are named after.
struct PaperSizeColumn {
    enum : std::size_t { Name, Unit, WidthInch, LengthInch, WidthMm, LengthMm, Count };
};
extern const WideStrings paperSizeColumns;

// The items whose options may be custom paper sizes.
inline constexpr std::u16string_view paperSizeItems[] = {
    u"documentsize", u"printsize", u"papersettings_papersize", u"perfectbinding_printsize",
    u"perfectbinding_cutpos_finishing_size"};

// Null for a model that doesn't say how many sizes it keeps.
std::unique_ptr<CapsItem> createCustomPaperSizeItem(ItemTable& table,
                                                    const PrinterInfoAccessor& printer,
                                                    const std::u16string& modelName);
// Adds registrations when the model now keeps more of them than when the item was made.
void growCustomPaperSizeItem(const ItemTable& table, const PrinterInfoAccessor& printer,
                             const std::u16string& modelName);

// What a size's text takes from the user's language.
struct PaperSizeWording {
    std::u16string separator;
    std::u16string millimetres;
};
PaperSizeWording readPaperSizeWording(const ItemTable& table, const PrinterInfoAccessor& printer,
                                      const std::u16string& modelName);
void labelCustomPaperSizes(const ItemTable& table, const std::vector<WideStrings>& registrations,
                           const PaperSizeWording& wording);
