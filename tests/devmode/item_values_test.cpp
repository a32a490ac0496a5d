/*
 * Checks how numbers and limits are read from a device's item descriptions. A helper turns nested
 * text vectors into the linked option and value nodes that the functions walk, and it owns the
 * texts these nodes point to. Limits are tested on structures filled in place, where the kind
 * decides how the data pointer is read.
 */
#include "devmode/capabilities/item_values.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

char16_t pickone[] = u"pickone";

// An item's options, each with up to two data values.
class Options {
public:
    Options(std::u16string name, std::vector<std::vector<std::u16string>> options)
        : texts_(std::move(options)), name_(std::move(name)) {
        // Both vectors get their full size before addresses are taken, since growing later would
        // leave the links dangling. For the same reason an Options object must not be copied: the
        // copy's links would still lead into the first one.
        nodes_.resize(texts_.size());
        values_.resize(texts_.size() * 2);
        for (std::size_t i = 0; i < texts_.size(); ++i) {
            nodes_[i].name = texts_[i][0].data();
            nodes_[i].next = i + 1 < nodes_.size() ? &nodes_[i + 1] : nullptr;
            for (std::size_t value = 1; value < texts_[i].size(); ++value) {
                // Each option owns two slots, so the second value of option 1 goes to slot 3. The
                // first value hangs on the option itself, the second on the slot before it.
                CDB_DataValue_S& node = values_[i * 2 + value - 1];
                node.value = texts_[i][value].data();
                (value == 1 ? nodes_[i].dataValues : (&node)[-1].next) = &node;
            }
        }
        info_.name = name_.data();
        info_.kind = pickone;
        info_.options = nodes_.data();
    }
    // Lets &papers pass for the device's own structure, which hides the address of the Options
    // object.
    CDB_ItemStaticInfo_S* operator&() { return &info_; }

private:
    std::vector<std::vector<std::u16string>> texts_;
    std::u16string name_;
    std::vector<CDB_PickOneElementInfo_S> nodes_;
    std::vector<CDB_DataValue_S> values_;
    CDB_ItemStaticInfo_S info_{};
};

TEST(ItemValues, OptionsAndTheirNumbers) {
    Options papers(u"documentsize",
                   {{u"none"}, {u"a4", u"9"}, {u"roll", u"9x"}, {u"letter", u"1"}, {u"b5", u"9"}});
    // Both a4 and b5 carry 9, and the first in the list wins.
    EXPECT_EQ(getPickOneOptionNameByValue(&papers, 9), u"a4");
    EXPECT_EQ(getPickOneOptionNameByValue(&papers, 0), u"none");
    EXPECT_EQ(getPickOneOptionNameByValue(&papers, 7), u"");
    EXPECT_EQ(getPickOneOptionValue(&papers, u"letter"), 1);
    EXPECT_EQ(getPickOneOptionValue(&papers, u"none"), 0);
    // 0 stands for an unknown name as well as for an option without a number.
    EXPECT_EQ(getPickOneOptionValue(&papers, u"A4"), 0);
    EXPECT_THROW(getPickOneOptionValue(&papers, u"roll"), std::invalid_argument);

    (&papers)->kind = nullptr;
    EXPECT_EQ(getPickOneOptionNameByValue(&papers, 9), u"");
    EXPECT_EQ(getPickOneOptionNameByValue(nullptr, 9), u"");
    EXPECT_EQ(getPickOneOptionValue(nullptr, u"a4"), 0);
}

TEST(ItemValues, ResolutionsHaveTwoNumbers) {
    const std::vector<std::vector<std::u16string>> options = {{u"fast1200", u"1200", u"600"},
                                                              {u"600dpi", u"600", u"600"},
                                                              {u"draft", u"600"},
                                                              {u"fine", u"600", u"600"}};
    Options resolution(u"resolution", options);
    // Both numbers have to match, so draft with its single 600 is left out.
    EXPECT_THAT(getResolutionOptionNames(&resolution, 600, 600), ElementsAre(u"600dpi", u"fine"));
    EXPECT_THAT(getResolutionOptionNames(&resolution, 1200, 600), ElementsAre(u"fast1200"));
    EXPECT_THAT(getResolutionOptionNames(&resolution, 600, 0), IsEmpty());
    Options other(u"scanresolution", options);
    EXPECT_THAT(getResolutionOptionNames(&other, 600, 600), IsEmpty());
}

TEST(ItemValues, LimitsAreShownWithTheirDecimals) {
    CDB_RangeInfo_S range{0, 50, 2000, 1, 1};
    CDB_StringInfo_S length{0, 4, 31, nullptr, 0, 0, 0};
    char16_t kinds[][8] = {u"range", u"string", u"table"};
    CDB_Item_S item{};
    item.kind = kinds[0];
    EXPECT_EQ(getItemMinimumText(&item), u"");
    item.kindData = &range;
    EXPECT_EQ(getItemMinimumText(&item), u"5.0");
    EXPECT_EQ(getItemMaximumText(&item), u"200.0");
    // kindData still points to the range, yet a kind that is neither range nor string gives no
    // text.
    item.kind = kinds[2];
    EXPECT_EQ(getItemMaximumText(&item), u"");
    item.kind = kinds[1];
    item.kindData = &length;
    EXPECT_EQ(getItemMinimumText(&item), u"4");
    EXPECT_EQ(getItemMaximumText(&item), u"31");
    EXPECT_EQ(getItemMaximumText(nullptr), u"");
}

}  // namespace
