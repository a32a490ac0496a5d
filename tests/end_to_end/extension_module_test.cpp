/*
 * Runs the capabilities database with an extension from the host that adds items of its own. The
 * extension is set before the fixture opens its first database, and the tests then use its items
 * through the same calls as those of the model. They look at both sides: what the database
 * answers, and the calls, values and nodes that the extension has recorded.
 */
#include <gmock/gmock.h>

#include "capabilities_fixture.h"
#include "finishing_extension.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;

class ExtensionModule : public CapabilitiesDatabase {
protected:
    // Runs before SetUp, so the database opened there already gets the extension.
    ExtensionModule() { extensions = &finishing; }

    FinishingExtension finishing;
};

TEST_F(ExtensionModule, AddsItemsThatItKeeps) {
    EXPECT_THAT(finishing.calls, ElementsAre(u"open finishing", u"open idle"));
    EXPECT_THAT(take(CALL(CDB_GetFeatureNameList)(database)),
                IsSupersetOf({u"binding", u"bindingmargin", u"spinetext", u"inserts"}));
    EXPECT_EQ(value(u"unknown"), u"(null)");

    // The module rules the option out as long as the pages are printed on one side.
    EXPECT_THAT(ruledOut(u"binding"), ElementsAre(u"comb"));
    EXPECT_FALSE(set(u"binding", u"comb"));
    EXPECT_TRUE(set(u"duplex", u"longedgeleftortop"));
    EXPECT_TRUE(set(u"binding", u"comb"));
    // The new value is kept by the extension itself, not just by the database.
    EXPECT_EQ(finishing.values[u"binding"], u"comb");
    EXPECT_TRUE(set(u"duplex", u"off"));
    // Going back to one side brings the rule back, and the database drops comb for none.
    EXPECT_EQ(value(u"binding"), u"none");

    CALL(CDB_ReleaseObject)(database);
    database = nullptr;
    EXPECT_THAT(finishing.calls, Contains(u"close finishing"));
    // Checked after the release, when the nodes handed out for the database must have come back.
    EXPECT_EQ(finishing.nodesInUse, 0);
}

TEST_F(ExtensionModule, ItemsKeepToTheLimitsThatItStates) {
    // The rows run in order on one database. comb is taken although duplex is off, because mode 1
    // puts the rule off; glue and 21 break the item's own limits and fail even so.
    const struct {
        const WCHAR* item;
        const WCHAR* value;
        DWORD mode;
        bool taken;
    } cases[] = {
        {u"binding", u"glue", 1, false},         {u"binding", u"comb", 1, true},
        {u"bindingmargin", u"20", 1, true},      {u"bindingmargin", u"21", 1, false},
        {u"spinetext", u"Report", 0, true},      {u"spinetext", u"Long report", 0, false},
        {u"inserts", u"1:tray1;", 0, true},      {u"inserts", u"1;", 0, false},
        {u"inserts", u"1:a;2:b;3:c;", 0, false},
    };
    for (const auto& [item, value, mode, taken] : cases)
        EXPECT_EQ(set(item, value, mode), taken) << testing::PrintToString(std::u16string(value));
    // A rule of the module's own stands against any new value.
    finishing.values[u"binding"] = u"none";
    // 3 is within the limits, so the refusal comes from the rule: binding was changed behind the
    // database's back.
    EXPECT_FALSE(set(u"bindingmargin", u"3"));

    CALL(CDB_ResetItemCurrentValue)(database, u"spinetext");
    CALL(CDB_ResetItemCurrentValue)(database, u"bindingmargin");
    EXPECT_EQ(value(u"spinetext") + value(u"bindingmargin"), u"20");
}

TEST_F(ExtensionModule, DescribesItsItems) {
    CDB_Item_S* item = CALL(CDB_GetItem)(database, u"binding");
    const auto* comb = static_cast<CDB_PickOneElement_S*>(item->kindData)->next;
    EXPECT_EQ(comb->displayText, std::u16string(u"Comb"));
    EXPECT_EQ(comb->dataValues->value, std::u16string(u"7"));
    const CDB_Condition_S& condition = *comb->constraints->conditions;
    // The middle part is made a string because two plain pointers can't be added.
    EXPECT_EQ(condition.itemName + std::u16string(condition.operation) + condition.value,
              u"duplex==off");
    EXPECT_EQ(item->resetValue, std::u16string(u"none"));
    CALL(CDB_ReleaseList)(item);

    // None of them is in the stored model: a host without the module doesn't see them.
    CALL(CDB_ReleaseObject)(database);
    extensions = nullptr;
    // create() and not open(), which would release the old database a second time. The host still
    // has the stored model, so an added item kept there would show up.
    database = create(u"MORVA Sample");
    EXPECT_EQ(value(u"binding"), u"(null)");
}
