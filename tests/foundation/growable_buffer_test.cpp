/*
 * Checks a byte buffer that grows through functions given by its user, and a wide text buffer that
 * keeps a closing zero. Blocks come from the first function and go back to the second, so the two
 * have to match.
 */
#include "foundation/system/growable_buffer.h"

#include <gtest/gtest.h>

namespace {

TEST(ByteBuffer, GrowsToOneMoreThanAskedFor) {
    // Static, so that the lambdas can count without capturing anything.
    static int blocks = 0;
    {
        StreamBuffer buffer([](DWORD count) { return ++blocks, new BYTE[count]; },
                            [](BYTE* block) { --blocks, delete[] block; });
        buffer.reserve(0);
        EXPECT_EQ(buffer.capacity(), 1u);
        buffer.resize(5);
        EXPECT_EQ(buffer.capacity(), 6u);
        EXPECT_EQ(buffer.size(), 5u);
        const BYTE* block = buffer.data();
        // Five fit into the capacity of 6, so the block stays where it is.
        buffer.reserve(5);
        EXPECT_EQ(buffer.data(), block);
        EXPECT_EQ(blocks, 1);
    }
    EXPECT_EQ(blocks, 0);
}

TEST(ByteBuffer, AFailedAllocationChangesNothing) {
    StreamBuffer buffer([](DWORD) -> BYTE* { return nullptr; }, [](BYTE*) {});
    try {
        buffer.reserve(1);
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "bad_alloc");
    }
    EXPECT_EQ(buffer.capacity(), 0u);
}

TEST(WideStreamBuffer, AlwaysEndsWithAZero) {
    WideStreamBuffer text;
    EXPECT_TRUE(text.empty());
    EXPECT_EQ(text.data()[0], u'\0');
    text.assign(u"abc");
    // The size counts the closing zero, 3 + 1, yet a lone zero still counts as empty.
    EXPECT_EQ(text.size(), 4u);
    EXPECT_EQ(text.data(), std::u16string_view(u"abc"));
    text.clear();
    EXPECT_TRUE(text.empty());
    EXPECT_EQ(text.data()[0], u'\0');
}

}  // namespace
