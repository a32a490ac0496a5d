#pragma once

#include <cstdint>
#include <span>

#include "foundation/system/basic_types.h"

inline std::uint32_t readLittleEndian(std::span<const BYTE> bytes) {
    std::uint32_t value = 0;
    for (std::size_t index = bytes.size(); index-- > 0;)
        value = value << 8 | bytes[index];
    return value;
}

inline void writeLittleEndian(std::span<BYTE> bytes, std::uint32_t value) {
    for (BYTE& byte : bytes) {
        byte = static_cast<BYTE>(value);
        value >>= 8;
    }
}
