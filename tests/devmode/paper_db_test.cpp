/*
 * Checks the lookups of paper sizes, commands and log entries in JSON documents of a driver
 * package. The fixture writes one catalogue and two size tables for the papers. A helper opens a
 * new database for each measurement and turns the result into text, so changed device settings
 * count at once. Standard papers have fixed measures, while custom ones can name the device items
 * that hold theirs. The final test reads media types from a document of their own.
 */
#include "devmode/databases/paper_db.h"

#include "devmode/databases/media_type_db.h"
#include "driver_package_fixture.h"

namespace {

constexpr char papers[] = R"({
 "feature": "documentsize", "selector": "edges", "default": "usual",
 "standard_papers": {
  "a4": {"jobcmd": "A4", "pdlcmd": 2, "logid": 7, "logstr": "log A4"},
  "8.5x11": {"jobcmd": "LETTER"}},
 "custom_papers": {"custompapersize": {"jobcmd": "CUSTOM", "pdlcmd": 255, "logid": 9}}})";

// The resolutions stand in the order of their names.
constexpr char usualSizes[] = R"({
 "standard_papers": {
  "8.5x11": {
   "mm": {"width": 2159, "height": 2794, "offsetx": 42, "offsety": 43,
          "page_width": 2075, "page_height": 2708},
   "pixel:600x300": {"width": 5100, "height": 3300}, "pixel:1200": {"width": 10200}},
  "a4": {"mm": {"width": 2100, "height": 2970}, "inch": {"width": 827, "height": 1169}}},
 "custom_papers": {
  "custompapersize": {
   "mm": {"width": "width_mm", "height": "length_mm", "offsetx": 10, "offsety": 20},
   "inch": {"width": "width_inch", "height": "length_inch", "offsetx": 4, "offsety": 8},
   "pixel:1200": {"offsetx": 50, "offsety": 100}},
  "a1synchrocut": {"mm": {"width": "5940", "height": "length_mm"}}}})";

// The width differs by one from the usual table, so a result tells which table was read.
constexpr char edgelessSizes[] = R"({"standard_papers": {"a4": {"mm": {"width": 2101}}}})";

// The two names differ only in case, which must not mix them up.
constexpr char mediaTypes[] = R"({"common": {
 "plain": {"jobcmd": "PLAIN", "pdlcmd": "Plain", "logid": [3, 4]},
 "Plain": {"jobcmd": "OTHER", "pdlcmd": "Other", "logid": [3, 4, 5]}}})";

class PaperDbTest : public DriverPackageTest {
protected:
    PaperDbTest() {
        // The secret document is a valid size table outside the paper folder, so a path that
        // reached it would give a measure instead of none.
        writePackage({{"metadata/paper/paper.json", papers},
                      {"metadata/paper/usual.json", usualSizes},
                      {"metadata/paper/edgeless.json", edgelessSizes},
                      {"metadata/config/mediatype_information.json", mediaTypes},
                      {"metadata/secret.json", edgelessSizes}});
    }

    using Measure = decltype(&PaperDB::getPaperSize);
    // "<width>x<length>" or "none".
    std::string measure(Measure operation, const WCHAR* table, const WCHAR* paper,
                        PaperUnit unit = PaperUnit::Millimetre, WORD x = sameResolution,
                        WORD y = sameResolution) {
        PaperExtent extent;
        const auto database = createPaperDB(environment_, &capsDB_);
        // A false result means that no entry answers the request, while an entry that lacks a
        // measure succeeds with 0.
        if (!(database.get()->*operation)(extent, table, paper, unit, x, y))
            return "none";
        return std::to_string(extent.width) + "x" + std::to_string(extent.length);
    }
    std::string sizeOf(const WCHAR* paper, PaperUnit unit = PaperUnit::Millimetre,
                       WORD x = sameResolution, WORD y = sameResolution) {
        // A null table name stands for the catalogue's default, here usual.
        return measure(&PaperDB::getPaperSize, nullptr, paper, unit, x, y);
    }
};

TEST_F(PaperDbTest, StandardPapersHaveMeasuresInEveryUnit) {
    // An unknown unit counts as millimetres. A resolution needs its own entry: 600 by 300 is
    // there, but 600 alone is not, and 1200 by 600 doesn't fall back to 1200. A missing measure is
    // 0, so the 1200 entry without a height gives 10200x0.
    const struct {
        const WCHAR* paper;
        PaperUnit unit;
        WORD x;
        WORD y;
        std::string size;
    } cases[] = {{u"a4", PaperUnit::Millimetre, 0, 0, "2100x2970"},
                 {u"a4", static_cast<PaperUnit>(7), 0, 0, "2100x2970"},
                 {u"a4", PaperUnit::Inch, 0, 0, "827x1169"},
                 {u"8.5x11", PaperUnit::Pixel, 600, 300, "5100x3300"},
                 {u"8.5x11", PaperUnit::Pixel, 1200, sameResolution, "10200x0"},
                 {u"8.5x11", PaperUnit::Pixel, 600, sameResolution, "none"},
                 {u"8.5x11", PaperUnit::Pixel, 1200, 600, "none"},
                 {u"a4", PaperUnit::Pixel, 1200, 1200, "0x0"},
                 {u"A4", PaperUnit::Millimetre, 0, 0, "none"},
                 {nullptr, PaperUnit::Millimetre, 0, 0, "none"}};
    for (const auto& one : cases)
        EXPECT_EQ(sizeOf(one.paper, one.unit, one.x, one.y), one.size);

    EXPECT_EQ(measure(&PaperDB::getMargins, u"", u"8.5x11"), "42x43");
    EXPECT_EQ(measure(&PaperDB::getPrintableArea, u"usual", u"8.5x11"), "2075x2708");
}

TEST_F(PaperDbTest, OnlyNamesOpenATable) {
    EXPECT_EQ(measure(&PaperDB::getPaperSize, u"edgeless", u"a4"), "2101x0");
    for (const auto* table : {u"..\\secret", u"../secret", u"x/../../secret", u"absent", u"C:x"})
        EXPECT_EQ(measure(&PaperDB::getPaperSize, table, u"a4"), "none");
}

TEST_F(PaperDbTest, CustomPapersTakeTheirSizeFromTheSettings) {
    // Each registered entry holds a name, a unit, the size in hundredths of an inch and the size
    // in tenths of a millimetre: 100 by 200 and 254 by 508 are the same paper. The third entry is
    // too short to give a size.
    capsDB_.values = {
        {u"width_mm", u"1000"},
        {u"length_mm", u"2000"},
        {u"width_inch", u"394"},
        {u"length_inch", u"787"},
        {u"custompapersize_setting", u"one:mm:1:2:3:4;two:mm:100:200:254:508;short;"}};
    const auto* custom = u"custompapersize";
    // The number at the end picks the registered entry, counting from 1.
    const auto* second = u"custompapersize2";
    EXPECT_EQ(sizeOf(custom), "1000x2000");
    // Pixels come from the inch items: 394 hundredths at 1200 make 4728, and 787 at 600 make 4722.
    EXPECT_EQ(sizeOf(custom, PaperUnit::Pixel, 1200, 600), "4728x4722");
    EXPECT_EQ(sizeOf(second), "254x508");
    EXPECT_EQ(sizeOf(second, PaperUnit::Inch), "100x200");
    EXPECT_EQ(sizeOf(second, PaperUnit::Pixel, 600), "600x1200");
    EXPECT_EQ(sizeOf(u"custompapersize3"), "none");
    EXPECT_EQ(sizeOf(u"a1synchrocut"), "5940x2000");

    EXPECT_EQ(measure(&PaperDB::getMargins, nullptr, second), "10x20");
    // The offset comes off both sides, so 254 less twice 10 is 234, and 508 less twice 20 is 468.
    EXPECT_EQ(measure(&PaperDB::getPrintableArea, nullptr, second), "234x468");
    // The length of 787 hundredths at 1200 is 9444, and less twice 100 it is 9244.
    EXPECT_EQ(measure(&PaperDB::getPrintableArea, nullptr, custom, PaperUnit::Pixel, 1200),
              "4628x9244");
    // One missing item makes the whole size unavailable, although the width is still set.
    capsDB_.values.erase(u"length_mm");
    EXPECT_EQ(sizeOf(custom), "none");
}

TEST_F(PaperDbTest, PapersHaveCommandsAndLogEntries) {
    // Commands and log entries need no device, so a null one is enough.
    const auto database = createPaperDB(environment_, nullptr);
    EXPECT_EQ(database->getFeature(), std::u16string(u"documentsize"));
    EXPECT_EQ(database->getSelector(), std::u16string(u"edges"));
    EXPECT_EQ(database->getJobCommand(u"a4"), std::u16string(u"A4"));
    EXPECT_EQ(database->getLogString(u"a4"), std::u16string(u"log A4"));
    EXPECT_EQ(database->getJobCommand(u"b5"), nullptr);

    // Registered sizes print as the size of one job, but the log doesn't know them.
    DWORD number = 0;
    EXPECT_EQ(database->getJobCommand(u"custompapersize3"), std::u16string(u"CUSTOM"));
    EXPECT_TRUE(database->getPdlCommand(u"custompapersize3", &number));
    EXPECT_EQ(number, 255u);
    EXPECT_FALSE(database->getLogId(u"custompapersize3", &number));
    EXPECT_EQ(database->getLogString(u"custompapersize3"), nullptr);
    EXPECT_TRUE(database->getLogId(u"custompapersize", &number));
    EXPECT_EQ(number, 9u);
    EXPECT_FALSE(database->getPdlCommandChecked(nullptr, &number));
    EXPECT_FALSE(database->getPdlCommandChecked(u"a4", nullptr));
}

TEST_F(PaperDbTest, MediaTypesHaveCommandsAndLogEntries) {
    const auto database = MediaTypeDB::create(environment_, true);
    EXPECT_EQ(database->getJobCommand(u"plain"), std::u16string(u"PLAIN"));
    EXPECT_EQ(database->getPdlCommand(u"Plain"), std::u16string(u"Other"));
    // Starting at 1 shows that the zeros below were really written.
    DWORD first = 1;
    DWORD second = 1;
    EXPECT_TRUE(database->getLogIds(u"plain", &first, &second));
    EXPECT_EQ(std::pair(first, second), std::pair(3u, 4u));
    // Three ids are no pair, so the call succeeds but gives two zeros.
    EXPECT_TRUE(database->getLogIds(u"Plain", &first, &second));
    EXPECT_EQ(std::pair(first, second), std::pair(0u, 0u));
    EXPECT_EQ(database->getJobCommand(u"thick"), nullptr);
    EXPECT_EQ(database->getJobCommand(nullptr), nullptr);

    writePackage({{"metadata/config/mediatype_information.json",
                   R"({"common": {"plain": {"jobcmd": "X"}}, "extra": {}})"}});
    EXPECT_EQ(MediaTypeDB::create(environment_, false)->getJobCommand(u"plain"), nullptr);
}

}  // namespace
