// What conditions, selectors and customization rules do to the items that carry them.
#include <gmock/gmock.h>

#include "model/customization_rule.h"
#include "model/feature_items.h"
#include "model/inner_item_value_applier.h"
#include "model/storage_item.h"
#include "model/string_item.h"
#include "small_model.h"

using ::testing::ElementsAre;

namespace {

// GoogleTest makes a new fixture for each test, so items added to model don't carry over. Tests
// that loop over cases make their own SmallModel in the loop, since their cases add items under
// the same names.
struct ItemRulesTest : ::testing::Test {
    SmallModel model;
};

// Gives a braced list the type ItemSelectors, so that case tables and pickOne calls can write
// selectors inline. The elements of an initializer_list are const, so the selectors are copied
// here, not moved.
ItemSelectors list(std::initializer_list<ItemSelector> selectors) {
    return selectors;
}

// The first argument is the value that the rule sets, the others are further values that it
// permits. With lockTo(u"book", {u"calendar"}) an item starts at book and may still change to
// calendar.
std::unique_ptr<CustomizationRule> lockTo(std::u16string value, WideStrings others = {}) {
    return std::make_unique<CustomizationRule>(std::move(value), std::move(others));
}

}  // namespace

TEST_F(ItemRulesTest, conditionsCompareWithTheItemsValue) {
    model.pickOne(u"duplex", {u"on", u"off"});
    // The item holds on, its first option. Comparison is case sensitive, so On doesn't match it. A
    // name without an item fails == and != alike and satisfies only "is nothing", so a rule with
    // "tray3 != off" doesn't come into force on a model without that tray.
    const struct {
        std::u16string expression;
        bool expected;
    } cases[] = {
        {u"duplex == on", true},         {u"duplex == off", false}, {u"duplex == On", false},
        {u"duplex != off", true},        {u"duplex != on", false},  {u"duplex is nothing", false},
        {u"tray3 is nothing", true},     {u"tray3 == off", false},  {u"tray3 != off", false},
        {u"@all_mediatype != x", false}, {u"@unknown != x", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(model.condition(c.expression).evaluate(), c.expected)
            << std::string(c.expression.begin(), c.expression.end());
}

TEST_F(ItemRulesTest, aConditionFindsAnItemThatIsAddedLater) {
    // No item is called tray3 yet. The condition has to look the name up when it is evaluated,
    // because a lookup made here would find nothing and keep that result.
    ItemReference condition = model.condition(u"tray3 == on");
    EXPECT_FALSE(condition.evaluate());
    model.pickOne(u"tray3", {u"on"});
    EXPECT_TRUE(condition.evaluate());
}

TEST_F(ItemRulesTest, aFilterTakesTheItemsPlaceInConditionsToo) {
    // Has the same name as the item that it replaces but another value. The member wrapped takes
    // over ownership of the displaced item, which replace hands back.
    struct Filter : StorageItem {
        Filter() : StorageItem(u"tray", u"", u"filtered") {}
        std::unique_ptr<CapsItem> wrapped;
    };
    PickOneItem& tray = model.pickOne(u"tray", {u"plain"});
    model.pickOne(u"other", {u"x"});
    ItemReference condition = model.condition(u"tray == filtered");
    EXPECT_FALSE(condition.evaluate());

    auto filter = std::make_unique<Filter>();
    // The reference has to be taken before the move, which leaves the pointer empty.
    Filter& placed = *filter;
    // Dropping the returned pointer would destroy the old item, and the later checks still use the
    // reference tray.
    placed.wrapped = model.table.replace(tray, std::move(filter));
    EXPECT_EQ(placed.wrapped.get(), &tray);
    EXPECT_EQ(model.table.find(u"tray"), &placed);
    // The condition was made and evaluated while plain was the value. It holds now only if it goes
    // through the table again and doesn't keep a pointer to the former item.
    EXPECT_TRUE(condition.evaluate());
    EXPECT_EQ(model.table.replace(tray, nullptr), nullptr) << "it isn't in the table any more";
}

TEST_F(ItemRulesTest, aSelectorStopsAtTheFirstConditionThatFails) {
    model.pickOne(u"a", {u"1"});
    // The item a holds 1, so the first condition fails and the second would hold. One failure is
    // enough to put the selector out of force.
    ItemSelector selector = model.when({u"a == 2", u"a == 1"}, XmlValue(u"v"));
    EXPECT_FALSE(selector.evaluate());
    EXPECT_FALSE(selector.activeRule().inForce);
    // The active rule lists no conditions once one has failed, while the declared rule still gives
    // both of them and the value v, whatever the state of the items.
    EXPECT_TRUE(selector.activeRule().conditions.empty());
    EXPECT_EQ(selector.declaredRule().conditions.size(), 2u);
    EXPECT_EQ(selector.declaredRule().text, u"v");
    // Without conditions there is nothing that can fail, so such a selector is in force. The cases
    // of the next test rely on this.
    EXPECT_TRUE(model.when({}).evaluate());
}

TEST_F(ItemRulesTest, theFirstActiveSelectorSetsTheValueTheLastOneHides) {
    const XmlValue none;
    // For the value, the first selector in force decides even if it names none: in the second case
    // c is not used and the item keeps a. For hiding, the last selector in force that says
    // something decides: yes followed by no shows the item, yes followed by a selector that is
    // silent leaves it hidden.
    const struct {
        ItemSelectors selectors;
        std::u16string expected;
        bool setByCondition, hidden;
    } cases[] = {
        {list({model.when({}, XmlValue(u"b")), model.when({}, XmlValue(u"c"))}), u"b", true, false},
        {list({model.when({}), model.when({}, XmlValue(u"c"))}), u"a", false, false},
        {list({model.when({u"x == 1"}, XmlValue(u"b")), model.when({}, XmlValue(u"c"))}), u"c",
         true, false},
        {list({model.when({}, none, XmlValue(u"yes")), model.when({}, none, XmlValue(u"no"))}),
         u"a", false, false},
        {list({model.when({}, none, XmlValue(u"yes")), model.when({})}), u"a", false, true},
    };
    for (const auto& c : cases) {
        SmallModel fresh;
        PickOneItem& item = fresh.pickOne(u"item", {u"a", u"b", u"c"}, c.selectors);
        item.evaluate();
        const ItemDetail detail = item.detail();
        EXPECT_EQ(detail.currentValue, c.expected);
        EXPECT_EQ(detail.setByCondition, c.setByCondition);
        EXPECT_EQ(detail.hidden, c.hidden);
        // In each case at least one selector is in force, and that counts as constrained even if
        // neither the value nor the visibility changes.
        EXPECT_TRUE(detail.constrained);
    }
}

TEST_F(ItemRulesTest, hidingEndsWithItsSelector) {
    PickOneItem& tray = model.pickOne(u"tray", {u"off", u"on"});
    CapsItem& item =
        model.pickOne(u"item", {u"a"}, list({model.when({u"tray == on"}, {}, XmlValue(u"no"))}));
    // This is the item's own state. The selector overrides it while tray is on and must not
    // overwrite it: with tray at off again, the item has to be hidden without another call of
    // setHidden.
    item.setHidden(true);
    tray.setCurrentValue(u"on", SetNow);
    item.evaluate();
    EXPECT_FALSE(item.isHidden());
    tray.setCurrentValue(u"off", SetNow);
    item.evaluate();
    EXPECT_TRUE(item.isHidden());
}

TEST_F(ItemRulesTest, aRuleHoldsAPickOneItemToItsValues) {
    PickOneItem& item = model.pickOne(u"duplex", {u"off", u"book", u"calendar", u"other"});
    ASSERT_TRUE(item.attachRule(lockTo(u"book", {u"calendar"})));
    // An item takes one rule at a time. The second is refused, and the checks that follow show
    // that book and calendar still apply.
    EXPECT_FALSE(item.attachRule(lockTo(u"off")));

    // The item starts at off, which the rule doesn't permit, so the evaluation moves it to the
    // rule's own value.
    item.evaluate();
    EXPECT_EQ(item.currentValue(), u"book");
    EXPECT_FALSE(item.setCurrentValue(u"other", SetNow));
    EXPECT_TRUE(item.setCurrentValue(u"calendar", SetNow));
    // The value calendar is permitted, so another evaluation must leave it alone and not force
    // book again.
    item.evaluate();
    EXPECT_EQ(item.currentValue(), u"calendar");

    std::vector<bool> locked;
    for (const auto& option : optionsOf(item))
        locked.push_back(option.locked);
    // The options are in the order off, book, calendar, other. The two outside the rule are
    // locked, the two that it permits are free.
    EXPECT_THAT(locked, ElementsAre(true, false, false, true));

    // While the rule is attached, a reset leads to the rule's value and not to the item's default,
    // which is off.
    EXPECT_TRUE(item.resetCurrentValue());
    EXPECT_EQ(item.currentValue(), u"book");
    // Detaching gives the default back at once, without an evaluation in between, and lifts the
    // limit on the choices.
    item.detachRule();
    EXPECT_EQ(item.currentValue(), u"off");
    EXPECT_TRUE(item.setCurrentValue(u"other", SetNow));
}

TEST_F(ItemRulesTest, aResetReturnsToWhatTheRuleAllows) {
    for (const WideStrings& allowed : {WideStrings{u"book", u"calendar"}, {u"book", u"off"}}) {
        SmallModel fresh;
        PickOneItem& item = fresh.pickOne(u"duplex", {u"off", u"book", u"calendar"});
        // The rule names no value of its own here, only permitted ones, so a reset has to choose
        // among those.
        item.attachRule(lockTo(u"", allowed));
        item.setCurrentValue(allowed.back(), SetNow);
        EXPECT_TRUE(item.resetCurrentValue());
        item.evaluate();
        // The default off is used if the rule permits it, otherwise the first permitted value.
        // With book and calendar the item goes from calendar to book; with book and off it stays
        // at off.
        EXPECT_EQ(item.currentValue(), allowed.back() == u"off" ? u"off" : u"book");
    }
}

TEST_F(ItemRulesTest, aRuleFixesAText) {
    StringItem item({.name = u"usercode"}, {{StringLimits{0, 8, u"alphanumeric"}, {}}});
    auto rule = lockTo(u"abc");
    // The item takes over the rule in the next line and the local pointer becomes empty, so the
    // reference is needed to reach the rule afterwards.
    const CustomizationRule& attached = *rule;
    item.attachRule(std::move(rule));
    // The item isn't in a table, so the rule is applied to it directly.
    attached.applyToItem(item);
    EXPECT_EQ(item.currentValue(), u"abc");
    EXPECT_FALSE(item.setCurrentValue(u"def", SetNow));
    EXPECT_TRUE(item.detail().customizationFixed);
    item.detachRule();
    EXPECT_EQ(item.currentValue(), u"");
}

TEST_F(ItemRulesTest, generatedFeaturesTakeTheFirstMatchingUse) {
    PickOneItem& tray3 = model.pickOne(u"tray3", {u"absent", u"installed"});
    PickOneItem& tray4 = model.pickOne(u"tray4", {u"absent", u"installed"});
    // Each use names an option, the item to look at and the value that this item must have. The
    // trays are added first and are found through the table.
    CapsItem& feature = model.add(createPickOneItems(
        u"feature", {{u"alpha", u"tray3", u"installed"}, {u"beta", u"tray4", u"installed"}},
        model.table, nullptr));
    // The data value is the position of the chosen use: alpha is 0 and beta is 1. If no use
    // matches, the value is 0 and the data is empty, which keeps it apart from alpha. If both
    // match, the earlier one wins.
    const struct {
        const char16_t *tray3, *tray4, *expected, *data;
    } cases[] = {
        {u"absent", u"absent", u"0", u""},
        {u"installed", u"absent", u"alpha", u"0"},
        {u"absent", u"installed", u"beta", u"1"},
        {u"installed", u"installed", u"alpha", u"0"},
    };
    for (const auto& c : cases) {
        tray3.setCurrentValue(c.tray3, SetNow);
        tray4.setCurrentValue(c.tray4, SetNow);
        feature.evaluate();
        EXPECT_EQ(feature.currentValue(), c.expected);
        EXPECT_EQ(feature.dataItems().at(0).value, c.data);
    }
}

TEST_F(ItemRulesTest, innerItemsDecideOnColour) {
    const struct {
        const char16_t* innerType;  // null: no such item
        WideStrings colorBwOptions;
        // The first option is the default, so a result of unset shows an item that still has its
        // default. Without the inner item this goes for printer_colorspec, while colorspec becomes
        // color. The type other splits the two: colorspec becomes monochrome and printer_colorspec
        // becomes color.
        const char16_t *colorSpec, *printerColorSpec, *colorBw;
    } cases[] = {
        {nullptr, {u"blackandwhite", u"color"}, u"color", u"unset", u"blackandwhite"},
        {u"monochrome",
         {u"color", u"blackandwhite"},
         u"monochrome",
         u"monochrome",
         u"blackandwhite"},
        {u"color", {u"color", u"blackandwhite"}, u"color", u"color", u"color"},
        {u"other", {u"auto", u"blackandwhite"}, u"monochrome", u"color", u"auto"},
    };
    for (const auto& c : cases) {
        SmallModel fresh;
        const WideStrings words{u"unset", u"color", u"monochrome"};
        const CapsItem& colorSpec = fresh.pickOne(u"colorspec", words);
        const CapsItem& printerColorSpec = fresh.pickOne(u"printer_colorspec", words);
        // The order of the options sets the starting value. For monochrome it starts at color, so
        // the result blackandwhite can only come from the applier.
        const CapsItem& colorBw = fresh.pickOne(u"colorbw", c.colorBwOptions);
        if (c.innerType)
            fresh.pickOne(u"geneinneritem_modelcolortype", {c.innerType});
        InnerItemValueApplier(fresh.table).apply();
        EXPECT_EQ(colorSpec.currentValue(), c.colorSpec);
        EXPECT_EQ(printerColorSpec.currentValue(), c.printerColorSpec);
        EXPECT_EQ(colorBw.currentValue(), c.colorBw);
    }
}
