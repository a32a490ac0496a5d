/*
 * Checks how page range texts such as "1,3-5" are parsed, compared and merged. The first test runs
 * a table of texts through both PageRangeSet and normalizePageRangeText, so the two have to agree
 * on each row. The others build sets from short texts and compare or unite them.
 */
#include "foundation/capabilities/page_ranges.h"

#include <gtest/gtest.h>

namespace {

// One row of the table: a text, the lowest and highest page allowed, and what should come of them.
struct Reading {
    std::u16string text;
    DWORD first;
    DWORD last;
    std::vector<PageRange> ranges;
    WORD flags;
    std::u16string normalized;
};

TEST(PageRangeSet, ReadsTextsWithinBounds) {
    constexpr DWORD low = PageRangeSet::lowestPage;
    constexpr DWORD high = PageRangeSet::highestPage;
    // Ranges come out sorted, and "4-2" is turned round to 2-4. Ranges that only touch stay apart
    // here, as in "1-3, 4-6". Pages out of bounds are cut to fit, so "5-20" within 1 to 10 gives
    // 5-10 and the Clamped flag. Of two overlapping ranges the one written first stays: "3,1-5"
    // keeps just 3. With a lower bound of 0, page 0 is dropped without a flag. A malformed text
    // yields no ranges at all, even if part of it could be read.
    const std::vector<Reading> readings = {
        {u"1,3-5", low, high, {{1, 1}, {3, 5}}, 0, u"1, 3-5"},
        {u" 2 - 4 ", low, high, {{2, 4}}, 0, u"2-4"},
        {u"4-2", low, high, {{2, 4}}, 0, u"2-4"},
        {u"7,1-3", low, high, {{1, 3}, {7, 7}}, 0, u"1-3, 7"},
        {u"1-3,4-6", low, high, {{1, 3}, {4, 6}}, 0, u"1-3, 4-6"},
        {u"\u3000"
         u"2\u3000",
         low,
         high,
         {{2, 2}},
         0,
         u"2"},
        {u"999999999", low, high, {{high, high}}, 0, u"999999999"},
        {u"0", low, high, {{1, 1}}, PageRangeSet::Clamped, u"1"},
        {u"5-20", 1, 10, {{5, 10}}, PageRangeSet::Clamped, u"5-10"},
        {u"0,2", 0, 10, {{2, 2}}, 0, u"2"},
        {u"1-5,3", low, high, {{1, 5}}, PageRangeSet::Overlapping, u"1-5"},
        {u"3,1-5", low, high, {{3, 3}}, PageRangeSet::Overlapping, u"3"},
        {u"", low, high, {}, PageRangeSet::Malformed, u""},
        {u"1,", low, high, {}, PageRangeSet::Malformed, u""},
        {u",1", low, high, {}, PageRangeSet::Malformed, u""},
        {u"1,,3", low, high, {}, PageRangeSet::Malformed, u""},
        {u"a", low, high, {}, PageRangeSet::Malformed, u""},
        {u"1-", low, high, {}, PageRangeSet::Malformed, u""},
        {u"1-2-3", low, high, {}, PageRangeSet::Malformed, u""},
        {u"1 2", low, high, {}, PageRangeSet::Malformed, u""},
        {u"1234567890", low, high, {}, PageRangeSet::Malformed, u""},
    };
    for (const Reading& reading : readings) {
        // Narrowing to char serves only the failure message.
        SCOPED_TRACE(std::string(reading.text.begin(), reading.text.end()));
        const PageRangeSet pages(reading.text, reading.first, reading.last);
        EXPECT_EQ(pages.ranges(), reading.ranges);
        EXPECT_EQ(pages.flags(), reading.flags);
        EXPECT_EQ(normalizePageRangeText(reading.text, reading.first, reading.last),
                  reading.normalized);
    }
}

TEST(PageRangeSet, TellsSharedPagesAndOrder) {
    const PageRangeSet none;
    // Sharing the single page 3 is enough to overlap, whereas 1-3 and 4-5 merely touch.
    EXPECT_TRUE(PageRangeSet(u"1-3").overlaps(PageRangeSet(u"3-5")));
    EXPECT_TRUE(PageRangeSet(u"5").overlaps(PageRangeSet(u"1,4-9")));
    EXPECT_TRUE(PageRangeSet(u"1,4-9").overlaps(PageRangeSet(u"5")));
    EXPECT_FALSE(PageRangeSet(u"1-3").overlaps(PageRangeSet(u"4-5")));
    EXPECT_FALSE(none.overlaps(PageRangeSet(u"1")));
    // The first pages decide: 2 comes before 3. An empty set has no first page and starts before
    // nothing.
    EXPECT_TRUE(PageRangeSet(u"2-4").startsBefore(PageRangeSet(u"3")));
    EXPECT_FALSE(PageRangeSet(u"3").startsBefore(PageRangeSet(u"2-4")));
    EXPECT_FALSE(none.startsBefore(PageRangeSet(u"1")));
}

// Unlike parsing, a union joins neighbours: 1-3 and 4-6 become 1-6.
TEST(PageRangeSet, UnionJoinsRangesThatTouch) {
    const auto unite = [](std::u16string_view first, std::u16string_view second) {
        PageRangeSet pages(first);
        pages.unite(PageRangeSet(second));
        return pages.toText();
    };
    EXPECT_EQ(unite(u"1-3", u"4-6"), u"1-6");
    EXPECT_EQ(unite(u"4-6", u"1-3"), u"1-6");
    // Page 2 closes the gap between 1 and 3, giving 1-3, while 5 and 9 have no neighbours and stay
    // single.
    EXPECT_EQ(unite(u"1,3,9", u"2,5"), u"1-3, 5, 9");
    EXPECT_EQ(unite(u"10", u"1"), u"1, 10");
}

}  // namespace
