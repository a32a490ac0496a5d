#pragma once

#include <windef.h>

#include <string>
#include <string_view>
#include <vector>

// Both pages belong to the range.
struct PageRange {
    DWORD from = 0;
    DWORD to = 0;
    bool operator==(const PageRange&) const = default;
};

// The pages that a text such as "1, 3-5" names. Bad input gives an empty set, corrections are told
// by flags; a set costs what its text costs, however many pages it holds.
class PageRangeSet {
public:
    static constexpr DWORD lowestPage = 1;
    static constexpr DWORD highestPage = 999999999;
    enum Flag : WORD {
        Malformed = 0x1,
        Overlapping = 0x2,  // a range was left out, as an earlier one holds some of its pages
        Clamped = 0x4       // a page outside the bounds was replaced by the nearer bound
    };

    PageRangeSet() = default;
    explicit PageRangeSet(std::u16string_view text, DWORD first = lowestPage,
                          DWORD last = highestPage);

    WORD flags() const { return flags_; }
    // In page order; no two share a page.
    const std::vector<PageRange>& ranges() const { return ranges_; }
    bool empty() const { return ranges_.empty(); }

    bool overlaps(const PageRangeSet& other) const;
    // For a set that shares no page with this one. Ranges that touch become one.
    void unite(const PageRangeSet& other);
    // False when either set is empty.
    bool startsBefore(const PageRangeSet& other) const;
    std::u16string toText() const;

private:
    std::vector<PageRange>::const_iterator firstEndingFrom(DWORD page) const;
    bool overlaps(const PageRange& range) const;

    std::vector<PageRange> ranges_;
    WORD flags_ = 0;
};

std::u16string normalizePageRangeText(std::u16string_view text, DWORD first, DWORD last);
