#pragma once

#include <cstddef>
#include <cstdint>

namespace platform {

// The distance that the system keeps between allocations.
inline constexpr std::uintptr_t allocationDistance = 0x1'0000;

// Maps pages of zeros between two addresses. `next` is where the search begins, and receives where
// the next one should. Null when there is no room.
void* mapWithin(std::uintptr_t lowest, std::uintptr_t highest, std::size_t size,
                std::uintptr_t& next);

}  // namespace platform
