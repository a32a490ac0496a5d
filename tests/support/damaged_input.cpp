/*
 * Feeds a function with randomly damaged copies of a good input until the time is up, and limits
 * the memory and time that each copy may cost. Damage makes the copies from a seeded generator,
 * while two allocation hooks keep the running use and its peak, which the loop reads around each
 * call.
 */
#include "support/damaged_input.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <iostream>
#include <random>

// Of the sanitizers' run-time library; absent in other builds.
extern "C" {
// Weak, so the address is null where the library is absent. feedDamaged tests for that before the
// call; without hooks the counters stay 0 and only the time limit has an effect.
int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                              void (*freed)(const volatile void*))
    __attribute__((weak));
size_t __sanitizer_get_allocated_size(const volatile void*) __attribute__((weak));
}

namespace {

// Signed, because blocks allocated before the hooks were installed are subtracted when freed
// without ever having been added. Only differences between two readings mean anything.
long long memoryInUse = 0;
long long memoryPeak = 0;

void countAllocated(const volatile void*, size_t size) {
    memoryInUse += size;
    memoryPeak = std::max(memoryPeak, memoryInUse);
}

// The hook gets no size, so the library is asked for it.
void countFreed(const volatile void* block) {
    if (block)
        memoryInUse -= __sanitizer_get_allocated_size(block);
}

unsigned fromEnvironment(const char* name, unsigned otherwise) {
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

class Damage {
public:
    explicit Damage(unsigned seed) : random_(seed) {}

    // Works on its own copy and makes one to four changes, fewer if the bytes run out.
    std::vector<BYTE> operator()(std::vector<BYTE> bytes) {
        for (int changes = 1 + pick(4); changes > 0 && !bytes.empty(); --changes)
            change(bytes);
        // Archives hold no empty files.
        return bytes.empty() ? std::vector<BYTE>{0} : bytes;
    }

    // The count must not be 0. Callers pass constants or the size of bytes that aren't empty.
    std::size_t pick(std::size_t count) { return random_() % count; }

private:
    void change(std::vector<BYTE>& bytes) {
        const auto place = bytes.begin() + pick(bytes.size());
        // From 1 to 64 bytes but never past the end: with 10 bytes left, at most 10.
        const auto length = 1 + pick(std::min<std::size_t>(bytes.end() - place, 64));
        switch (pick(6)) {
            case 0:
                *place ^= 1 << pick(8);
                break;
            case 1:
                *place = static_cast<BYTE>(random_());
                break;
            // Counts and lengths are 32 bits wide.
            case 2:
                // Four such bytes read as 0xffffffff, which is -1 if signed, or as 0x7f7f7f7f,
                // which is large and positive either way.
                std::fill_n(place, std::min<std::size_t>(length, 4), pick(2) ? 0xff : 0x7f);
                break;
            case 3:
                bytes.erase(place, place + length);
                break;
            case 4: {
                // Copied out first, since inserting a vector's own range into itself isn't
                // allowed.
                const std::vector<BYTE> piece(place, place + length);
                bytes.insert(bytes.begin() + pick(bytes.size()), piece.begin(), piece.end());
                break;
            }
            case 5:
                // Cutting off the rest is kept rare, as it takes much away at once; in the other
                // seven of eight cases nothing changes.
                if (pick(8) == 0)
                    bytes.erase(place, bytes.end());
                break;
        }
    }

    std::mt19937 random_;
};

}  // namespace

void feedDamaged(const std::vector<BYTE>& good,
                 const std::function<void(const std::vector<BYTE>& bad)>& use) {
    // Static, so that the hooks are installed once however often this function is called.
    static const int installed =
        __sanitizer_install_malloc_and_free_hooks
            ? __sanitizer_install_malloc_and_free_hooks(countAllocated, countFreed)
            : 0;
    (void)installed;
    using Clock = std::chrono::steady_clock;
    const unsigned seed = fromEnvironment("DAMAGED_INPUT_SEED", std::random_device()());
    SCOPED_TRACE("DAMAGED_INPUT_SEED=" + std::to_string(seed));
    std::cout << "DAMAGED_INPUT_SEED=" << seed << std::endl;
    Damage damage(seed);
    const auto end =
        Clock::now() + std::chrono::seconds(fromEnvironment("DAMAGED_INPUT_SECONDS", 1));
    for (auto start = Clock::now(); start < end; start = Clock::now()) {
        const std::vector<BYTE> bad = damage(good);
        // Read after the damaged copy is made, so that the copy itself doesn't count. Setting the
        // peak back to the present use measures each round alone: from 10 MiB in use, a peak of 30
        // is a cost of 20 and exceeds the 16 allowed.
        const long long before = memoryPeak = memoryInUse;
        use(bad);
        ASSERT_LT(memoryPeak - before, 16 << 20);
        ASSERT_LT(Clock::now() - start, std::chrono::seconds(5));
    }
}
