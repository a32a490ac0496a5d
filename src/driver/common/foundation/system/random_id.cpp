#include "foundation/system/random_id.h"

#include <algorithm>
#include <ctime>

std::u16string RandomIdSource::makeRandomId() {
    constexpr std::uint32_t largest = 36u * 36 * 36 * 36 * 36 * 36 - 1;
    if (!generator_)
        generator_.emplace(makeRandomSeed());
    return formatBase36(std::uniform_int_distribution<std::uint32_t>(0, largest)(*generator_));
}

std::uint32_t makeRandomSeed() {
    return static_cast<std::uint32_t>(std::time(nullptr)) *
           static_cast<std::uint32_t>(std::clock());
}

std::u16string formatBase36(std::uint32_t value) {
    std::u16string digits;
    do {
        digits += u"0123456789abcdefghijklmnopqrstuvwxyz"[value % 36];
        value /= 36;
    } while (value != 0);
    std::ranges::reverse(digits);
    return digits;
}
