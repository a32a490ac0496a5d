// Items whose values aren't options: numbers, texts, tables and plain values.
#include <gmock/gmock.h>

#include "model/length_units.h"
#include "model/range_item.h"
#include "model/storage_item.h"
#include "model/string_checks.h"
#include "model/string_item.h"
#include "model/table_item.h"
#include "platform/control.h"
#include "small_model.h"
#include "support/platform_test.h"

namespace {

using ValueItemsTest = PlatformTest;

std::string narrow(std::u16string_view text) {
    return std::string(text.begin(), text.end());
}

}  // namespace

TEST_F(ValueItemsTest, rangesTakeWholeNumbersWithinTheirLimits) {
    RangeItem item({.name = u"copies", .defaultText = u"1"}, {{{0, 999, 1, 1}, {}}});
    const struct {
        const char16_t *value, *expected;
    } cases[] = {{u"0", u"0"}, {u"999", u"999"}, {u" 12", u"12"}, {u"007", u"7"}};
    for (const auto& [value, expected] : cases) {
        EXPECT_TRUE(item.setCurrentValue(value, SetNow));
        EXPECT_EQ(item.currentValue(), expected);
    }
    for (const char16_t* value : {u"1000", u"-1", u"abc", u"5x", u"on", u"4294967297", u" ", u""})
        for (int mode : {SetNow, SetDeferred})
            EXPECT_FALSE(item.setCurrentValue(value, mode)) << narrow(value);
    EXPECT_EQ(item.currentValue(), u"7");
}

TEST_F(ValueItemsTest, aRangeThatIsSwitchedOffDoesNotCount) {
    SmallModel model;
    PickOneItem& unit = model.pickOne(u"unit", {u"mm", u"inch"});
    RangeItem item({.name = u"width", .defaultText = u"100"},
                   {{{1, 100, 1, 1}, {model.when({u"unit == inch"})}}, {{200, 300, 5, 10}, {}}});
    EXPECT_TRUE(item.setCurrentValue(u"50", SetNow));
    EXPECT_EQ(std::get<RangeLimits>(item.detail().kindData).min, 1);
    unit.setCurrentValue(u"inch", SetNow);
    EXPECT_FALSE(item.setCurrentValue(u"50", SetNow));
    EXPECT_EQ(std::get<RangeLimits>(item.detail().kindData).min, 200);
}

// Stored numbers may come before the switch that allows them.
TEST_F(ValueItemsTest, aNumberWaitsForItsLimitsAndFollowsThem) {
    SmallModel model;
    PickOneItem& large = model.pickOne(u"large", {u"off", u"on"});
    RangeItem& length = model.add(std::make_unique<RangeItem>(
        ItemData{.name = u"length", .defaultText = u"50"},
        std::vector<RangeDefinition>{{{10, 99, 1, 1}, {model.when({u"large == on"})}},
                                     {{10, 999, 1, 1}, {model.when({u"large == off"})}}}));
    EXPECT_FALSE(length.setCurrentValue(u"500", SetNow));
    EXPECT_TRUE(length.setCurrentValue(u"500", SetDeferred));
    EXPECT_FALSE(length.setCurrentValue(u"1000", SetDeferred));
    large.setCurrentValue(u"on", SetDeferred);
    model.table.evaluateAllItems();
    EXPECT_EQ(length.currentValue(), u"500");

    large.setCurrentValue(u"off", SetNow);
    model.table.evaluateAllItems();
    EXPECT_EQ(length.currentValue(), u"99");
}

TEST_F(ValueItemsTest, characterTypesDecideOnEachCharacter) {
    const struct {
        const char16_t *chartype, *value;
        bool valid;
        const char16_t* filtered;
    } cases[] = {
        {u"alphabet", u"abCD", true, u"abCD"},     {u"alphabet", u"ab1", false, u"ab"},
        {u"alphabet", u"é", false, u""},           {u"numeric", u"012x3", false, u"012"},
        {u"alphanumeric", u"a1 ", false, u"a1"},   {u"printableascii", u"a \"1~", true, u"a \"1~"},
        {u"printableascii", u"a\tb", false, u"a"}, {u"validpjl", u"é\tb", true, u"é\tb"},
        {u"validpjl", u"a\"b", false, u"a"},       {u"validpjl", u"a\nb", false, u"a"},
        {u"alphabet;0x2D", u"a-b", true, u"a-b"},  {u"alphabet;^0x41", u"bAb", false, u"b"},
        {u"alphabet;", u"b", true, u"b"},          {u"nocheck;^0x41", u"A\n", true, u"A\n"},
        {u"numeric;0xE9", u"é", false, u""},       {u"anyword", u"é\n", true, u"é\n"},
        {u"alphabet;a;b", u"", false, u""},        {u"", u"", false, u""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(isValidStringChars(c.chartype, c.value), c.valid) << narrow(c.chartype);
        EXPECT_EQ(filterStringChars(c.chartype, c.value), c.filtered) << narrow(c.chartype);
    }
}

TEST_F(ValueItemsTest, stringsAreCheckedByModeAndCutWhereAllowed) {
    const StringLimits plain{3, 8, u"alphanumeric"};
    StringLimits required = plain;
    required.required = true;
    StringLimits aspossible = plain;
    aspossible.aspossible = true;
    const char16_t* const refused = nullptr;
    const struct {
        const StringLimits& limits;
        const char16_t* value;
        int mode;
        const char16_t* expected;
    } cases[] = {
        {plain, u"abcdefgh", SetNow, u"abcdefgh"},
        {plain, u"abcdefghi", SetNow, refused},
        {plain, u"ab", SetNow, refused},
        {plain, u"", SetNow, u""},
        {required, u"", SetNow, refused},
        {required, u"", SetDeferred, u""},
        {required, u"", SetFitting, u""},
        {plain, u"abcdefghi", SetFitting, u"abcdefgh"},
        {plain, u"abc-", SetFitting, refused},
        {plain, u"ab", SetFitting, refused},
        {aspossible, u"abcdefghi", SetFitting, u"abcdefgh"},
        {aspossible, u"abc-d", SetFitting, u"abc"},
        {aspossible, u"-abc", SetFitting, refused},
        {plain, u"abc", 3, refused},
    };
    for (const auto& c : cases) {
        StringItem item({.name = u"text", .defaultText = u"before"}, {{c.limits, {}}});
        EXPECT_EQ(item.setCurrentValue(c.value, c.mode), c.expected != refused);
        EXPECT_EQ(item.currentValue(), c.expected ? c.expected : u"before")
            << narrow(c.value) << " in mode " << c.mode;
    }
}

// A stored text may come before the items that its limits depend on.
TEST_F(ValueItemsTest, aDeferredStringMayFollowAnyDefinition) {
    StringItem item({.name = u"password"},
                    {{StringLimits{4, 8, u"numeric"}, {}}, {StringLimits{0, 3, u"numeric"}, {}}});
    EXPECT_TRUE(item.setCurrentValue(u"250", SetDeferred));
    EXPECT_FALSE(item.setCurrentValue(u"123456789", SetDeferred));
    EXPECT_EQ(item.currentValue(), u"250");
}

TEST_F(ValueItemsTest, stringLengthsCountBytesOfTheUsersCodePage) {
    platform::setUserInterfaceLanguage(0x0411);
    StringItem item({.name = u"text"}, {{StringLimits{0, 7, u"nocheck"}, {}}});
    EXPECT_FALSE(item.setCurrentValue(u"日本日本", SetNow));
    EXPECT_TRUE(item.setCurrentValue(u"日本日本", SetFitting));
    EXPECT_EQ(item.currentValue(), u"日本日");
}

TEST_F(ValueItemsTest, anItemWithoutDefinitionsTakesNothing) {
    StringItem item({.name = u"text"}, {});
    for (int mode : {SetNow, SetDeferred, SetFitting})
        EXPECT_FALSE(item.setCurrentValue(u"a", mode));
    EXPECT_FALSE(item.setDefault(u""));
}

TEST_F(ValueItemsTest, tablesCheckTheirColumnsAndRows) {
    TableItem item({.name = u"sizes"}, {u"name", u"wi:dth"},
                   {{.minRows = 0, .maxRows = 9}, {.minRows = 1, .maxRows = 2}});
    EXPECT_TRUE(item.setCurrentValue(u"a:1;b:2;", SetNow));
    EXPECT_FALSE(item.setCurrentValue(u"a:1;b;", SetNow));
    EXPECT_FALSE(item.setCurrentValue(u"", SetNow)) << "the last definition decides";
    EXPECT_FALSE(item.setCurrentValue(u"a:1;b:2;c:3;", SetNow));
    EXPECT_EQ(item.currentValue(), u"a:1;b:2;");
    EXPECT_TRUE(item.setCurrentValue(u"a:1;b:2;c\\x:3", SetDeferred));
    EXPECT_EQ(item.currentValue(), u"a:1;b:2;c:3;");

    const auto limits = std::get<TableLimits>(item.detail().kindData);
    EXPECT_EQ(limits.columns, u"name:wi\\cdth;");
    EXPECT_TRUE(checkTableTextAgainstLimits(u"a:1;", limits));
    EXPECT_FALSE(checkTableTextAgainstLimits(u"a:1:2;", limits));

    const auto data = item.dataItems();
    ASSERT_EQ(data.size(), 1u);
    EXPECT_EQ(data[0].size, 13);
}

TEST_F(ValueItemsTest, plainValuesTakeAnyText) {
    StorageItem item(u"psdversion", u"attribute", u"1.2");
    EXPECT_EQ(item.familyName(), u"attribute");
    EXPECT_TRUE(item.isHidden());
    EXPECT_TRUE(item.setCurrentValue(u"any\n", SetNow));
    EXPECT_EQ(item.dataValue(7), u"any\n");
    item.saveValue();
    item.lock();
    EXPECT_FALSE(item.resetCurrentValue());
    EXPECT_EQ(item.detail().resetValue, u"any\n");
}

TEST_F(ValueItemsTest, lengthsRoundHalfAwayFromZero) {
    EXPECT_EQ(inchToMmRound(25), 64);
    EXPECT_EQ(inchToMmRound(-25), -64);
    EXPECT_EQ(inchToMmRound(827), 2101);
    EXPECT_EQ(mmToInchRound(2100), 827);
    EXPECT_EQ(mmToInchRound(1), 0);
    EXPECT_EQ(mmToPointRound(254), 720);
    EXPECT_EQ(inchToPointRound(100), 720);
    EXPECT_EQ(pointToMmRound(1), 0);
    EXPECT_EQ(pointToInchRound(-18), -3);
}
