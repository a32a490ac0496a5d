// What the numbers in former DEVMODEs mean as options of capability items.
#pragma once

#include <string_view>

#include "foundation/system/basic_types.h"

// Pairs a former number with the name of an option. The number is data and not a position: some
// tables start at 1, have gaps or aren't sorted, so using it as an index would hit the wrong entry
// or run past the end.
struct LegacyOption {
    // Unique within each table. It needs a WORD for the tray numbers above 255, although some
    // former fields, such as mdmStaple, hold a single byte.
    WORD number;
    // Refers to a literal, so it stays valid as long as the program runs. It need not be unique in
    // a table: outputTrays has copytray for both 2 and 4, so a name doesn't always lead back to
    // one number.
    std::u16string_view option;
};

// The numbers are those of `papers`, but each stands beside the next larger sheet and not beside
// its own name. Number 9 is a4 in `papers` and gives a3 here, 1 is letter and gives 11x17, 13 is
// b5jis and gives b4jis. The two tables must not be swapped or merged. Papers without such a
// partner, such as 8 for a3, have no entry.
inline constexpr LegacyOption nextLargerPapers[] = {{9, u"a3"},     {1, u"11x17"}, {6, u"letter"},
                                                    {11, u"a4"},    {70, u"a5"},   {13, u"b4jis"},
                                                    {88, u"b5jis"}, {93, u"8k"}};
// Starts at 1, so a zeroed field matches no entry.
inline constexpr LegacyOption coverModes[] = {
    {1, u"leaveblank"}, {2, u"oneside"}, {3, u"bothsides"}, {4, u"leadchapterpage"}};
// Listed with 1 before 0, so here the position is the reverse of the number.
inline constexpr LegacyOption slipSheetModes[] = {{1, u"printonslipsheet"}, {0, u"leaveblank"}};
// The former field, mdmJobOffset, has 2 bytes. Zero is a real choice here, so a field that was
// merely cleared reads as off.
inline constexpr LegacyOption jobOffsets[] = {{0, u"off"}, {1, u"rotate"}, {2, u"shift"}};
// The horizontal direction changes after 2: numbers 1 and 2 run to the right, 3 and 4 to the left.
// Within each pair the odd number fills rows first and the even one columns, so 3 is the mirror
// image of 1. Zero has no entry.
inline constexpr LegacyOption pageOrders[] = {
    {1, u"rightthendown"}, {2, u"downthenright"}, {3, u"leftthendown"}, {4, u"downthenleft"}};
// Rises with the quality, from 0 for standard to 2 for best, without gaps.
inline constexpr LegacyOption imageProcessings[] = {
    {0, u"standard"}, {1, u"highquality"}, {2, u"best"}};
// One staple comes first, slanted in 1 and 2 and straight in 3 and 4; from 5 on there are two. The
// slanted and the straight corner are different options, so 1 and 3 must not be merged although
// both are at the top left.
inline constexpr LegacyOption staples[] = {
    {0, u"off"},    {1, u"topleftslant"}, {2, u"toprightslant"}, {3, u"topleft"},  {4, u"topright"},
    {5, u"2attop"}, {6, u"2atleft"},      {7, u"2atright"},      {8, u"2atcenter"}};
// Numbers 1 and 2 share one option, so the difference between them is lost once the name has been
// taken. There is no entry for 3 and 4, and a number such as 4 therefore needs handling for no
// match.
inline constexpr LegacyOption grayReproductions[] = {
    {0, u"kblack"}, {1, u"cmyk"}, {2, u"cmyk"}, {5, u"kblackperpage"}};
// Has six entries, and 0 turns the profile off. Compare ditherProfiles, where 0 is a profile of
// its own.
inline constexpr LegacyOption colorProfiles[] = {
    {0, u"off"},          {1, u"text"},           {2, u"presentation"},
    {3, u"photographic"}, {4, u"clpsimulation1"}, {5, u"clpsimulation2"}};
// Not a shortened colorProfiles: 1 is text in both, but 0 is photographic here and off there, and
// photographic is 3 there. A number has to be looked up in the table of its own setting.
inline constexpr LegacyOption ditherProfiles[] = {{0, u"photographic"}, {1, u"text"}};
// Starts at 1, so zero names no job type. The shared form of a stored job directly follows the
// plain one: 5 and 6 for storing, 7 and 8 for storing and printing.
inline constexpr LegacyOption jobTypes[] = {
    {1, u"normalprint"},   {2, u"sampleprint"},         {3, u"lockedprint"},
    {4, u"holdprint"},     {5, u"storedprint"},         {6, u"storedprintshared"},
    {7, u"storeandprint"}, {8, u"storeandprintshared"}, {9, u"documentserver"}};
// From 1 to 9 the numbers go in threes for two, three and four holes, each in the order left, top,
// right: 8 is the second of the third group and so 4attop. The order differs from `staples`, where
// the two-staple group begins with the top. Numbers 10 to 12 all give multi, which drops the edge
// they might be told apart by, while 13 to 15 name an edge without a number of holes.
inline constexpr LegacyOption punches[] = {
    {0, u"off"},     {1, u"2atleft"},  {2, u"2attop"},   {3, u"2atright"},
    {4, u"3atleft"}, {5, u"3attop"},   {6, u"3atright"}, {7, u"4atleft"},
    {8, u"4attop"},  {9, u"4atright"}, {10, u"multi"},   {11, u"multi"},
    {12, u"multi"},  {13, u"left"},    {14, u"top"},     {15, u"right"}};
// The number is the count of pages on a sheet itself, so it leaps from 6 to 9 and 16. One page is
// 1 and not 0, and a count such as 8 has no entry.
inline constexpr LegacyOption layouts[] = {{1, u"1pagepersheet"},  {2, u"2pagespersheet"},
                                           {4, u"4pagespersheet"}, {6, u"6pagespersheet"},
                                           {9, u"9pagespersheet"}, {16, u"16pagespersheet"}};
// Nearly in sequence, but 5 and 26 are absent, so from 6 on the position no longer equals the
// number. Three options have two numbers each: copytray has 2 and 4, internaltray 3 and 27,
// finishershifttray 6 and 8. The mailbox trays run from 16 to 24, so the tray is the number less
// 15, as in 20 for mailboxtray5. Similar names are different options: lefttray1 is 13, while
// lefttray is 37.
inline constexpr LegacyOption outputTrays[] = {{0, u"printerdefault"},
                                               {1, u"standardtray"},
                                               {2, u"copytray"},
                                               {3, u"internaltray"},
                                               {4, u"copytray"},
                                               {6, u"finishershifttray"},
                                               {7, u"finisheruppertray"},
                                               {8, u"finishershifttray"},
                                               {9, u"finishershifttray1"},
                                               {10, u"finishershifttray2"},
                                               {11, u"bookletprocessortray"},
                                               {12, u"finisherbooklettray"},
                                               {13, u"lefttray1"},
                                               {14, u"lefttray2"},
                                               {15, u"mailboxprooftray"},
                                               {16, u"mailboxtray1"},
                                               {17, u"mailboxtray2"},
                                               {18, u"mailboxtray3"},
                                               {19, u"mailboxtray4"},
                                               {20, u"mailboxtray5"},
                                               {21, u"mailboxtray6"},
                                               {22, u"mailboxtray7"},
                                               {23, u"mailboxtray8"},
                                               {24, u"mailboxtray9"},
                                               {25, u"onesheetoutputtray"},
                                               {27, u"internaltray"},
                                               {28, u"internaltray2"},
                                               {29, u"internalshifttray"},
                                               {30, u"righttray"},
                                               {31, u"loadingtray"},
                                               {32, u"ringstacker"},
                                               {33, u"largestackertray"},
                                               {34, u"largestackertray2"},
                                               {35, u"stackerprooftray"},
                                               {36, u"foldprooftray"},
                                               {37, u"lefttray"}};
// The numbers don't follow the tray names: tray2 is 3 and tray3 is 2, a crossing that must be
// kept. For tray5 to tray7 the number is 256 plus the tray, as in 261, but 256 itself is tray4.
// Most numbers exceed a byte, so they need a field of 2 bytes, as mdmBannerPageInputTray has.
inline constexpr LegacyOption inputTrays[] = {{7, u"autotrayselect"},
                                              {1, u"tray1"},
                                              {3, u"tray2"},
                                              {2, u"tray3"},
                                              {301, u"tray3lct"},
                                              {256, u"tray4"},
                                              {261, u"tray5"},
                                              {262, u"tray6"},
                                              {263, u"tray7"},
                                              {4, u"bypasstray"},
                                              {302, u"onesheetbypass"},
                                              {303, u"frontbypasstray"},
                                              {11, u"largecapacitytray"},
                                              {304, u"interposer"},
                                              {305, u"interposeruppertray"},
                                              {306, u"interposerlowertray"},
                                              {307, u"bindinginterposer1"},
                                              {308, u"bindinginterposer2"}};

// Papers and media types have other numbers in today's public fields.
struct RenumberedOption {
    // The number as the former DEVMODE has it, unique within its table.
    WORD number;
    // Names the option apart from both numberings, so the tables can be read without knowing
    // either of them.
    std::u16string_view option;
    // Unique within its table too, but it may equal the former number of another entry. The two
    // numberings must therefore be kept apart, and a value be translated just once.
    WORD publicNumber;
};

// Many papers keep their number, such as 9 for a4, which makes a missing translation easy to
// overlook. Others move: 8x13 goes from 514 to 518 and postcard from 15 to 43. Number 16 is the
// trap: formerly it was doublepostcard, now 82, while the public 16 is 10x14, formerly 575.
// Translating 575 twice would thus give 16 and then 82, another paper. New entries need a number
// that is free in both columns.
inline constexpr RenumberedOption papers[] = {{9, u"a4", 9},
                                              {512, u"12x18", 512},
                                              {17, u"11x17", 17},
                                              {5, u"legal", 5},
                                              {1, u"letter", 1},
                                              {7, u"executive", 7},
                                              {6, u"5.5x8.5", 6},
                                              {8, u"a3", 8},
                                              {11, u"a5", 11},
                                              {70, u"a6", 70},
                                              {12, u"b4jis", 12},
                                              {13, u"b5jis", 13},
                                              {88, u"b6", 88},
                                              {514, u"8x13", 518},
                                              {513, u"8.25x13", 519},
                                              {14, u"8.5x13", 14},
                                              {20, u"com10env", 20},
                                              {37, u"monarchenv", 37},
                                              {27, u"dlenv", 27},
                                              {31, u"c6env", 31},
                                              {28, u"c5env", 28},
                                              {73, u"chou3jenv", 73},
                                              {74, u"chou4jenv", 74},
                                              {91, u"you4jenv", 91},
                                              {71, u"kaku2jenv", 71},
                                              {86, u"youchou3jenv", 540},
                                              {517, u"8k", 520},
                                              {93, u"16k", 521},
                                              {15, u"postcard", 43},
                                              {16, u"doublepostcard", 82},
                                              {564, u"governmentlg", 522},
                                              {565, u"engquatro", 523},
                                              {566, u"sra3", 530},
                                              {567, u"sra4", 531},
                                              {568, u"11x14", 524},
                                              {569, u"13x19.2", 525},
                                              {515, u"13x19", 526},
                                              {570, u"12.6x19.2", 527},
                                              {571, u"12.6x18.5", 528},
                                              {572, u"13x18", 529},
                                              {573, u"226x310mm", 532},
                                              {574, u"310x432mm", 533},
                                              {575, u"10x14", 16},
                                              {576, u"11x15", 539},
                                              {545, u"glt", 545},
                                              {546, u"10x15", 546},
                                              {40, u"8.5x12", 40},
                                              {542, u"bd", 542},
                                              {543, u"lineslider1", 543},
                                              {544, u"lineslider2", 544},
                                              {256, u"custompapersize", 256}};
// Up to 53 the former number equals the position, but 101 to 108 for the custom types don't follow
// on, so indexing fails there. These eight map to 256 to 263, the former number plus 155, and are
// the ones whose names begin with a plus sign. Just plain keeps its number, 1. The public 2 and 3
// are transparency and glossy, formerly 11 and 36, whereas the former 2 and 3 are plain2 and
// recycled; a number translated twice would turn 11 into 2 and then into 513. The public order
// differs as well: middlethick, 43, becomes 522, between thick and thick2.
inline constexpr RenumberedOption mediaTypes[] = {{0, u"plainandrecycled", 512},
                                                  {1, u"plain", 1},
                                                  {2, u"plain2", 513},
                                                  {3, u"recycled", 514},
                                                  {4, u"special", 515},
                                                  {5, u"special2", 516},
                                                  {6, u"special3", 517},
                                                  {7, u"thick", 521},
                                                  {8, u"thick2", 523},
                                                  {9, u"thick3", 524},
                                                  {10, u"thin", 526},
                                                  {11, u"transparency", 2},
                                                  {12, u"translucent", 527},
                                                  {13, u"color", 528},
                                                  {14, u"color1", 529},
                                                  {15, u"color2", 530},
                                                  {16, u"letterhead", 531},
                                                  {17, u"preprinted", 532},
                                                  {18, u"plainduplexbackside", 533},
                                                  {19, u"thickduplexbackside", 534},
                                                  {20, u"thick2duplexbackside", 535},
                                                  {21, u"thick3duplexbackside", 536},
                                                  {22, u"prepunched", 538},
                                                  {23, u"labels", 539},
                                                  {24, u"bond", 540},
                                                  {25, u"cardstock", 541},
                                                  {26, u"tabstock", 542},
                                                  {27, u"yellow", 543},
                                                  {28, u"green", 544},
                                                  {29, u"blue", 545},
                                                  {30, u"purple", 546},
                                                  {31, u"ivory", 547},
                                                  {32, u"orange", 548},
                                                  {33, u"pink", 549},
                                                  {34, u"red", 550},
                                                  {35, u"gray", 551},
                                                  {36, u"glossy", 3},
                                                  {37, u"hgplain", 558},
                                                  {38, u"envelope", 559},
                                                  {39, u"postcard", 560},
                                                  {40, u"inkjetpostcard", 561},
                                                  {41, u"coated", 562},
                                                  {42, u"postcardduplexbackside", 563},
                                                  {43, u"middlethick", 522},
                                                  {44, u"special4", 518},
                                                  {45, u"special5", 519},
                                                  {46, u"special6", 520},
                                                  {47, u"thickmatcoated", 556},
                                                  {48, u"thick4", 525},
                                                  {49, u"thick4duplexbackside", 537},
                                                  {50, u"glossycoated", 552},
                                                  {51, u"thickglossycoated", 554},
                                                  {52, u"matcoated", 555},
                                                  {53, u"waterproof", 557},
                                                  {101, u"+custom1", 256},
                                                  {102, u"+custom2", 257},
                                                  {103, u"+custom3", 258},
                                                  {104, u"+custom4", 259},
                                                  {105, u"+custom5", 260},
                                                  {106, u"+custom6", 261},
                                                  {107, u"+custom7", 262},
                                                  {108, u"+custom8", 263}};
