// The private DEVMODE of the six former generations, field by field.
#pragma once

#include <array>

#include "devmode/legacy/legacy_fields.h"

// Also the number of columns in the table below. The index runs from 0 for the oldest generation,
// of 2992 bytes, to 5 for the newest, of 4128. A further generation needs an offset in every row,
// since one left out would be initialised to zero and read as offset 0 instead of `no`.
inline constexpr std::size_t legacyGenerations = 6;
// Can't be mistaken for an offset, as the largest block has 4128 bytes. Zero wouldn't do, because
// "dm" really starts there.
inline constexpr WORD no = 0xFFFF;

// One row describes a field in all generations at once, and makeLegacyLayout cuts one column out
// of the rows to get a layout. The element size is shared by all columns, and the count by all but
// the first, so a length that changed in a later generation can't be expressed here.
struct LegacyDevmodeField {
    // The key by which a field is found again in another layout, so it must be unique in the
    // table. Members of a nested structure have a dotted name, such as mdmWaterMark.sAngle, and
    // are copied one by one.
    std::u16string_view name;
    // In bytes. A structure carried over whole counts as one element, such as the 220 bytes of
    // "dm"; texts have 2, the size of a UTF-16 unit.
    WORD elementSize;
    // Elements, not bytes: mdmUserID has 14 of 2 bytes and so takes 28.
    WORD count;
    // Counted in bytes from the start of the whole DEVMODEW, public part included, so private
    // fields lie above 220.
    WORD offsets[legacyGenerations];  // oldest first; `no` where a generation lacks the field
    // Zero means that the oldest generation holds `count` as well.
    WORD firstCount = 0;  // what the oldest generation holds, when that is another number
};

// Each column is a fixed format that stored documents rely on, so no offset may move. Columns
// differ by what was inserted ahead of a field: mdmModelName takes 128 * 2 = 256 bytes in the
// third, which moves mdmUserID from 2310 to 2566, and the fourth has one more word before its
// check word, which moves all private fields by 4. mdmExtend starts 4 bytes before the end of its
// block, as 4124 in 4128. Bytes that no row names, such as those between mdmCustomMediaType and
// the next field, are left behind when an older block is migrated.
inline constexpr LegacyDevmodeField legacyDevmodeFields[] = {
    {u"dm", 220, 1, {0, 0, 0, 0, 0, 0}},
    {u"mdmSelectLanguage", 1, 1, {224, 224, 224, 228, 228, 228}},
    {u"mdmJobType", 1, 1, {225, 225, 225, 229, 229, 229}},
    {u"mdmRotated", 4, 1, {228, 228, 228, 232, 232, 232}},
    {u"mdmLayout", 2, 1, {232, 232, 232, 236, 236, 236}},
    {u"mdmLayoutDrawFrame", 4, 1, {236, 236, 236, 240, 240, 240}},
    {u"mdmLayoutPageOrder", 1, 1, {240, 240, 240, 244, 244, 244}},
    {u"mdmDuplexType", 1, 1, {241, 241, 241, 245, 245, 245}},
    {u"mdmNonReductionBooklet", 4, 1, {244, 244, 244, 248, 248, 248}},
    {u"mdmIgnoreApplicationCollate", 4, 1, {248, 248, 248, 252, 252, 252}},
    {u"mdmStaple", 1, 1, {252, 252, 252, 256, 256, 256}},
    {u"mdmPunch", 1, 1, {253, 253, 253, 257, 257, 257}},
    {u"mdmZFold", 1, 1, {254, 254, 254, 258, 258, 258}},
    {u"mdmSeparationSheet", 4, 1, {256, 256, 256, 260, 260, 260}},
    {u"mdmSeparationSheetPerCopies", 2, 1, {260, 260, 260, 264, 264, 264}},
    {u"mdmSrcPaperMM", 24, 1, {264, 264, 264, 268, 268, 268}},
    {u"mdmSrcPaperDot", 24, 1, {288, 288, 288, 292, 292, 292}},
    {u"mdmDstPaperSize", 2, 1, {312, 312, 312, 316, 316, 316}},
    {u"mdmDstPaperMM", 24, 1, {316, 316, 316, 320, 320, 320}},
    {u"mdmDstPaperDot", 24, 1, {340, 340, 340, 344, 344, 344}},
    {u"mdmPrintOn", 4, 1, {364, 364, 364, 368, 368, 368}},
    {u"mdmFitToPrintSize", 4, 1, {368, 368, 368, 372, 372, 372}},
    {u"mdmReverseOrder", 4, 1, {372, 372, 372, 376, 376, 376}},
    {u"mdmZoom", 4, 1, {376, 376, 376, 380, 380, 380}},
    {u"mdmZoomValue", 2, 1, {380, 380, 380, 384, 384, 384}},
    {u"mdmSubScreen", 1448, 1, {384, 384, 384, 388, 388, 388}},
    {u"mdmOutputTray", 2, 1, {1832, 1832, 1832, 1836, 1836, 1836}},
    {u"mdmCustomPaperUnit", 1, 1, {1834, 1834, 1834, 1838, 1838, 1838}},
    {u"mdmCustomPaperCM", 24, 1, {1836, 1836, 1836, 1840, 1840, 1840}},
    {u"mdmCustomPaperInch", 24, 1, {1860, 1860, 1860, 1864, 1864, 1864}},
    {u"mdmResolutionX", 2, 1, {1884, 1884, 1884, 1888, 1888, 1888}},
    {u"mdmResolutionY", 2, 1, {1886, 1886, 1886, 1890, 1890, 1890}},
    {u"mdmBitsPerDot", 1, 1, {1888, 1888, 1888, 1892, 1892, 1892}},
    {u"mdmGradation", 1, 1, {1889, 1889, 1889, 1893, 1893, 1893}},
    {u"mdmRenderingMode", 1, 1, {1890, 1890, 1890, 1894, 1894, 1894}},
    {u"mdmCompressMode", 1, 1, {1891, 1891, 1891, 1895, 1895, 1895}},
    {u"mdmMarginLess", 4, 1, {1892, 1892, 1892, 1896, 1896, 1896}},
    {u"mdmAntiAlias", 1, 1, {1896, 1896, 1896, 1900, 1900, 1900}},
    {u"mdmTonerSaving", 4, 1, {1900, 1900, 1900, 1904, 1904, 1904}},
    {u"mdmTrueTypeMode", 1, 1, {1904, 1904, 1904, 1908, 1908, 1908}},
    {u"mdmUsePrinterFont", 4, 1, {1908, 1908, 1908, 1912, 1912, 1912}},
    {u"mdmPrintAllTextAsBlack", 4, 1, {1912, 1912, 1912, 1916, 1916, 1916}},
    {u"mdmColorManagementMode", 1, 1, {1916, 1916, 1916, 1920, 1920, 1920}},
    {u"mdmUseICM", 4, 1, {1920, 1920, 1920, 1924, 1924, 1924}},
    {u"mdmGrayReproduction", 1, 1, {1924, 1924, 1924, 1928, 1928, 1928}},
    {u"mdmBlackOverPrint", 1, 1, {1925, 1925, 1925, 1929, 1929, 1929}},
    {u"mdmTextProfile", 2, 1, {1926, 1926, 1926, 1930, 1930, 1930}},
    {u"mdmGraphicsProfile", 2, 1, {1928, 1928, 1928, 1932, 1932, 1932}},
    {u"mdmPhotoProfile", 2, 1, {1930, 1930, 1930, 1934, 1934, 1934}},
    {u"mdmWaterMark.bDefault", 4, 1, {1932, 1932, 1932, 1936, 1936, 1936}},
    {u"mdmWaterMark.byIndex", 1, 1, {1936, 1936, 1936, 1940, 1940, 1940}},
    {u"mdmWaterMark.cWatermark", 2, 32, {1938, 1938, 1938, 1942, 1942, 1942}},
    {u"mdmWaterMark.sAngle", 2, 1, {2002, 2002, 2002, 2006, 2006, 2006}},
    {u"mdmWaterMark.bTransparentText", 4, 1, {2004, 2004, 2004, 2008, 2008, 2008}},
    {u"mdmWaterMark.bFirstPageOnly", 4, 1, {2008, 2008, 2008, 2012, 2012, 2012}},
    {u"mdmWaterMark.rgbColors.rgbBlue", 1, 1, {2012, 2012, 2012, 2016, 2016, 2016}},
    {u"mdmWaterMark.rgbColors.rgbGreen", 1, 1, {2013, 2013, 2013, 2017, 2017, 2017}},
    {u"mdmWaterMark.rgbColors.rgbRed", 1, 1, {2014, 2014, 2014, 2018, 2018, 2018}},
    {u"mdmWaterMark.rgbColors.rgbReserved", 1, 1, {2015, 2015, 2015, 2019, 2019, 2019}},
    {u"mdmWaterMark.cFontName", 2, 64, {2016, 2016, 2016, 2020, 2020, 2020}, 32},
    {u"mdmWaterMark.byFontStyle", 1, 1, {2080, 2144, 2144, 2148, 2148, 2148}},
    {u"mdmWaterMark.wFontPoint", 2, 1, {2082, 2146, 2146, 2150, 2150, 2150}},
    {u"mdmWaterMark.byCharset", 1, 1, {2084, 2148, 2148, 2152, 2152, 2152}},
    {u"mdmWaterMark.cGR_FontName", 2, 64, {2086, 2150, 2150, 2154, 2154, 2154}, 32},
    {u"mdmWaterMark.byGR_FontStyle", 1, 1, {2150, 2278, 2278, 2282, 2282, 2282}},
    {u"mdmWaterMark.wGR_FontPoint", 2, 1, {2152, 2280, 2280, 2284, 2284, 2284}},
    {u"mdmWaterMark.byUnit", 1, 1, {2154, 2282, 2282, 2286, 2286, 2286}},
    {u"mdmWaterMark.ptlPosition.x", 4, 1, {2156, 2284, 2284, 2288, 2288, 2288}},
    {u"mdmWaterMark.ptlPosition.y", 4, 1, {2160, 2288, 2288, 2292, 2292, 2292}},
    {u"mdmWaterMark.byRate", 1, 1, {2164, 2292, 2292, 2296, 2296, 2296}},
    {u"mdmWaterMark.byGR_Unit", 1, 1, {2165, 2293, 2293, 2297, 2297, 2297}},
    {u"mdmWaterMark.ptlGR_Position.x", 4, 1, {2168, 2296, 2296, 2300, 2300, 2300}},
    {u"mdmWaterMark.ptlGR_Position.y", 4, 1, {2172, 2300, 2300, 2304, 2304, 2304}},
    {u"mdmWaterMark.byGR_Rate", 1, 1, {2176, 2304, 2304, 2308, 2308, 2308}},
    {u"mdmJobOffset", 2, 1, {2180, 2308, 2308, 2312, 2312, 2312}},
    {u"mdmModelName", 2, 128, {no, no, 2310, 2314, 2314, 2314}},
    {u"mdmUserID", 2, 14, {2182, 2310, 2566, 2570, 2570, 2570}},
    {u"mdmEnableUserID", 4, 1, {2212, 2340, 2596, 2600, 2600, 2600}},
    {u"mdmPassword", 2, 9, {2216, 2344, 2600, 2604, 2604, 2604}},
    {u"mdmEnablePassword", 4, 1, {2236, 2364, 2620, 2624, 2624, 2624}},
    {u"mdmUserName", 2, 17, {2240, 2368, 2624, 2628, 2628, 2628}},
    {u"mdmEnableUserName", 4, 1, {2276, 2404, 2660, 2664, 2664, 2664}},
    {u"mdmDocumentBoxPassword", 2, 9, {2280, 2408, 2664, 2668, 2668, 2668}},
    {u"mdmEnableDocumentBoxPassword", 4, 1, {2300, 2428, 2684, 2688, 2688, 2688}},
    {u"mdmFileName", 2, 17, {2304, 2432, 2688, 2692, 2692, 2692}},
    {u"mdmEnableFileName", 4, 1, {2340, 2468, 2724, 2728, 2728, 2728}},
    {u"mdmDocumentBoxFileName", 2, 17, {2344, 2472, 2728, 2732, 2732, 2732}},
    {u"mdmEnableDocumentBoxFileName", 4, 1, {2380, 2508, 2764, 2768, 2768, 2768}},
    {u"mdmUserCode", 2, 9, {2384, 2512, 2768, 2772, 2772, 2772}},
    {u"mdmEnableUserCode", 4, 1, {2404, 2532, 2788, 2792, 2792, 2792}},
    {u"mdmLoginUserName", 2, 129, {no, 2536, 2792, 2796, 2796, 2796}},
    {u"mdmEnableLoginUserName", 4, 1, {no, 2796, 3052, 3056, 3056, 3056}},
    {u"mdmLoginPassword", 2, 129, {no, 2800, 3056, 3060, 3060, 3060}},
    {u"mdmEnableLoginPassword", 4, 1, {no, 3060, 3316, 3320, 3320, 3320}},
    {u"mdmBillingCode", 2, 33, {no, 3064, 3320, 3324, 3324, 3324}},
    {u"mdmEnableBillingCode", 4, 1, {no, 3132, 3388, 3392, 3392, 3392}},
    {u"mdmCustomMediaType", 36, 1, {2412, 3140, 3396, 3400, 3400, 3400}},
    {u"mdmMultiSheetFold", 4, 1, {no, 3716, 3972, 3976, 3976, 3976}},
    {u"mdmFaceUp", 4, 1, {no, 3720, 3976, 3980, 3980, 3980}},
    {u"mdmEnableTrimming", 4, 1, {no, 3724, 3980, 3984, 3984, 3984}},
    {u"mdmTrimMeasurementUnit", 1, 1, {no, 3728, 3984, 3988, 3988, 3988}},
    {u"mdmTrimCutEdgeInch", 4, 1, {no, 3732, 3988, 3992, 3992, 3992}},
    {u"mdmTrimCutEdgeMM", 4, 1, {no, 3736, 3992, 3996, 3996, 3996}},
    {u"mdmEnablePerfectBinding", 4, 1, {no, 3740, 3996, 4000, 4000, 4000}},
    {u"mdmPerfectBinding", 96, 1, {no, 3744, 4000, 4004, 4004, 4004}},
    {u"mdmEconomyColorMode", 4, 1, {no, no, no, no, 4100, 4100}},
    {u"mdmColorUniversalDesign", 4, 1, {no, no, no, no, 4104, 4104}},
    {u"mdmScheduledPrint", 4, 1, {no, no, no, no, no, 4108}},
    {u"mdmScheduledPrintHour", 2, 1, {no, no, no, no, no, 4112}},
    {u"mdmScheduledPrintMinute", 2, 1, {no, no, no, no, no, 4114}},
    {u"mdmBannerPage", 4, 1, {no, no, no, no, no, 4116}},
    {u"mdmBannerPageInputTray", 2, 1, {no, no, no, no, no, 4120}},
    {u"mdmBannerPageMediaType", 2, 1, {no, no, no, no, no, 4122}},
    {u"mdmExtend", 1, 1, {2988, 3840, 4096, 4100, 4108, 4124}},
};

// Gives makeLegacyLayout its array size, which has to be known before the fields are collected.
// Generation 4 has two fields more than generation 3, and generation 5 another six.
constexpr std::size_t countLegacyFields(std::size_t generation) {
    std::size_t count = 0;
    // The comparison adds 1 or 0. It must stay the same as the condition in makeLegacyLayout, or
    // the array and its contents differ in length.
    for (const LegacyDevmodeField& field : legacyDevmodeFields)
        count += field.offsets[generation] != no;
    return count;
}

// Keeps the order of the table and drops the rows marked `no`, so a copy by name finds no source
// for them and leaves the target's field as it was.
template <std::size_t Generation>
constexpr auto makeLegacyLayout() {
    // Filled exactly by the loop. Too small a size would mean an index past the end, which
    // constant evaluation rejects; too large a one would compile and leave nameless fields of size
    // zero at the end.
    std::array<LegacyField, countLegacyFields(Generation)> layout{};
    std::size_t next = 0;
    // For mdmWaterMark.cFontName generation 0 gets 32 elements, which end at 2016 + 64 = 2080,
    // where the font style follows. Generation 1 gets 64, which end at 2144.
    for (const LegacyDevmodeField& field : legacyDevmodeFields)
        if (field.offsets[Generation] != no)
            layout[next++] = {field.name, field.elementSize,
                              Generation == 0 && field.firstCount ? field.firstCount : field.count,
                              field.offsets[Generation]};
    return layout;
}
// Each array has a type of its own, because the lengths differ; a LegacyLayout span hides that.
// The arrays live as long as the program, so such a span never dangles.
template <std::size_t Generation>
inline constexpr auto legacyLayout = makeLegacyLayout<Generation>();

// Where the newest of them keeps a field; an unknown name doesn't compile.
consteval WORD newestLegacyOffset(std::u16string_view name) {
    // The last column has a real offset in every row, so `no` is never returned. The name
    // mdmZoomValue, for instance, gives 384.
    for (const LegacyDevmodeField& field : legacyDevmodeFields)
        if (field.name == name)
            return field.offsets[legacyGenerations - 1];
    // Reached when no row matched. A throw can't be evaluated in a constant expression, which
    // turns a misspelt name into a compile error.
    throw "no such field";
}
