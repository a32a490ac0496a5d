#pragma once

#include <cstdint>
#include <optional>
#include <random>
#include <string>

// Draws short identifiers; belongs to one thread.
class RandomIdSource {
public:
    // One to six characters in base 36.
    std::u16string makeRandomId();

private:
    std::optional<std::mt19937> generator_;
};

std::uint32_t makeRandomSeed();
std::u16string formatBase36(std::uint32_t value);
