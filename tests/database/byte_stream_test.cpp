#include "input/byte_stream.h"

#include <gmock/gmock.h>

#include "foundation/storage/compressed_blob.h"

using testing::ElementsAre;

TEST(ByteStream, WritesLittleEndianAndTerminatedTexts) {
    ByteStream stream = createByteStreamWriter();
    stream.writeU32(0x01020304);
    stream.writeWString(u"ab");
    stream.writeWString(u"");
    EXPECT_THAT(stream.bytes(),
                ElementsAre(4, 3, 2, 1, 6, 0, 0, 0, 'a', 0, 'b', 0, 0, 0, 2, 0, 0, 0, 0, 0));
}

TEST(ByteStream, FailedReadLeavesTheValue) {
    struct Case {
        const char* name;
        Bytes data;
        std::size_t left;
    };
    const Case cases[] = {
        {"only a length", {0, 0, 0, 0}, 4},
        {"longer than the data", {8, 0, 0, 0, 'a', 0}, 2},
        {"cut length", {1, 0}, 2},
    };
    for (const Case& damaged : cases) {
        ByteStream stream(damaged.data);
        std::u16string text = u"before";
        EXPECT_FALSE(stream.readWString(text)) << damaged.name;
        EXPECT_EQ(text, u"before") << damaged.name;
        EXPECT_EQ(stream.remaining(), damaged.left) << damaged.name;
    }
}

TEST(ByteStream, TextEndsAtItsFirstZero) {
    ByteStream stream(Bytes{8, 0, 0, 0, 'a', 0, 0, 0, 'b', 0, 0, 0, 7});
    EXPECT_EQ(stream.requireWString(), u"a");
    EXPECT_EQ(stream.requireU8(), 7);
    EXPECT_THROW(stream.requireU8(), std::runtime_error);
}

TEST(CompressedBlob, GivesBackWhatWentIn) {
    const Bytes data(5000, 'x');
    Bytes blob;
    Bytes restored;
    ASSERT_TRUE(compressBuffer(data, blob));
    ASSERT_TRUE(uncompressBuffer(blob, restored));
    EXPECT_EQ(restored, data);
}

TEST(CompressedBlob, RefusesDamage) {
    Bytes good;
    ASSERT_TRUE(compressBuffer(Bytes(5000, 'x'), good));
    Bytes data;

    EXPECT_FALSE(uncompressBuffer({}, data));
    EXPECT_FALSE(uncompressBuffer({1, 0, 0, 0}, data));
    Bytes tooShort = good;
    tooShort[1] = 0;
    EXPECT_FALSE(uncompressBuffer(tooShort, data));
    Bytes cut(good.begin(), good.end() - 6);
    EXPECT_FALSE(uncompressBuffer(cut, data));
    // Claims 4 GB.
    Bytes huge = good;
    huge[3] = 0xff;
    EXPECT_FALSE(uncompressBuffer(huge, data));
    EXPECT_LT(data.capacity(), 1u << 20);
}
