/*
 * Checks how option lists, cut limits and paper names are interpreted. The option test links its
 * list by hand, the cut test lets a fake device supply settings and ranges, and the name tests
 * pass plain strings. Several calls differ from the one before by a single setting, so their order
 * matters within a test.
 */
#include "foundation/capabilities/feature_values.h"

#include <gmock/gmock.h>

#include "support/fake_caps_db.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(FeatureValues, NamesOptions) {
    char16_t names[][4] = {u"on", u"off"};
    char16_t kinds[][15] = {u"pickone", u"pickonenoreset"};
    // The nodes are made from last to first because each next needs an existing node. The list
    // reads on, a nameless one and a constrained off.
    CDB_PickOneElement_S last{};
    last.name = names[1];
    last.constrained = 1;
    CDB_PickOneElement_S nameless{};
    nameless.next = &last;
    CDB_PickOneElement_S first{};
    first.name = names[0];
    first.next = &nameless;
    CDB_Item_S item{};
    item.kindData = &first;
    EXPECT_THAT(getPickOneElementNames(&item, false), IsEmpty());
    item.kind = kinds[1];
    // The kind must match pickone in full, as a mere prefix finds nothing.
    EXPECT_THAT(getPickOneElementNames(&item, false), IsEmpty());
    item.kind = kinds[0];
    EXPECT_THAT(getPickOneElementNames(&item, false), ElementsAre(u"on", u"off"));
    EXPECT_THAT(getPickOneElementNames(&item, true), ElementsAre(u"on"));
    EXPECT_THAT(getPickOneElementNames(nullptr, true), IsEmpty());
}

TEST(FeatureValues, TheDeviceLimitsPapersFromTheRoll) {
    FakeCapsDB device;
    const auto cut = [&](PaperUnit unit) {
        // A length of 200 in the result means success with the paper unchanged, and -1 means that
        // the call returned false.
        PaperExtent size{100, 200};
        return getSynchrocutMaxCutSize(size, &device, unit) ? size.length : -1;
    };
    EXPECT_EQ(cut(PaperUnit::Millimetre), -1);
    std::u16string& limited = device.values[u"synchrocut_setmaxcutsize"];
    limited = u"on";
    EXPECT_EQ(cut(PaperUnit::Millimetre), 200);
    limited = u"auto";
    EXPECT_EQ(cut(PaperUnit::Millimetre), -1);
    limited = u"off";
    EXPECT_EQ(cut(PaperUnit::Millimetre), -1);
    device.ranges[u"synchrocut_maxcutsize_mm"].maximum = 1200;
    device.ranges[u"synchrocut_maxcutsize_inch"].maximum = 4700;
    // With the setting still off, the range's maximum replaces the length: 1200 from the
    // millimetre range, and 4700 from the inch range for points.
    EXPECT_EQ(cut(PaperUnit::Millimetre), 1200);
    EXPECT_EQ(cut(PaperUnit::Point), 4700);
    EXPECT_EQ(device.lent, 0);
}

TEST(PaperSizes, NamesTellTheKind) {
    EXPECT_TRUE(isSynchrocutFeature(u"roll_synchrocut_a"));
    EXPECT_FALSE(isSynchrocutFeature(u"SYNCHROCUT"));
    EXPECT_TRUE(isAnyCustomPaperSizeName(u"custompapersize"));
    EXPECT_FALSE(isCustomPaperSizeName(u"custompapersize"));
    EXPECT_TRUE(isCustomPaperSizeName(u"custompapersize12"));
}

TEST(PaperSizes, LargePapersShrinkToTheLargest) {
    const struct {
        const char16_t *paper, *largest, *largeType, *result;
    } cases[] = {
        {u"b1", u"a1", u"1", u"a1"},          {u"b2", u"a1", u"1", u"b2"},
        {u"b2", u"a2", u"1", u"a2"},          {u"b3", u"a3", u"1", u"a3"},
        {u"a3", u"a3", u"1", u"a3"},          {u"a3", u"a4", u"1", u"a4"},
        {u"legal", u"a4", u"1", u"legal"},    {u"legal", u"a4", u"2", u"letter"},
        {u"8x13", u"a4", u"2", u"letter"},    {u"legal", u"legal", u"2", u"legal"},
        {u"b4jis", u"a4", u"1", u"a4"},       {u"b4jis", u"b4jis", u"1", u"b4jis"},
        {u"b4jis", u"legal", u"1", u"a4"},    {u"8k", u"legal", u"1", u"16k"},
        {u"11x17", u"b4jis", u"", u"letter"}, {u"a0", u"letter", u"1", u"a0"},
    };
    for (const auto& entry : cases) {
        // The dashes would show up in the result if the terminator were not written.
        WCHAR buffer[8] = u"-------";
        ASSERT_TRUE(mapPaperSizeName(entry.paper, entry.largest, entry.largeType, 8, buffer));
        EXPECT_EQ(std::u16string(buffer), entry.result);
    }
    WCHAR buffer[] = u"----";
    // 16k needs four elements with its terminator, so a size of 3 fails and leaves the buffer
    // untouched.
    EXPECT_FALSE(mapPaperSizeName(u"8k", u"a4", u"1", 3, buffer));
    EXPECT_EQ(std::u16string(buffer), u"----");
    EXPECT_TRUE(mapPaperSizeName(u"8k", u"a4", u"1", 4, buffer));
    EXPECT_FALSE(mapPaperSizeName(nullptr, u"a4", u"1", 4, buffer));
}

}  // namespace
