#include "services/record/stream_access.h"

#include <gmock/gmock.h>
#include <zlib.h>

#include <cstring>
#include <random>

#include "devmode/record/devmode_access.h"
#include "foundation/storage/compressed_blob.h"

namespace {

using testing::ElementsAre;

Bytes makeStream(std::string_view text) {
    Bytes stream;
    EXPECT_TRUE(compressBuffer({text.begin(), text.end()}, stream));
    return stream;
}

TEST(StreamAccess, ChangesReachTheStream) {
    Bytes stream = makeStream(R"({"copies":"1","number":7,"nothing":null,"tray":"シ"})");
    stream.resize(3000);  // as an area of a DEVMODE has it
    {
        const auto access = StreamAccess::create(stream);
        ASSERT_TRUE(access);
        EXPECT_EQ(access->getValue(u"copies"), u"1");
        EXPECT_EQ(access->getValue(u"tray"), u"シ");
        for (const char16_t* name : {u"number", u"nothing", u"missing", u""})
            EXPECT_EQ(access->getValue(name), u"");
        EXPECT_FALSE(access->setValue(u"", u"1"));
        EXPECT_TRUE(access->setValue(u"copies", u"2"));
        EXPECT_TRUE(access->setValue(u"duplex", u"\"off\"\n"));
    }
    const auto access = StreamAccess::create(stream);
    ASSERT_TRUE(access);
    EXPECT_EQ(access->getValue(u"copies"), u"2");
    EXPECT_EQ(access->getValue(u"duplex"), u"\"off\"\n");
    WideStrings names;
    EXPECT_TRUE(access->keys(names));
    EXPECT_THAT(names, ElementsAre(u"copies", u"duplex", u"nothing", u"number", u"tray"));
}

TEST(StreamAccess, ReadingLeavesTheStreamAlone) {
    const Bytes original = makeStream(R"({ "copies" : "1" })");
    Bytes stream = original;
    StreamAccess::create(stream)->getValue(u"copies");
    EXPECT_EQ(stream, original);
}

TEST(StreamAccess, UnreadableStreamsAreRefused) {
    Bytes longer = makeStream("{}");
    longer[0] = 9;
    Bytes enormous = makeStream("{}");
    enormous[3] = 0xFF;
    Bytes deep = makeStream(std::string(100000, '['));
    for (Bytes stream : {Bytes(), Bytes(3000), makeStream("{"), longer, enormous, deep})
        EXPECT_FALSE(StreamAccess::create(stream));
}

TEST(StreamAccess, AnEmptyTextHoldsNothing) {
    Bytes stream(sizeof(DWORD) + compressBound(0));
    uLongf size = compressBound(0);
    ASSERT_EQ(compress(stream.data() + sizeof(DWORD), &size, stream.data(), 0), Z_OK);
    const Bytes original = stream;
    {
        const auto access = StreamAccess::create(stream);
        ASSERT_TRUE(access);
        EXPECT_EQ(access->getValue(u"copies"), u"");
        EXPECT_FALSE(access->setValue(u"copies", u"2"));
    }
    EXPECT_EQ(stream, original);
}

class DevmodeAccessTest : public testing::Test {
protected:
    DevmodeAccessTest() {
        devmode_.dmPublic.dmSize = sizeof(DEVMODEW);
        devmode_.dmPublic.dmDriverExtra = drvDevmodeExtra;
    }
    template <std::size_t size>
    static void store(BYTE (&area)[size], std::string_view text) {
        const Bytes stream = makeStream(text);
        ASSERT_LT(stream.size(), size);
        std::memcpy(area, stream.data(), stream.size());
    }
    std::unique_ptr<DevmodeAccess> open() const {
        return DevmodeAccess::create(&devmode_.dmPublic);
    }

    DrvDevmode_S devmode_{};
};

TEST_F(DevmodeAccessTest, PluginValuesStandInForMissingOnes) {
    EXPECT_FALSE(open());
    store(devmode_.core, R"({"copies":"1","fold":""})");
    store(devmode_.plugin, R"({"copies":"5","fold":"rightzfold"})");
    EXPECT_EQ(open()->getValue(u"fold"), u"");
    devmode_.pluginFlag = 1;
    EXPECT_EQ(open()->getValue(u"copies"), u"1");
    EXPECT_EQ(open()->getValue(u"fold"), u"rightzfold");

    devmode_.plugin[5] ^= 0xFF;
    EXPECT_FALSE(open());
    std::memset(devmode_.plugin, 0, sizeof devmode_.plugin);
    EXPECT_TRUE(open());
    devmode_.dmPublic.dmDriverExtra -= 1;
    EXPECT_FALSE(open());
}

TEST_F(DevmodeAccessTest, DamagedStreamsDoNoHarm) {
    store(devmode_.core, R"({"copies":"1","documentsize":"a4","orientation":"portrait"})");
    const DrvDevmode_S whole = devmode_;
    std::mt19937 random(7);
    for (int round = 0; round < 3000; ++round) {
        devmode_ = whole;
        for (int change = 0; change < 3; ++change)
            devmode_.core[random() % 90] = static_cast<BYTE>(random());
        if (const auto access = open())
            access->getValue(u"copies");
    }
}

}  // namespace
