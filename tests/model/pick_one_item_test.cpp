/*
 * Checks how a PickOneItem chooses among its options: what it accepts in each mode of setting, how
 * an evaluation repairs a value that has become constrained, and how codes, plug-ins and
 * registered custom types select or open up options. Items whose rules look at other items are
 * made in the SmallModel, because conditions find items through its table. Items whose options
 * carry codes, texts or data are built directly from option elements and work without a table. The
 * first option given to pickOne is the default, and the expected values after a repair or a reset
 * build on that.
 */
#include "model/pick_one_item.h"

#include <gtest/gtest.h>

#include "small_model.h"

namespace {

struct PickOneItemTest : ::testing::Test {
    SmallModel model;

    // Bars one option, not the item, for as long as the condition holds. The option must exist,
    // since the result of findOption is used unchecked.
    void constrain(PickOneItem& item, std::u16string_view option, const std::u16string& when) {
        item.findOption(option)->addSelector(model.when({when}));
    }
};

// The numbersA are compared with codes of the kind option, the numbersB with those of localoption.
// The options cover the combinations: none has neither, small only the first, large both, unknown
// only the second.
PickOneItem::Options deviceOptions() {
    PickOneItem::Options options;
    options.push_back(makeOptionElement({.name = u"none"}));
    options.push_back(makeOptionElement({.name = u"small", .numbersA = {1, 2}}));
    options.push_back(makeOptionElement({.name = u"large", .numbersA = {3}, .numbersB = {1}}));
    options.push_back(makeOptionElement({.name = u"unknown", .numbersB = {7}}));
    return options;
}

}  // namespace

TEST_F(PickOneItemTest, takesOnlyItsOptions) {
    PickOneItem& item = model.pickOne(u"tray", {u"b", u"a", u"c"});
    EXPECT_TRUE(item.setCurrentValue(u"c", SetNow));
    EXPECT_FALSE(item.setCurrentValue(u"d", SetNow));
    EXPECT_FALSE(item.setCurrentValue(u"", SetNow));
    EXPECT_EQ(item.currentValue(), u"c");

    // A locked item refuses even a value that is one of its options.
    item.lock();
    EXPECT_FALSE(item.setCurrentValue(u"a", SetNow));
}

TEST_F(PickOneItemTest, repairsAConstrainedValueAtTheNextEvaluation) {
    model.pickOne(u"paper", {u"thick", u"thin"});
    PickOneItem& duplex = model.pickOne(u"duplex", {u"off", u"book", u"calendar"});
    constrain(duplex, u"book", u"paper == thick");

    EXPECT_FALSE(duplex.setCurrentValue(u"book", SetNow));
    EXPECT_FALSE(duplex.setCurrentValue(u"book", SetFitting));
    // SetNow and SetFitting refuse a constrained option. SetDeferred takes it and leaves the
    // repair to the next evaluation, which falls back to the default off.
    EXPECT_TRUE(duplex.setCurrentValue(u"book", SetDeferred));
    duplex.evaluate();
    EXPECT_EQ(duplex.currentValue(), u"off");

    // Now the current value itself is barred, and so is book. Only calendar is left, so the
    // evaluation goes there.
    constrain(duplex, u"off", u"paper == thick");
    duplex.evaluate();
    EXPECT_EQ(duplex.currentValue(), u"calendar");

    // With every option barred there is nowhere to go, and the item keeps its value instead of
    // becoming empty.
    constrain(duplex, u"calendar", u"paper == thick");
    duplex.evaluate();
    EXPECT_EQ(duplex.currentValue(), u"calendar") << "nothing else can be selected";
}

// What the user asked for may be what makes a rule choose something else.
TEST_F(PickOneItemTest, refusesOnlyWhatLeavesTheFormerValue) {
    ItemSelectors selectors;
    selectors.push_back(model.when({u"booklet == large"}, XmlValue(u"small")));
    PickOneItem& booklet =
        model.pickOne(u"booklet", {u"no", u"small", u"large"}, std::move(selectors));
    // Setting large makes the condition true, and the rule then puts small in its place. That
    // differs from the former value no, so the call counts as a success.
    EXPECT_TRUE(booklet.setCurrentValue(u"large", SetNow));
    EXPECT_EQ(booklet.currentValue(), u"small");
    // The same request again ends at small, where the item already was. As nothing has changed, it
    // is refused.
    EXPECT_FALSE(booklet.setCurrentValue(u"large", SetNow));
    EXPECT_EQ(booklet.currentValue(), u"small");
}

TEST_F(PickOneItemTest, resetKeepsTheValueOfItemsWithoutReset) {
    auto& selection = model.pickOne<PickOneNoResetItem>(u"modelselection", {u"a", u"b"});
    PickOneItem& usual = model.pickOne(u"duplex", {u"a", u"b"});
    // The cast is needed because a braced list in a range-based for must have one element type,
    // and the two pointers differ.
    for (PickOneItem* item : {static_cast<PickOneItem*>(&selection), &usual}) {
        item->setCurrentValue(u"b", SetNow);
        // Both resets report success, also the one that keeps b, so the result doesn't tell
        // whether the value has changed.
        EXPECT_TRUE(item->resetCurrentValue());
    }
    EXPECT_EQ(selection.currentValue(), u"b");
    EXPECT_EQ(usual.currentValue(), u"a");
}

TEST_F(PickOneItemTest, followsTheCodesThatTheDeviceReports) {
    // Codes without a match are ignored, as 9 is next to 2. If no option matches, the last one
    // without codes of that kind is taken: unknown for option, small for localoption. A kind other
    // than these two, or an item of the category feature, leaves the default none.
    const struct {
        std::u16string category, kind;
        std::vector<DWORD> codes;
        std::u16string expected;
    } cases[] = {
        {u"option", u"option", {2, 9}, u"small"},
        {u"option", u"option", {1, 3}, u"large"},  // the last match wins
        {u"option", u"option", {9}, u"unknown"},   // the last without codes of that kind
        {u"option", u"localoption", {1}, u"large"},
        {u"option", u"localoption", {}, u"small"},
        {u"option", u"other", {1}, u"none"},
        {u"feature", u"option", {1}, u"none"},
    };
    for (const auto& c : cases) {
        // Each case needs a new item, because the value chosen by one case would otherwise be the
        // start of the next.
        PickOneItem item({.name = u"memory", .category = c.category, .defaultText = u"none"},
                         deviceOptions());
        item.applyDeviceOptions(c.kind, c.codes);
        EXPECT_EQ(item.currentValue(), c.expected);
    }
}

TEST_F(PickOneItemTest, followsTheInstalledPlugIns) {
    PickOneItem::Options options;
    options.push_back(makeOptionElement({.name = u"none"}));
    // This option needs both texts among the installed plug-ins. With stamp alone it must not be
    // chosen.
    options.push_back(makeOptionElement({.name = u"both", .texts = {u"stamp", u"sort"}}));
    options.push_back(makeOptionElement({.name = u"default"}));
    PickOneItem item({.name = u"plugins", .category = u"plugin", .defaultText = u"none"},
                     std::move(options));
    EXPECT_EQ(item.typeName(), u"option");

    // The reported names carry a version, so they match the texts without being equal to them.
    item.applyPluginOptions({u"stamp 1.0", u"sort 2.1"});
    EXPECT_EQ(item.currentValue(), u"both");
    item.applyPluginOptions({u"stamp 1.0"});
    // The options none and default both lack texts. The item moves to default and doesn't return
    // to none, its own default.
    EXPECT_EQ(item.currentValue(), u"default");
}

TEST_F(PickOneItemTest, customMediaTypesAreOfferedOnceRegistered) {
    PickOneItem& media =
        model.pickOne(u"body_mediatype", {u"plain", u"thick", u"+custom1", u"+custom2"});

    // An unregistered type is still listed, but carries a rule that the test didn't add. Its
    // condition names an item that stands for the registration.
    const OptionDetail unregistered = optionsOf(media).at(2);
    ASSERT_EQ(unregistered.rules.size(), 1u);
    EXPECT_TRUE(unregistered.constrained);
    EXPECT_EQ(unregistered.rules[0].conditions.at(0).itemName, u"available_custommedia1");
    EXPECT_FALSE(media.setCurrentValue(u"+custom1", SetNow));

    // A custom option needs a text to display, and an ordinary option such as plain can't be
    // registered at all.
    EXPECT_FALSE(media.enableCustomOption(u"+custom1", u"thick", u""));
    EXPECT_FALSE(media.enableCustomOption(u"plain", u"thick", u"Not custom"));
    EXPECT_TRUE(media.enableCustomOption(u"+custom1", u"thick", u"Blue card"));
    EXPECT_TRUE(media.setCurrentValue(u"+custom1", SetNow));
    EXPECT_EQ(media.valueText(), u"thick") << "conditions see the type that it is based on";
    EXPECT_EQ(media.optionDisplayText(u"+custom1"), u"Blue card");

    model.pickOne(u"finish", {u"matte"});
    // The item finish has matte as its only option, so the rule on thick is in force at once. The
    // type +custom1 is based on thick and must show that rule too.
    constrain(media, u"thick", u"finish == matte");
    media.evaluate();
    EXPECT_EQ(optionsOf(media).at(2).rules.size(), 1u) << "the base type's rules count as well";

    media.unregisterCustomOptions();
    EXPECT_FALSE(media.setCurrentValue(u"+custom1", SetNow));
}

TEST_F(PickOneItemTest, customMediaTypesBasedOnEachOtherEndSomewhere) {
    PickOneItem& media = model.pickOne(u"mediatype", {u"plain", u"+custom1", u"+custom2"});
    // First a type based on itself, then two that are based on each other. Following the base
    // types must come to an end in both arrangements.
    media.enableCustomOption(u"+custom1", u"+custom1", u"Self");
    media.enableCustomOption(u"+custom1", u"+custom2", u"One");
    media.enableCustomOption(u"+custom2", u"+custom1", u"Two");
    media.evaluate();
    EXPECT_TRUE(media.setCurrentValue(u"+custom2", SetNow));
    // The circle never reaches an ordinary type, so there is no value that conditions could see.
    // The option can still be selected and is still counted.
    EXPECT_EQ(media.valueText(), u"");
    EXPECT_EQ(media.detail().optionCount, 3u);
}

TEST_F(PickOneItemTest, offersAsManyCustomPaperSizesAsAreSet) {
    PickOneItem& paper =
        model.pickOne(u"documentsize", {u"a4", u"custompapersize", u"custompapersize12"});
    // Before a number is set, the plain custom size can be chosen but the twelfth can't, and it is
    // missing from the two options listed.
    EXPECT_TRUE(paper.setCurrentValue(u"custompapersize", SetNow));
    EXPECT_FALSE(paper.setCurrentValue(u"custompapersize12", SetNow));
    EXPECT_EQ(optionsOf(paper).size(), 2u);

    paper.applyCustomPaperSize(u"");
    // Even SetDeferred is refused, although it accepts constrained options. The size counts as not
    // offered, so there would be nothing to repair later.
    EXPECT_FALSE(paper.setCurrentValue(u"custompapersize12", SetDeferred));
    paper.applyCustomPaperSize(u"12");
    EXPECT_TRUE(paper.setCurrentValue(u"custompapersize12", SetNow));
}

TEST_F(PickOneItemTest, valueChoicesKeepWhatTheItemOffers) {
    const PickOneItem& item = model.pickOne(u"tray", {u"a", u"b", u"c"});
    // If the item offers the value, the names are cleared. Otherwise the value is emptied and the
    // names are cut down to those on offer: c, a, c becomes a, c, c, so a duplicate stays. The
    // result is false only if nothing is left.
    const struct {
        std::u16string value;
        WideStrings names;
        bool expected;
        std::u16string expectedValue;
        WideStrings expectedNames;
    } cases[] = {
        {u"b", {u"c", u"x", u"a"}, true, u"b", {}},
        {u"x", {u"c", u"a", u"c"}, true, u"", {u"a", u"c", u"c"}},
        {u"x", {u"y"}, false, u"", {}},
    };
    // Each case is copied because valueChoices changes both of its arguments.
    for (auto c : cases) {
        EXPECT_EQ(item.valueChoices(c.value, c.names), c.expected);
        EXPECT_EQ(c.value, c.expectedValue);
        EXPECT_EQ(c.names, c.expectedNames);
    }
}

TEST_F(PickOneItemTest, dataItemsCarryTheValueOfTheCurrentOption) {
    PickOneItem::Options options;
    options.push_back(makeOptionElement({.name = u"off", .dataValues = {{0, u"0"}}}));
    options.push_back(makeOptionElement({.name = u"on", .dataValues = {{0, u"3"}, {1, u"x"}}}));
    // The first number in dataInfos and in dataValues ties the two together: for the option on, 0
    // gives a short with the text 3, and 1 gives a char with the text x.
    PickOneItem item({.name = u"stamp",
                      .defaultText = u"off",
                      .dataInfos = {{0, 12, u"short", 2}, {1, 14, u"char", 1}}},
                     std::move(options));
    item.setCurrentValue(u"on", SetNow);
    const auto items = item.dataItems();
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].offset, -1);
    EXPECT_EQ(items[0].type, u"short");
    EXPECT_EQ(items[0].value, u"3");
    EXPECT_EQ(items[1].value, u"x");
}
