// Fields of the binary blocks that former releases of the driver wrote. Every layout lists the same
// fields under the same names, so that one is carried over into another by name.
#pragma once

#include <span>
#include <string_view>

#include "foundation/system/basic_types.h"

struct LegacyField {
    std::u16string_view name;
    WORD elementSize;
    WORD count;
    WORD offset;
};
using LegacyLayout = std::span<const LegacyField>;

// A field that grew is padded with zeros, one that shrank is cut; fields that lie outside their
// buffer are left out. False for an empty buffer.
bool copyLegacyFieldsByName(std::span<BYTE> target, LegacyLayout targetLayout,
                            std::span<const BYTE> source, LegacyLayout sourceLayout);
