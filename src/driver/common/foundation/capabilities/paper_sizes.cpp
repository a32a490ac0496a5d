#include "foundation/capabilities/paper_sizes.h"

#include <algorithm>
#include <span>

namespace {

constexpr std::u16string_view customPaperSize = u"custompapersize";

struct Replacement {
    std::u16string_view paper;
    std::u16string_view replacement;
};

constexpr Replacement toA1[] = {{u"a0", u"a1"}, {u"b1", u"a1"}};
constexpr Replacement toA2[] = {{u"a0", u"a2"}, {u"a1", u"a2"}, {u"b1", u"a2"}, {u"b2", u"a2"}};
constexpr Replacement toA3[] = {{u"a0", u"a3"}, {u"a1", u"a3"}, {u"a2", u"a3"},
                                {u"b1", u"a3"}, {u"b2", u"a3"}, {u"b3", u"a3"}};
// The paper that only some of the small devices replace stands last.
constexpr Replacement toSmallPaper[] = {
    {u"11x17", u"letter"}, {u"a0", u"a4"}, {u"a1", u"a4"}, {u"a2", u"a4"},  {u"a3", u"a4"},
    {u"b1", u"a4"},        {u"b2", u"a4"}, {u"b3", u"a4"}, {u"8k", u"16k"}, {u"b4jis", u"a4"}};

std::span<const Replacement> replacementsFor(std::u16string_view largest) {
    const std::span<const Replacement> small = toSmallPaper;
    if (largest == u"a1")
        return toA1;
    if (largest == u"a2")
        return toA2;
    if (largest == u"a3")
        return toA3;
    if (largest == u"a4" || largest == u"legal")
        return small;
    if (largest == u"b4jis")
        return small.first(small.size() - 1);
    return {};
}

}  // namespace

bool isCustomPaperSizeName(std::u16string_view name) {
    return isAnyCustomPaperSizeName(name) && name != customPaperSize;
}

bool isAnyCustomPaperSizeName(std::u16string_view name) {
    return name.find(customPaperSize) != name.npos;
}

bool isSynchrocutFeature(std::u16string_view name) {
    return name.find(u"synchrocut") != name.npos;
}

bool mapPaperSizeName(const WCHAR* paper, const WCHAR* largest, const WCHAR* largeType,
                      DWORD length, WCHAR* buffer) {
    if (!paper || !largest || !largeType || !buffer)
        return false;
    const std::u16string_view limit = largest;
    std::u16string_view name = paper;
    const std::span<const Replacement> replacements = replacementsFor(limit);
    const auto found = std::ranges::find(replacements, name, &Replacement::paper);
    if (found != replacements.end())
        name = found->replacement;
    else if (limit == u"a4" && std::u16string_view(largeType) == u"2" &&
             (name == u"legal" || name == u"8x13"))
        name = u"letter";

    if (name.size() >= length)
        return false;
    *std::ranges::copy(name, buffer).out = u'\0';
    return true;
}
