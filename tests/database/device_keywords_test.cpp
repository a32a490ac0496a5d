/*
 * Checks the functions that turn a device's numbers, bitmaps and names into the keywords used for
 * media types, trays, memory and paper sizes. They are plain functions without shared state, so
 * each check stands alone. An input that fits nothing gives an empty keyword or list.
 */
#include "database/device/device_keywords.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr DWORD extendedBit = 8388608;
constexpr DWORD customBit = 16777216;

// The slash is always there, so "/" means that neither a size nor an orientation was found.
std::u16string text(const PaperSizeKeyword& keyword) {
    return keyword.size + u"/" + keyword.orientation;
}

}  // namespace

TEST(DeviceKeywords, MediaTypesComeFromBitsBitmapsAndCodes) {
    Bytes bitmap(256);
    // Byte 1 holds the value 2, its second bit, which is bit 9 of the bitmap counted from 0. As an
    // extended type it is gray, as a custom one the tenth, +custom10.
    bitmap[0] = 3;  // two at once name nothing
    bitmap[1] = 2;
    EXPECT_EQ(deviceMediaTypeKeyword(1, {}, {}), u"plain");
    EXPECT_EQ(deviceMediaTypeKeyword(3, bitmap, bitmap), u"");
    EXPECT_EQ(deviceMediaTypeKeyword(extendedBit, bitmap, {}), u"gray");
    EXPECT_EQ(deviceMediaTypeKeyword(extendedBit, {}, {}), u"");
    EXPECT_EQ(deviceMediaTypeKeyword(customBit, {}, bitmap), u"+custom10");
    EXPECT_EQ(deviceMediaTypeKeywordWithoutCustom(customBit, {}), u"tbl_mediatype_customcurrent");
    // Two codes may share a keyword.
    EXPECT_EQ(mediaTypeFromCode(8) + mediaTypeFromCode(16), u"tabstocktabstock");
    EXPECT_EQ(mediaTypeFromCode(299) + mediaTypeFromCode(300), u"+custom200");
}

TEST(DeviceKeywords, ATrayMayHaveSeveral) {
    EXPECT_THAT(trayKeywordsFromCode(1), ElementsAre(u"bypasstray", u"paperfeedtray"));
    EXPECT_THAT(trayKeywordsFromDeviceName("Tray 3 (LCT)"), ElementsAre(u"tray3", u"tray3lct"));
    EXPECT_THAT(trayKeywordsFromDeviceName("tray 3 (lct)"), IsEmpty());
}

TEST(DeviceKeywords, MemoryIsRoundedUpToWhatModelsOffer) {
    // 193 goes up to 196, while 5000 is more than the largest size and falls back to 4096. Zero
    // gives no keyword.
    for (const auto& [size, keyword] : {std::pair<DWORD, const WCHAR*>{0, u""},
                                        {100, u"128mb"},
                                        {193, u"196mb"},
                                        {4096, u"4096mb"},
                                        {5000, u"4096mb"}})
        EXPECT_EQ(memorySizeKeyword(size), keyword) << size;
}

TEST(DeviceKeywords, PaperIsFoundByItsSize) {
    constexpr DWORD unknown = 0xFFFFFFFE;
    EXPECT_EQ(text(paperSizeFromCode(9)), u"a4/sef");
    EXPECT_EQ(text(paperSizeFromCode(2)), u"custompapersize/");

    EXPECT_EQ(text(paperSizeFromMillimetres(0, 297, 210)), u"a4/sef");
    EXPECT_EQ(text(paperSizeFromMillimetres(0, 210, 297)), u"a4/lef");
    // A side may be 1 mm short of the 297 of A4, but 1 mm too long finds nothing.
    EXPECT_EQ(text(paperSizeFromMillimetres(0, 296, 210)), u"a4/sef");
    EXPECT_EQ(text(paperSizeFromMillimetres(0, 298, 210)), u"/");
    EXPECT_EQ(text(paperSizeFromMillimetres(0, 0xFFFFFFFF, 297)), u"a3roll/sef");
    EXPECT_EQ(text(paperSizeFromMillimetres(0x100, 1, 1)), u"custompapersize/");

    EXPECT_EQ(text(paperSizeFromMediaDimensions(0, 4, 297000, 210000, 0)), u"a4/sef");
    EXPECT_EQ(text(paperSizeFromMediaDimensions(0, 4, unknown, 297000, 0)), u"a3roll/sef");
    EXPECT_EQ(text(paperSizeFromMediaDimensions(0, 3, unknown, unknown, 2)), u"/");
    // Unit 3 counts ten-thousandths of an inch, so this is 14.02 by 8.5 inches. Whether that still
    // passes for legal depends on the last argument.
    EXPECT_EQ(text(paperSizeFromMediaDimensions(0, 3, 140200, 85000, 2)), u"legal/sef");
    EXPECT_EQ(text(paperSizeFromMediaDimensions(0, 3, 140200, 85000, 0)), u"/");
    EXPECT_EQ(text(paperSizeFromMediaDimensions(0, 5, 297000, 210000, 2)), u"/");
}

TEST(DeviceKeywords, TextsAreReadInTheirCharacterSet) {
    EXPECT_EQ(decodeDeviceText("\xC3\xA9", charsetIndexFromMib(106)), u"é");
    EXPECT_EQ(decodeDeviceText("\x83\x65", charsetIndexFromMib(2024)), u"テ");
    // 3 is US-ASCII, yet a byte above 127 still gives a character.
    EXPECT_EQ(decodeDeviceText("\xE9", charsetIndexFromMib(3)), u"é");
}
