#include "text/fold_name.h"

#include <algorithm>
#include <iterator>

#include "text/fold_table.h"

namespace platform {

WCHAR foldCharacter(WCHAR character) {
    if (character < 0x80)
        return character >= u'a' && character <= u'z' ? character - (u'a' - u'A') : character;
    const FoldRange* range =
        std::lower_bound(std::begin(foldTable), std::end(foldTable), character,
                         [](const FoldRange& range, WCHAR value) { return range.last < value; });
    if (range == std::end(foldTable) || character < range->first ||
        (character - range->first) % range->step != 0)
        return character;
    return static_cast<WCHAR>(character + range->distance);
}

std::u16string foldName(std::u16string_view name) {
    std::u16string folded(name);
    std::transform(folded.begin(), folded.end(), folded.begin(), foldCharacter);
    return folded;
}

bool sameName(std::u16string_view first, std::u16string_view second) {
    return std::equal(
        first.begin(), first.end(), second.begin(), second.end(),
        [](WCHAR left, WCHAR right) { return foldCharacter(left) == foldCharacter(right); });
}

}  // namespace platform
