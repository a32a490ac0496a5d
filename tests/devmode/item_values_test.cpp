#include "devmode/capabilities/item_values.h"

#include <gmock/gmock.h>

#include "devmode/record/devmode_fields.h"
#include "fake_caps_db.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

char16_t pickone[] = u"pickone";

// An item's options, each with up to two data values.
class Options {
public:
    Options(std::u16string name, std::vector<std::vector<std::u16string>> options)
        : texts_(std::move(options)), name_(std::move(name)) {
        nodes_.resize(texts_.size());
        values_.resize(texts_.size() * 2);
        for (std::size_t i = 0; i < texts_.size(); ++i) {
            nodes_[i].name = texts_[i][0].data();
            nodes_[i].next = i + 1 < nodes_.size() ? &nodes_[i + 1] : nullptr;
            for (std::size_t value = 1; value < texts_[i].size(); ++value) {
                CDB_DataValue_S& node = values_[i * 2 + value - 1];
                node.value = texts_[i][value].data();
                (value == 1 ? nodes_[i].dataValues : (&node)[-1].next) = &node;
            }
        }
        info_.name = name_.data();
        info_.kind = pickone;
        info_.options = nodes_.data();
    }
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
    EXPECT_EQ(getPickOneOptionNameByValue(&papers, 9), u"a4");
    EXPECT_EQ(getPickOneOptionNameByValue(&papers, 0), u"none");
    EXPECT_EQ(getPickOneOptionNameByValue(&papers, 7), u"");
    EXPECT_EQ(getPickOneOptionValue(&papers, u"letter"), 1);
    EXPECT_EQ(getPickOneOptionValue(&papers, u"none"), 0);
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
    item.kind = kinds[2];
    EXPECT_EQ(getItemMaximumText(&item), u"");
    item.kind = kinds[1];
    item.kindData = &length;
    EXPECT_EQ(getItemMinimumText(&item), u"4");
    EXPECT_EQ(getItemMaximumText(&item), u"31");
    EXPECT_EQ(getItemMaximumText(nullptr), u"");
}

struct FixedSizePapers : PaperDB {
    PaperExtent extent;
    bool getPaperSize(PaperExtent& size, const WCHAR*, const WCHAR*, PaperUnit, WORD,
                      WORD) override {
        size = extent;
        return true;
    }
    bool getPrintableArea(PaperExtent&, const WCHAR*, const WCHAR*, PaperUnit, WORD,
                          WORD) override {
        return false;
    }
    bool getMargins(PaperExtent&, const WCHAR*, const WCHAR*, PaperUnit, WORD, WORD) override {
        return false;
    }
    const WCHAR* getFeature() override { return nullptr; }
    const WCHAR* getSelector() override { return nullptr; }
    const WCHAR* getJobCommand(const WCHAR*) override { return nullptr; }
    bool getPdlCommand(const WCHAR*, DWORD*) override { return false; }
    bool getPdlCommandChecked(const WCHAR*, DWORD*) override { return false; }
    bool getLogId(const WCHAR*, DWORD*) override { return false; }
    const WCHAR* getLogString(const WCHAR*) override { return nullptr; }
};

TEST(DevmodeFields, FollowTheDevice) {
    FakeCapsDB device;
    FixedSizePapers papers;
    const auto fields = [&](CapsDBIF* capsDB) {
        return computeDevmodeFields(capsDB, nullptr, &papers, u"supportduplex", u"supportcollate",
                                    u"applicationzoom");
    };
    EXPECT_EQ(fields(nullptr), 0x2006F0Fu);
    EXPECT_EQ(fields(&device), 0x2006F0Fu);
    device.values = {{u"supportduplex", u"on"},
                     {u"supportcollate", u"off"},
                     {u"printer_colorspec", u"color"},
                     {u"applicationzoom", u"on"},
                     {u"documentsize", u"a4"}};
    papers.extent = {40000, 2970};
    EXPECT_EQ(fields(&device), 0x3807F1Fu);
    device.values[u"documentsize"] = u"custompapersize2";
    EXPECT_EQ(fields(&device), 0x3807F13u);
    papers.extent = {32767, 32767};
    EXPECT_EQ(fields(&device), 0x3807F1Fu);
    EXPECT_EQ(device.lent, 0);
}

TEST(DevmodeFields, AreNarrowedByNumbersOnly) {
    EXPECT_EQ(filterDevmodeFields(0x2007F0F, u"4096"), 0x1000u);
    EXPECT_EQ(filterDevmodeFields(0x2007F0F, u"4294967295"), 0x2007F0Fu);
    for (const char16_t* text : {u"", u"none", u"12x", u"4294967296", u"-1"})
        EXPECT_EQ(filterDevmodeFields(0xF2007F0F, text), 0xF2007F0Fu);
    EXPECT_EQ(maskDevmodeFields(0xFFFFFFFF, 0xFFFFFFF3), 0x780FF13u);
}

}  // namespace
