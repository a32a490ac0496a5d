#include "foundation/capabilities/page_ranges.h"

#include <algorithm>
#include <optional>

#include "foundation/text/strings.h"

namespace {

// What people type around numbers, the ideographic space of Asian keyboards included.
bool isSpace(WCHAR unit) {
    return (unit >= u'\t' && unit <= u'\r') || unit == u' ' || unit == 0x85 || unit == 0xA0 ||
           unit == 0x3000;
}

void skipSpaces(std::u16string_view& text) {
    while (!text.empty() && isSpace(text.front()))
        text.remove_prefix(1);
}

// One to nine digits; more are no page number.
std::optional<DWORD> takePage(std::u16string_view& text) {
    constexpr std::size_t maximumDigits = 9;
    skipSpaces(text);
    std::size_t digits = 0;
    DWORD page = 0;
    while (digits < text.size() && text[digits] >= u'0' && text[digits] <= u'9') {
        if (digits == maximumDigits)
            return std::nullopt;
        page = page * 10 + (text[digits++] - u'0');
    }
    if (digits == 0)
        return std::nullopt;
    text.remove_prefix(digits);
    skipSpaces(text);
    return page;
}

std::optional<PageRange> parseRange(std::u16string_view text) {
    const auto from = takePage(text);
    if (!from)
        return std::nullopt;
    if (text.empty())
        return PageRange{*from, *from};
    if (text.front() != u'-')
        return std::nullopt;
    text.remove_prefix(1);
    const auto to = takePage(text);
    if (!to || !text.empty())
        return std::nullopt;
    return PageRange{*from, *to};
}

DWORD clampPage(DWORD page, DWORD first, DWORD last) {
    return page < first ? first : page > last ? last : page;
}

}  // namespace

PageRangeSet::PageRangeSet(std::u16string_view text, DWORD first, DWORD last) {
    for (;;) {
        const std::size_t comma = text.find(u',');
        const auto given = parseRange(text.substr(0, comma));
        if (!given) {
            ranges_.clear();
            flags_ |= Malformed;
            return;
        }
        const DWORD from = clampPage(given->from, first, last);
        const DWORD to = clampPage(given->to, first, last);
        if (from != given->from || to != given->to)
            flags_ |= Clamped;
        const PageRange range{std::min(from, to), std::max(from, to)};
        if (overlaps(range))
            flags_ |= Overlapping;
        else if (range.from != 0)
            ranges_.insert(firstEndingFrom(range.from), range);
        if (comma == text.npos)
            return;
        text.remove_prefix(comma + 1);
    }
}

std::vector<PageRange>::const_iterator PageRangeSet::firstEndingFrom(DWORD page) const {
    return std::lower_bound(ranges_.begin(), ranges_.end(), page,
                            [](const PageRange& range, DWORD from) { return range.to < from; });
}

bool PageRangeSet::overlaps(const PageRange& range) const {
    const auto next = firstEndingFrom(range.from);
    return next != ranges_.end() && next->from <= range.to;
}

bool PageRangeSet::overlaps(const PageRangeSet& other) const {
    return std::any_of(other.ranges_.begin(), other.ranges_.end(),
                       [this](const PageRange& range) { return overlaps(range); });
}

void PageRangeSet::unite(const PageRangeSet& other) {
    for (const PageRange& range : other.ranges_) {
        const auto next = ranges_.begin() + (firstEndingFrom(range.from) - ranges_.begin());
        const bool joinsPrevious = next != ranges_.begin() && next[-1].to + 1 == range.from;
        const bool joinsNext = next != ranges_.end() && range.to + 1 == next->from;
        if (joinsPrevious && joinsNext) {
            next[-1].to = next->to;
            ranges_.erase(next);
        } else if (joinsPrevious) {
            next[-1].to = range.to;
        } else if (joinsNext) {
            next->from = range.from;
        } else {
            ranges_.insert(next, range);
        }
    }
}

bool PageRangeSet::startsBefore(const PageRangeSet& other) const {
    return !empty() && !other.empty() && ranges_.front().from < other.ranges_.front().from;
}

std::u16string PageRangeSet::toText() const {
    std::u16string text;
    for (const PageRange& range : ranges_) {
        if (!text.empty())
            text += u", ";
        text += toWideNumber(range.from);
        if (range.to != range.from)
            text += u"-" + toWideNumber(range.to);
    }
    return text;
}

std::u16string normalizePageRangeText(std::u16string_view text, DWORD first, DWORD last) {
    return PageRangeSet(text, first, last).toText();
}
