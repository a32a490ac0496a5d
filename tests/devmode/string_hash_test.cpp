#include "devmode/databases/string_hash.h"

#include <gmock/gmock.h>

#include "foundation/files/locked_files.h"
#include "foundation/system/binary_buffer.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

using testing::ElementsAre;

WideStrings keysOf(const StringHash& table) {
    WideStrings keys;
    for (const StringHash::Element* element : table)
        keys.push_back(element->first);
    return keys;
}

TEST(StringHash, KeepsTheOrderOfItsKeys) {
    StringHash table;
    for (const char16_t* key : {u"a-b", u"", u"b-a", u"a-b"})
        table.set(key, std::u16string(u"of ") + key);
    table.set(u"a-b", u"new");
    EXPECT_EQ(table.count(), 3u);
    EXPECT_THAT(keysOf(table), ElementsAre(u"b-a", u"", u"a-b"));
    EXPECT_EQ(*table.get(u"a-b"), u"new");
    EXPECT_EQ(*table.get(u""), u"of ");
    EXPECT_EQ(table.get(u"A-B"), nullptr);
}

class StringHashCacheFileTest : public PlatformTest {
protected:
    StringHashCacheFileTest() {
        addTestPrinter(u"Printer", u"Driver");
        printer_ = PrinterHandle::create(u"Printer", 0, 0);
        table_.set(u"*_off", u"Off");
        table_.set(u"duplex_*", u"");
    }
    StringHashCacheFile file() const { return {u"wording\\index.dat", printer_.get()}; }

    const std::u16string path_ = u"C:\\ProgramData\\MORVA_DRV\\Driver\\_common\\wording\\index.dat";
    const DateTime time_{2024, 5, 6, 7, 8, 9};
    std::unique_ptr<PrinterHandle> printer_;
    StringHash table_;
};

TEST_F(StringHashCacheFileTest, GivesTheTableBackWhileItsSourceIsTheSame) {
    StringHash loaded;
    EXPECT_FALSE(file().load(loaded, time_));
    ASSERT_TRUE(file().save(table_, 16, time_, false, u"id"));
    DateTime later = time_;
    ++later.second;
    EXPECT_FALSE(file().load(loaded, later));
    EXPECT_EQ(loaded.count(), 0u);
    ASSERT_TRUE(file().load(loaded, time_));
    // Patterns are tried in this order.
    EXPECT_EQ(keysOf(loaded), keysOf(table_));
    EXPECT_EQ(*loaded.get(u"duplex_*"), u"");
}

TEST_F(StringHashCacheFileTest, TheIdentityCountsWhereAsked) {
    ASSERT_TRUE(file().save(table_, 16, time_, true, u"1.0"));
    StringHash loaded;
    EXPECT_FALSE(file().load(loaded, time_, u"1.1"));
    EXPECT_EQ(loaded.count(), 0u);
    EXPECT_TRUE(file().load(loaded, time_, u"1.0"));
}

TEST_F(StringHashCacheFileTest, ADamagedFileIsNoTable) {
    ASSERT_TRUE(file().save(table_, 16, time_));
    Bytes image;
    ASSERT_TRUE(readFileLocked(path_, image));
    const auto loads = [&](const Bytes& contents) {
        EXPECT_TRUE(writeFileLocked(path_, contents) && setFileTimeLocked(path_, time_));
        StringHash loaded;
        return file().load(loaded, time_) || loaded.count() != 0;
    };
    ASSERT_TRUE(loads(image));
    for (const std::size_t offset : {std::size_t(0), std::size_t(9), image.size() - 1}) {
        Bytes damaged = image;
        damaged[offset] ^= 1;
        EXPECT_FALSE(loads(damaged)) << offset;
    }
    EXPECT_FALSE(loads({image.begin(), image.end() - 6}));
    EXPECT_FALSE(loads({}));

    // More pairs than there are.
    BinaryBuffer buffer;
    const std::uint32_t count = 0xFFFFFFFF;
    buffer.writeWords(&count, 1);
    for (const char16_t* text : {u"disable_id_check", u"", u"key", u"value"})
        buffer.writeString(text);
    EXPECT_FALSE(loads(buffer.finish()));
}

}  // namespace
