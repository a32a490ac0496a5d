/*
 * Checks the filters that an action description puts in front of items. Chains set another item
 * when theirs takes a trigger value, corrections force a value while their conditions hold, and
 * conversion chains keep lengths in two units in step. install() writes the driver archive,
 * loadModel() reads the item table from it and then adds the filters, and start() does both. Tests
 * set items through the table, call evaluateAllItems() where corrections have to act, and compare
 * a, b, c and d as four digits.
 */
#include "model/action_filters.h"

#include <gmock/gmock.h>

#include "database/description_fixture.h"
#include "input/byte_stream.h"
#include "model/chain_filter.h"
#include "model/conversion_chain_filter.h"
#include "model/correction_filter.h"
#include "model/pick_one_item.h"

namespace {

// Items "a" to "e" with the options 0 to 3, and the ranges "mm", "inch" and "point".
constexpr char items[] = R"(
    <item name="a" category="feature" type="pickone" default="0" priority="1">OPTIONS</item>
    <item name="b" category="feature" type="pickone" default="0" priority="2">OPTIONS</item>
    <item name="c" category="feature" type="pickone" default="0" priority="3">OPTIONS</item>
    <item name="d" category="feature" type="pickone" default="0" priority="4">OPTIONS</item>
    <item name="mm" category="feature" type="range" default="2100" priority="5">
      <range min="900" max="3200" step="1" magnification="1"/></item>
    <item name="inch" category="feature" type="range" default="827" priority="6">
      <range min="400" max="1200" step="1" magnification="2"/></item>
    <item name="point" category="feature" type="range" default="10" priority="7">
      <range min="-9999" max="9999" step="1" magnification="0"/></item>)";

std::string describeItems() {
    std::string text = items;
    // The loop ends because the replacement doesn't contain the word it looks for.
    for (std::size_t at; (at = text.find("OPTIONS")) != text.npos;)
        text.replace(
            at, 7, "<pickone name='0'/><pickone name='1'/><pickone name='2'/><pickone name='3'/>");
    return text;
}

// An item that a rule holds at 1 while the condition holds.
std::string follower(const char* name, const char* priority, const char* condition) {
    return std::string("<item name='") + name +
           "' category='feature' type='pickone' default='0' priority='" + priority +
           "'><constraint fixvalue='1'><condition expression='" + condition +
           "'/></constraint><pickone name='0'/><pickone name='1'/></item>";
}

class ActionFilters : public DescriptionTest {
protected:
    void install(const std::string& actions, const std::string& moreItems = "",
                 unsigned short year = 2024) {
        writeArchive(driverArchive,
                     {{u"model.psd", toBytes("<psd version='1.2'><model id='Model'>" +
                                             describeItems() + moreItems + "</model></psd>")},
                      {u"innerdata.psd", shared},
                      {u"actiondata.psd", toBytes("<actionpsd>" + actions + "</actionpsd>")}});
        // The archive always gets the same time unless a test passes another year, so an archive
        // written again looks unchanged. That is what lets a stored copy of the actions count for
        // it.
        ASSERT_TRUE(setFileTimeLocked(driverArchive, {year, 12, 5, 10, 20, 30}));
    }

    bool loadModel() {
        const CDB_DataAccess_S access = host.dataAccess();
        // This replaces the former table, so references got from item() before have to be fetched
        // again.
        table = load(u"Model");
        return loadActionFilters(accessor, *table, DataAccessAdapter(&access), u"Model",
                                 driverArchive, getArchivesState(driverArchive, extensionArchive));
    }

    void start(const std::string& actions) {
        install(actions);
        ASSERT_TRUE(loadModel());
    }

    // The name has to be in the table, as the result of the search is used unchecked.
    CapsItem& item(std::u16string_view name) { return *table->find(name); }

    // The values of a, b, c and d.
    std::u16string values() {
        std::u16string all;
        for (const auto* name : {u"a", u"b", u"c", u"d"})
            all += item(name).currentValue();
        return all;
    }

    std::unique_ptr<ItemTable> table;
};

TEST_F(ActionFilters, StandInFrontOfTheirItemInAFixedOrder) {
    start(R"(<item name="a"><conversionchain target="point" type="mmtopoint_round"/>
                <correction value="1"><condition expression="b == 1"/></correction>
                <chain trigger="2" target="c" value="2"/></item>
             <item name="b"><chain trigger="2" target="c" value="3"/></item>
             <item name="a"><chain trigger="3" target="c" value="3"/></item>
             <item name="d"/><item name="unknown"><chain trigger="1" target="a" value="1"/></item>)");
    CapsItem& outermost = item(u"a");
    ASSERT_TRUE(dynamic_cast<ConversionChainFilter*>(&outermost));
    CapsItem& middle = outermost.wrappedItem();
    ASSERT_TRUE(dynamic_cast<CorrectionFilter*>(&middle));
    CapsItem& inner = middle.wrappedItem();
    ASSERT_TRUE(dynamic_cast<ChainFilter*>(&inner));
    CapsItem& base = outermost.baseItem();
    // One chain filter serves both elements of "a", as there is nothing between it and the base
    // item. The empty element of "d" adds no filter, and the one for an unknown item is passed
    // over.
    EXPECT_EQ(&inner.wrappedItem(), &base);
    EXPECT_TRUE(dynamic_cast<PickOneItem*>(&base));
    EXPECT_EQ(&item(u"d"), &item(u"d").baseItem());

    // Both elements of "a" act.
    item(u"a").setCurrentValue(u"3", SetNow);
    EXPECT_EQ(values(), u"3030");

    // Questions to the outermost filter are answered by the item at the bottom.
    EXPECT_EQ(outermost.detail().kindName, u"pickone");
    EXPECT_EQ(outermost.priority(), 1);
    EXPECT_TRUE(outermost.hasOption(u"3"));
    EXPECT_TRUE(outermost.staticInfo().options.size() == 4);

    outermost.setHidden(true);
    EXPECT_FALSE(outermost.isHidden());
    outermost.lock();
    EXPECT_FALSE(outermost.setCurrentValue(u"1", SetNow));
    // The lock went through all filters to the base item, so going round them doesn't help.
    EXPECT_FALSE(base.setCurrentValue(u"1", SetNow));
}

TEST_F(ActionFilters, ChainsFollowATriggerThatTakesEffectAtOnce) {
    start(R"(<item name="a"><chain trigger="1" target="b" value="1"/>
                <chain trigger="1" target="d" value="1"><condition expression="c == 3"/></chain>
                <chain trigger="@refitem:d" target="b" value="3"/></item>
             <item name="b"><chain trigger="1" target="c" value="@refitem:a"/></item>)");
    // A deferred value starts no chains, so b stays at 0 although 1 is its trigger.
    item(u"a").setCurrentValue(u"1", SetDeferred);
    EXPECT_EQ(values(), u"1000");
    item(u"a").setCurrentValue(u"2", SetNow);
    EXPECT_EQ(values(), u"2000");
    item(u"a").setCurrentValue(u"1", SetNow);
    // a = 1 sets b to 1, whose own chain copies the value of a into c. The second chain wants c at
    // 3 and is skipped.
    EXPECT_EQ(values(), u"1110");
    item(u"c").setCurrentValue(u"3", SetNow);
    // The chain of "b" has changed "c" before the second chain of "a" looks at it.
    item(u"a").setCurrentValue(u"1", SetNow);
    EXPECT_EQ(values(), u"1110");
    // The third chain's trigger is whatever d holds. That is 0 here, so a = 0 matches it and b
    // becomes 3.
    item(u"a").setCurrentValue(u"0", SetNow);
    EXPECT_EQ(values(), u"0310");
    EXPECT_FALSE(item(u"a").setCurrentValue(u"unknown", SetNow));
}

TEST_F(ActionFilters, AValueThatARuleChoseStartsItsOwnChains) {
    install(R"(<item name="e"><chain trigger="1" target="a" value="1"/>
                  <chain trigger="0" target="b" value="1"/></item>)",
            "<item name='e' category='feature' type='pickone' default='2' priority='8'>"
            "<constraint fixvalue='1'><condition expression='e == 0'/></constraint>"
            "<pickone name='0'/><pickone name='1'/><pickone name='2'/></item>");
    ASSERT_TRUE(loadModel());
    // The rule turns the 0 into 1 before the chains look at it. So the chain for 1 runs and sets
    // a, while the one for 0 leaves b alone.
    EXPECT_TRUE(item(u"e").setCurrentValue(u"0", SetNow));
    EXPECT_EQ(values(), u"1000");
}

// "e" is evaluated before "f", which it depends on, so one evaluation isn't enough for both.
TEST_F(ActionFilters, AnItemWithChainsBringsTheOthersUpToDate) {
    // Nothing sets a to 3 here; the chain is there just to give "a" a filter. On a first pass e
    // still sees f at 0, and then f turns to 1. It takes another pass to turn e.
    install(R"(<item name="a"><chain trigger="3" target="b" value="3"/></item>)",
            follower("e", "8", "f == 1") + follower("f", "9", "a == 1"));
    ASSERT_TRUE(loadModel());
    item(u"a").setCurrentValue(u"1", SetNow);
    table->evaluateAllItems();
    EXPECT_EQ(item(u"e").currentValue(), u"1");
}

// Rules make "e" and "f" follow "b" and "c".
TEST_F(ActionFilters, ChainsKnowWhatEarlierOnesLedTo) {
    install(R"(<item name="a"><chain trigger="1" target="b" value="1"/>
                  <chain trigger="1" target="c" value="1"><condition expression="e == 1"/></chain>
                  <chain trigger="1" target="d" value="1"><condition expression="f == 1"/></chain></item>
               <item name="b"><chain trigger="3" target="a" value="3"/></item>
               <item name="c"><chain trigger="3" target="a" value="3"/></item>)",
            follower("e", "8", "b == 1") + follower("f", "9", "c == 1"));
    ASSERT_TRUE(loadModel());
    // b = 1 makes the rule turn e to 1, which lets the second chain set c. That turns f to 1,
    // which lets the third set d. Had the rules not been applied between the chains, c and d would
    // stay at 0. The chains of b and c wait for 3 and don't run.
    item(u"a").setCurrentValue(u"1", SetNow);
    EXPECT_EQ(values(), u"1111");
}

// Each correction makes the next one apply, against the order of evaluation.
TEST_F(ActionFilters, NoCorrectionComesAnEvaluationLate) {
    start(
        R"(<item name="a"><correction value="1"><condition expression="b == 1"/></correction></item>
             <item name="b"><correction value="1"><condition expression="c == 1"/></correction></item>
             <item name="c"><correction value="1"><condition expression="d == 1"/></correction>
                <chain trigger="2" target="a" value="2"/></item>)");
    item(u"d").setCurrentValue(u"1", SetNow);
    // A single pass by priority asks a before b and b before c, so it would correct c alone and
    // end at 0011. One call has to get to 1111.
    table->evaluateAllItems();
    EXPECT_EQ(values(), u"1111");
}

TEST_F(ActionFilters, CorrectionsStartChains) {
    start(R"(<item name="b"><correction value="1"><condition expression="d == 1"/></correction>
                <chain trigger="1" target="a" value="1"><condition expression="c == 1"/></chain></item>
             <item name="c"><correction value="1"><condition expression="d == 1"/></correction></item>)");
    // d = 1 corrects both b and c. The chain of b needs c at 1, yet b comes before c in the order
    // of evaluation, so the chain must still take effect once c has been corrected.
    item(u"d").setCurrentValue(u"1", SetNow);
    table->evaluateAllItems();
    EXPECT_EQ(values(), u"1111");
    // What a chain decided is held as well.
    item(u"a").setCurrentValue(u"0", SetNow);
    // b is still held at 1, and its chain brings a back from 0.
    table->evaluateAllItems();
    EXPECT_EQ(values(), u"1111");
}

TEST_F(ActionFilters, CorrectionsWinAtEveryEvaluation) {
    start(R"(<item name="a"><correction value="1"><condition expression="b != 0"/></correction>
                <correction value="2"><condition expression="b == 2"/>
                    <condition expression="c is here"/><condition expression="c"/></correction>
                <correction value="3"><condition expression="b == 3 more words"/></correction></item>)");
    table->evaluateAllItems();
    EXPECT_EQ(values(), u"0000");
    item(u"b").setCurrentValue(u"3", SetNow);
    table->evaluateAllItems();
    // With b at 3 the first and the last correction both apply, and the later one wins. The words
    // behind the comparison don't disturb it.
    EXPECT_EQ(values(), u"3300");
    // Setting a corrected item succeeds, and the value stands until the next evaluation.
    EXPECT_TRUE(item(u"a").setCurrentValue(u"0", SetNow));
    EXPECT_EQ(values(), u"0300");
    table->evaluateAllItems();
    EXPECT_EQ(values(), u"3300");
    // "is" only holds for a missing item.
    item(u"b").setCurrentValue(u"2", SetNow);
    table->evaluateAllItems();
    // All conditions of a correction must hold. b is 2, but c exists, so "c is here" fails and the
    // second correction is out. The first still applies and gives 1.
    EXPECT_EQ(values(), u"1200");
}

constexpr char bothUnits[] = R"(
    <item name="mm"><conversionchain target="inch" type="mmtoinch_round"/></item>
    <item name="inch"><conversionchain target="mm" type="inchtomm_round"/></item>)";

TEST_F(ActionFilters, UnitsFollowEachOther) {
    start(bothUnits);
    item(u"mm").setCurrentValue(u"2000", SetNow);
    // The items count tenths of a millimetre and hundredths of an inch: 200.0 mm is 7.874 inch,
    // hence 787.
    EXPECT_EQ(item(u"inch").currentValue(), u"787");
    item(u"inch").setCurrentValue(u"1000", SetNow);
    EXPECT_EQ(item(u"mm").currentValue(), u"2540");
    // As near as the other item's limits allow.
    item(u"mm").setCurrentValue(u"3200", SetNow);
    // 320.0 mm would be 1260, but the item ends at 1200. Below, 90.0 mm would be 354 and is raised
    // to 400.
    EXPECT_EQ(item(u"inch").currentValue(), u"1200");
    item(u"mm").setCurrentValue(u"900", SetNow);
    EXPECT_EQ(item(u"inch").currentValue(), u"400");
    // The limits of the item being set aren't softened in this way: 10 is under 900 and is
    // refused.
    EXPECT_FALSE(item(u"mm").setCurrentValue(u"10", SetNow));
    // The default is converted too, so resetting "inch" below gives 1000, and "mm" follows with
    // 2540.
    EXPECT_TRUE(item(u"mm").setDefault(u"2540"));
    item(u"inch").setCurrentValue(u"500", SetNow);
    item(u"inch").resetCurrentValue();
    EXPECT_EQ(item(u"inch").currentValue(), u"1000");
    EXPECT_EQ(item(u"mm").currentValue(), u"2540");
}

TEST_F(ActionFilters, ALockHoldsInEveryUnit) {
    start(bothUnits);
    item(u"mm").lock();
    // A locked length can't be changed through its other unit either, whether the value is to act
    // at once or later.
    for (const int mode : {SetNow, SetDeferred}) {
        EXPECT_FALSE(item(u"inch").setCurrentValue(u"500", mode));
        EXPECT_EQ(item(u"mm").currentValue(), u"2100");
        EXPECT_EQ(item(u"inch").currentValue(), u"827");
    }
}

TEST_F(ActionFilters, ConversionSparesWhatTheSameBatchSet) {
    start(bothUnits);
    item(u"mm").setCurrentValue(u"2540", SetDeferred);
    // Conversion doesn't wait for the evaluation, even for a deferred value.
    EXPECT_EQ(item(u"inch").currentValue(), u"1000");
    item(u"inch").setCurrentValue(u"500", SetDeferred);
    // "mm" was set in this same batch, so the 500 for "inch" doesn't overwrite it with 1270.
    EXPECT_EQ(item(u"mm").currentValue(), u"2540");
    // Both have had their turn.
    item(u"inch").setCurrentValue(u"600", SetDeferred);
    EXPECT_EQ(item(u"mm").currentValue(), u"1524");

    item(u"mm").setCurrentValue(u"2000", SetDeferred);
    // Evaluating ends the batch. "mm" counts as set no longer and follows "inch" again: 5.00 inch
    // is 127.0 mm.
    table->evaluateAllItems();
    item(u"inch").setCurrentValue(u"500", SetDeferred);
    EXPECT_EQ(item(u"mm").currentValue(), u"1270");
}

TEST_F(ActionFilters, ConvertRoundsHalfAwayFromZero) {
    // Points are counted in tenths, so 100 for one inch gives 720. 2100 becomes 827, but 827 comes
    // back as 2101, because 8.27 inch is 210.058 mm. A text that is no number counts as 0, and a
    // type without "_round" converts to nothing.
    const struct {
        const char16_t* type;
        const char16_t* from;
        const char16_t* to;
    } cases[] = {
        {u"mmtoinch_round", u"2100", u"827"}, {u"inchtomm_round", u"827", u"2101"},
        {u"mmtopoint_round", u"10", u"28"},   {u"inchtopoint_round", u"100", u"720"},
        {u"pointtomm_round", u"720", u"254"}, {u"pointtoinch_round", u"36", u"5"},
        {u"inchtomm_round", u"-1", u"-3"},    {u"inchtomm_round", u"wide", u"0"},
        {u"mmtoinch", u"2100", u""},
    };
    for (const auto& [type, from, to] : cases)
        EXPECT_EQ(ConversionEntry(u"", type, {}).convert(from), to);
}

// Two chains from each of many items to the next double the work at every step.
std::string ladder(int steps) {
    std::string text;
    for (int i = 0; i < steps; ++i) {
        const std::string next =
            "<chain trigger='1' target='l" + std::to_string(i + 1) + "' value=";
        // The 0 comes first, so that the 1 behind it is a change for the next item. Followed
        // blindly, the two chains with 1 would run the last of 60 steps 2^60 times.
        text += "<item name='l" + std::to_string(i) + "'>" + next + "'0'/>" + next + "'1'/>" +
                next + "'1'/></item>";
    }
    return text;
}

std::string ladderItems(int steps) {
    std::string text;
    // One item more than there are steps, since the last chain needs a target too.
    for (int i = 0; i <= steps; ++i)
        text += "<item name='l" + std::to_string(i) +
                "' category='feature' type='pickone' default='0'><pickone name='0'/>"
                "<pickone name='1'/></item>";
    return text;
}

TEST_F(ActionFilters, DescriptionsThatReferToThemselvesComeToAnEnd) {
    const auto all = [](const std::string& actions) {
        std::string text;
        for (const char* name : {"a", "b", "c", "d"})
            text += "<item name='" + std::string(name) + "'>" + actions + "</item>";
        return text;
    };
    // Given to a, b, c and d alike, these send 1 and 2 round in circles, with each item also
    // naming itself as a target.
    const std::string toEach = R"(
        <chain trigger="1" target="a" value="2"/><chain trigger="2" target="b" value="1"/>
        <chain trigger="2" target="c" value="1"/><chain trigger="1" target="d" value="2"/>)";
    const struct {
        std::string actions;
        const char16_t* start;
        const char16_t* values;
    } cases[] = {
        {R"(<item name="a"><chain trigger="1" target="a" value="1"/></item>)", u"a", u"1000"},
        {R"(<item name="a"><chain trigger="1" target="b" value="1"/></item>
            <item name="b"><chain trigger="1" target="a" value="1"/></item>)",
         u"a", u"1100"},
        {R"(<item name="a"><chain trigger="1" target="b" value="1"/><correction value="1"/></item>
            <item name="b"><chain trigger="1" target="a" value="2"/><correction value="1"/></item>)",
         u"c", nullptr},
        {all(toEach), u"a", nullptr},
        {all(toEach + "<correction value='1'/><correction value='2'/>"), u"a", nullptr},
        {ladder(60), u"l0", nullptr},
        {ladder(2000), u"l0", nullptr},
    };
    for (const auto& [actions, start, expected] : cases) {
        // All these archives carry the same time, so the stored actions of the case before would
        // otherwise be used again.
        host.values.clear();
        // Only the long ladder mentions l1999, which tells how many items the model needs.
        install(actions, ladderItems(actions.find("'l1999'") == actions.npos ? 60 : 2000));
        ASSERT_TRUE(loadModel());
        EXPECT_TRUE(item(start).setCurrentValue(u"1", SetNow));
        // Where no values are given, it matters only that the calls return.
        if (expected) {
            EXPECT_EQ(values(), expected);
        }
        table->evaluateAllItems();
    }
}

TEST_F(ActionFilters, TheStoredCopyActsLikeTheDescription) {
    const std::string actions = R"(
        <item name="a"><chain trigger="1" target="b" value="1"/>
            <correction value="2"><condition expression="d == 3"/></correction></item>
        <item name="later"><chain trigger="1" target="c" value="1"/></item>)";
    install(actions + bothUnits);
    // Runs a chain, a correction and a conversion in turn. a = 1 gives 1100, d = 3 then corrects a
    // to 2 for 2103, and 254.0 mm is 1000 in the other unit. It expects a freshly loaded table
    // with the defaults.
    const auto act = [this] {
        item(u"a").setCurrentValue(u"1", SetNow);
        std::u16string outcome = values();
        item(u"d").setCurrentValue(u"3", SetNow);
        table->evaluateAllItems();
        item(u"mm").setCurrentValue(u"2540", SetNow);
        return outcome + u" " + values() + u" " + item(u"inch").currentValue();
    };
    ASSERT_TRUE(loadModel());
    const std::u16string parsed = act();
    EXPECT_EQ(parsed, u"1100 2103 1000");
    // Kept here because later loads can replace the stored copy.
    const Bytes copy = host.values[u"CDB_ACTIONPSD"];

    // As long as the archive keeps its time the copy counts, also for items that came later.
    install("",
            "<item name='later' category='feature' type='pickone' default='0'>"
            "<pickone name='0'/><pickone name='1'/></item>");
    ASSERT_TRUE(loadModel());
    // The archive now holds no actions at all, so what acts here can only come from the stored
    // copy.
    EXPECT_EQ(act(), parsed);
    item(u"later").setCurrentValue(u"1", SetNow);
    // "later" wasn't in the model when the copy was made, so the copy must have kept its chain all
    // the same.
    EXPECT_EQ(item(u"c").currentValue(), u"1");
    install("", "", 2025);
    ASSERT_TRUE(loadModel());
    // Another time makes the copy stale. The actions are read from the archive again, which has
    // none, and "a" stands without filters.
    EXPECT_EQ(&item(u"a"), &item(u"a").baseItem());

    // A damaged copy is made anew, whole. One that ends between two filters looks like a good one.
    install(actions + bothUnits);
    ByteStream stream;
    ASSERT_TRUE(stream.loadCompressed(copy));
    const Bytes whole = stream.bytes();
    // Cuts the unpacked copy at every eleventh byte, from empty onwards, and packs it again, so
    // that the packing itself is intact and only the content ends early.
    for (std::size_t size = 0; size < whole.size(); size += 11) {
        host.values[u"CDB_ACTIONPSD"] =
            ByteStream(Bytes(whole.begin(), whole.begin() + size)).compress();
        ASSERT_TRUE(loadModel());
        ASSERT_EQ(act(), parsed) << size;
    }
    // The last round's copy was made anew from the archive and has to equal the first byte for
    // byte.
    EXPECT_EQ(host.values[u"CDB_ACTIONPSD"], copy);
}

TEST_F(ActionFilters, AreOptional) {
    // The broken XML makes loading the filters fail, but the table was loaded before that and its
    // items work without them.
    install("<item");
    EXPECT_FALSE(loadModel());
    EXPECT_EQ(&item(u"a"), &item(u"a").baseItem());
}

}  // namespace
