/*
 * Checks a buffer that is written in sequence, closed with a checksum by finish() and read back in
 * the same order once assign() has accepted the image. A read that asks for more than is left
 * fails and keeps its position. Damaged or shortened images are refused as a whole.
 */
#include "foundation/system/binary_buffer.h"

#include <gtest/gtest.h>

namespace {

constexpr std::uint32_t words[] = {2, 0xFFFFFFFF};

TEST(BinaryBuffer, IsReadBackWhole) {
    BinaryBuffer written;
    written.allocate(4);
    written.writeWords(words, 1);
    written.finish();
    // Writing on drops the first checksum.
    written.writeString(u"");
    written.writeString(u"gui/main.dij");
    written.writeWords(words, 2);

    BinaryBuffer buffer;
    ASSERT_TRUE(buffer.assign(written.finish()));
    std::uint32_t read[2];
    ASSERT_TRUE(buffer.read(read, 1));
    EXPECT_EQ(read[0], 2u);
    EXPECT_EQ(buffer.readString(), std::u16string());
    EXPECT_EQ(buffer.readString(), std::u16string(u"gui/main.dij"));
    EXPECT_FALSE(buffer.read(read, 3));
    ASSERT_TRUE(buffer.read(read, 2));
    EXPECT_EQ(read[1], 0xFFFFFFFF);
    EXPECT_TRUE(buffer.atEnd());
    // Null means that no text is left, unlike the empty text read above.
    EXPECT_EQ(buffer.readString(), nullptr);
}

TEST(BinaryBuffer, DamageIsFound) {
    BinaryBuffer written;
    written.writeWords(words, 2);
    const Bytes image = written.finish();
    BinaryBuffer buffer;
    for (std::size_t size = 0; size < image.size(); ++size)
        EXPECT_FALSE(buffer.assign(Bytes(image.begin(), image.begin() + size))) << size;
    for (std::size_t i = 0; i < image.size(); ++i) {
        Bytes damaged = image;
        // The flipped bit visits every byte in turn, those of the checksum included.
        damaged[i] ^= 0x10;
        EXPECT_FALSE(buffer.assign(damaged)) << i;
    }
    EXPECT_TRUE(buffer.atEnd());
}

TEST(BinaryBuffer, TextsThatAreNotClosedAreNoTexts) {
    // The first unit states the length with its closing zero: 0 has no room for one, 2 covers a
    // and b without one, and 3 exceeds the two units that follow.
    const WCHAR cases[][3] = {{0, 0, 0}, {2, u'a', u'b'}, {3, u'a', 0}};
    for (const auto& units : cases) {
        BinaryBuffer buffer;
        buffer.write(units, 3);
        EXPECT_EQ(buffer.readString(), nullptr) << int(units[0]);
    }
}

TEST(BinaryBuffer, ChecksumIsTheStoredFormats) {
    EXPECT_EQ(computeBufferChecksum("abc", 3), 0xE56491DA);
    EXPECT_EQ(computeBufferChecksum("", 0), 0x0000FFFFu);
}

}  // namespace
