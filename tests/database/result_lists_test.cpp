#include "database/interface/result_lists.h"

#include <gtest/gtest.h>

namespace {

const OptionInfo onMediaType{u"mediatype", u"thick", u"==", false};
const OptionInfo onGeneratedItem{u"geneinneritem_modelcolortype", u"mono", u"==", false};

ItemDetail pickOne(std::vector<OptionDetail> options) {
    ItemDetail detail;
    detail.name = u"duplex";
    detail.currentValue = u"off";
    detail.kindName = u"pickone";
    detail.optionCount = static_cast<DWORD>(options.size());
    detail.kindData = std::move(options);
    return detail;
}

OptionDetail constrainedOption(std::vector<OptionInfo> conditions) {
    OptionDetail option;
    option.name = u"on";
    option.constrained = true;
    option.values = {u"1", u"2"};
    option.rules = {{true, std::move(conditions), u"off"}};
    return option;
}

}  // namespace

// What is not freed is found by the leak checker.
TEST(ResultLists, LeavesOutOptionsThatOnlyGeneratedItemsRuleOut) {
    CDB_Item_S* item = makeItemNode(pickOne(
        {constrainedOption({onGeneratedItem}), constrainedOption({onGeneratedItem, onMediaType})}));
    ASSERT_TRUE(item);
    EXPECT_EQ(item->optionCount, 2u);
    const auto* option = static_cast<const CDB_PickOneElement_S*>(item->kindData);
    ASSERT_TRUE(option);
    EXPECT_EQ(option->tag, cdbTag("PICK"));
    EXPECT_FALSE(option->next);
    EXPECT_EQ(option->dataValues->next->value, std::u16string(u"2"));
    const CDB_ConstraintRule_S* rule = option->constraints;
    ASSERT_TRUE(rule && rule->conditions);
    EXPECT_FALSE(rule->next || rule->conditions->next || rule->text);
    EXPECT_EQ(rule->conditions->itemName, std::u16string(u"mediatype"));
    CDB_ReleaseList(item);
}

TEST(ResultLists, CarriesTheDescriptionOfEachKind) {
    ItemDetail detail;
    detail.name = u"x";
    detail.kindData = RangeLimits{1, 99, 2, 10};
    CDB_Item_S* item = makeItemNode(detail);
    EXPECT_EQ(static_cast<CDB_RangeInfo_S*>(item->kindData)->maximum, 99);
    CDB_ReleaseList(item);

    detail.kindData = StringLimits{0, 8, u"alphanumeric", false, true, false};
    item = makeItemNode(detail);
    EXPECT_EQ(static_cast<CDB_StringInfo_S*>(item->kindData)->maximumLength, 8);
    EXPECT_EQ(static_cast<CDB_StringInfo_S*>(item->kindData)->required, 1u);
    CDB_ReleaseList(item);

    detail.kindData = TableLimits{1, 5, u"a:b;", true};
    item = makeItemNode(detail);
    EXPECT_EQ(static_cast<CDB_TableInfo_S*>(item->kindData)->columns, std::u16string(u"a:b;"));
    CDB_ReleaseList(item);

    detail.kindData = std::monostate();
    item = makeItemNode(detail);
    EXPECT_FALSE(item->kindData);
    CDB_ReleaseList(item);
}

TEST(ResultLists, AnswersNullForNoItem) {
    EXPECT_FALSE(makeItemNode({}));
    EXPECT_FALSE(makeItemStaticInfoNode({}));
    EXPECT_FALSE(makeNameList({}));
}

TEST(ResultLists, ReleaseIgnoresNodesThatOnlyOccurBelowOthers) {
    CDB_ReleaseList(nullptr);
    CDB_DataValue_S value{cdbTag("DTVL"), nullptr, nullptr};
    CDB_ReleaseList(&value);
}
