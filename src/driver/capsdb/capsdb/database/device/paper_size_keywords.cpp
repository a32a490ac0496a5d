#include <algorithm>
#include <iterator>

#include "database/device/device_keywords.h"
#include "database/device/paper_size_tables.h"

namespace {

constexpr DWORD customSizeFlag = 0x100;
constexpr DWORD unknownMillimetres = 0xFFFFFFFF;
constexpr DWORD unknownDimension = 0xFFFFFFFE;
constexpr std::u16string_view customSize = u"custompapersize";

PaperSizeKeyword makeKeyword(std::u16string_view size, std::u16string_view orientation) {
    return {std::u16string(size), std::u16string(orientation)};
}

// The first size that fits, laid either way.
template <class Fits>
PaperSizeKeyword findSize(std::span<const PaperSizeRow> table, PaperDimensions PaperSizeRow::*unit,
                          DWORD feed, DWORD cross, Fits fits) {
    for (const PaperSizeRow& row : table) {
        const auto& [width, length] = row.*unit;
        if ((fits(cross, width) && fits(feed, length)) ||
            (fits(cross, length) && fits(feed, width)))
            return makeKeyword(row.keyword, feed > cross ? shortEdgeFeed : longEdgeFeed);
    }
    return {};
}

template <class Fits>
PaperSizeKeyword findRoll(DWORD PaperRollRow::*unit, Fits fits) {
    const auto* roll = std::ranges::find_if(paperRollTable, fits, unit);
    return roll == std::end(paperRollTable) ? PaperSizeKeyword()
                                            : makeKeyword(roll->keyword, shortEdgeFeed);
}

PaperSizeKeyword findDimensions(PaperDimensions PaperSizeRow::*unit, DWORD PaperRollRow::*rollUnit,
                                DWORD feed, DWORD cross, bool rounded) {
    if (feed == unknownDimension)
        return findRoll(rollUnit, [=](DWORD width) { return width == cross; });
    PaperSizeKeyword found = findSize(paperSizeTable, unit, feed, cross, std::equal_to());
    if (found.size.empty() && rounded)
        found = findSize(roundedPaperSizeTable, unit, feed, cross, std::equal_to());
    return found;
}

}  // namespace

PaperSizeKeyword paperSizeFromCode(DWORD code) {
    const auto* row = std::ranges::find(paperCodeTable, code, &PaperCodeRow::code);
    return row == std::end(paperCodeTable) ? PaperSizeKeyword()
                                           : makeKeyword(row->keyword, row->orientation);
}

PaperSizeKeyword paperSizeFromMillimetres(DWORD flags, DWORD feed, DWORD cross) {
    if (flags & customSizeFlag)
        return makeKeyword(customSize, {});
    if (cross == unknownMillimetres)
        return {};
    // One millimetre more or less, in tenths.
    if (feed == unknownMillimetres)
        return findRoll(&PaperRollRow::tenthMillimetres, [=](DWORD width) {
            return cross * 10 > width - 10 && cross * 10 < width + 10;
        });
    return findSize(
        paperSizeTable, &PaperSizeRow::tenthMillimetres, feed * 10, cross * 10,
        [](DWORD reported, DWORD size) { return reported >= size - 10 && reported < size + 10; });
}

PaperSizeKeyword paperSizeFromMediaDimensions(DWORD flags, DWORD unit, DWORD feed, DWORD cross,
                                              DWORD fallbackMode) {
    constexpr DWORD tenThousandthInches = 3;
    constexpr DWORD micrometres = 4;
    if (flags & customSizeFlag)
        return makeKeyword(customSize, {});
    if (cross == unknownDimension)
        return {};
    const bool rounded = fallbackMode == 2;
    if (unit == micrometres)
        return findDimensions(&PaperSizeRow::micrometres, &PaperRollRow::micrometres, feed, cross,
                              rounded);
    if (unit == tenThousandthInches)
        return findDimensions(&PaperSizeRow::tenThousandthInches,
                              &PaperRollRow::tenThousandthInches, feed, cross, rounded);
    return {};
}
