/*
 * Carries fields from one block layout into another by pairing equal names, whatever their order
 * or offsets; target fields without a partner keep their bytes.
 */
#include "devmode/legacy/legacy_fields.h"

#include <algorithm>

namespace {

std::size_t sizeOf(const LegacyField& field, WORD elementSize) {
    return std::size_t{field.count} * elementSize;
}

}  // namespace

bool copyLegacyFieldsByName(std::span<BYTE> target, LegacyLayout targetLayout,
                            std::span<const BYTE> source, LegacyLayout sourceLayout) {
    if (target.empty() || source.empty())
        return false;
    for (const LegacyField& from : sourceLayout)
        for (const LegacyField& to : targetLayout) {
            if (to.name != from.name)
                continue;
            const std::size_t sourceSize = sizeOf(from, to.elementSize);
            const std::size_t targetSize = sizeOf(to, to.elementSize);
            // Just this pair is skipped, so one field out of range doesn't lose the others.
            if (from.offset + sourceSize > source.size() || to.offset + targetSize > target.size())
                continue;
            const auto field = target.subspan(to.offset, targetSize);
            // From 32 to 64 elements of 2 bytes, 64 bytes are copied and 64 cleared.
            const auto end = std::copy_n(source.begin() + from.offset,
                                         std::min(sourceSize, targetSize), field.begin());
            std::fill(end, field.end(), BYTE{0});
        }
    return true;
}
