/*
 * Tests the two wrappers around the function tables that a host hands over. DataAccessAdapter
 * works on a MemoryHost, whose values and read counter show what was stored and how often the host
 * was asked. PrinterInfoAccessor gets a table of small lambdas, or none. Both have fixed answers
 * for a missing table.
 */
#include <gtest/gtest.h>

#include "input/data_access_adapter.h"
#include "input/printer_info_accessor.h"
#include "support/memory_host.h"

TEST(DataAccessAdapter, ReadsTextsOfAnyLength) {
    MemoryHost host;
    const CDB_DataAccess_S table = host.dataAccess();
    const DataAccessAdapter adapter(&table);
    // 512 characters fill the usual buffer and leave no room for a terminator in it.
    for (const auto& [length, reads] : {std::pair{400, 1}, {512, 1}, {2000, 2}, {0, 1}}) {
        const std::u16string text(length, u'x');
        host.reads = 0;
        std::u16string read = u"old";
        ASSERT_TRUE(adapter.setString(u"text", text));
        // The size is in bytes, two for each character, so no terminator is stored.
        EXPECT_EQ(host.values[u"text"].size(), text.size() * 2);
        EXPECT_TRUE(adapter.getString(u"text", &read));
        EXPECT_EQ(read, text);
        EXPECT_EQ(host.reads, reads) << length;
    }
    std::u16string untouched = u"old";
    EXPECT_FALSE(adapter.getString(u"missing", &untouched));
    EXPECT_EQ(untouched, u"old");
}

TEST(DataAccessAdapter, StoresBytesAndNumbers) {
    MemoryHost host;
    const CDB_DataAccess_S table = host.dataAccess();
    const DataAccessAdapter adapter(&table);
    const Bytes bytes{1, 2, 3};
    Bytes read;
    DWORD number = 0;
    EXPECT_TRUE(adapter.setBlob("blob", bytes.data(), 3));
    EXPECT_TRUE(adapter.getBlob("blob", read));
    EXPECT_EQ(read, bytes);
    EXPECT_TRUE(adapter.setDword("number", 77));
    EXPECT_TRUE(adapter.getDword("number", &number));
    EXPECT_EQ(number, 77u);
    // Returns the number of bytes copied, here the four of a DWORD.
    EXPECT_EQ(adapter.getBuffer("number", &number, 4), 4u);
    EXPECT_FALSE(adapter.getBlob("missing", read));
    EXPECT_FALSE(adapter.getDword("missing", &number));
}

TEST(DataAccessAdapter, AnswersFalseWithoutAHost) {
    const DataAccessAdapter adapter;
    Bytes bytes;
    DWORD number = 0;
    std::u16string text;
    EXPECT_FALSE(adapter.canWrite());
    EXPECT_FALSE(adapter.getBlob("x", bytes) || adapter.getDword("x", &number) ||
                 adapter.getString(u"x", &text) || adapter.setBlob("x", "y", 1) ||
                 adapter.setDword("x", 1) || adapter.setString(u"x", u"y"));
}

TEST(PrinterInfoAccessor, HasAFixedAnswerForWhatTheHostLacks) {
    // With a null table the login name still comes back, because it is passed to the constructor
    // and not asked of the host.
    const PrinterInfoAccessor accessor(nullptr, u"login");
    EXPECT_EQ(accessor.printerText1(), u"");
    EXPECT_EQ(accessor.loginName(), u"login");
    EXPECT_EQ(accessor.spoolDataFormat(), u"raw");
    EXPECT_TRUE(accessor.isQueued());
    EXPECT_EQ(accessor.accessMode(), 1u);
    EXPECT_EQ(accessor.askComponent(u"a", u"b", u"c"), std::u16string());
    EXPECT_EQ(accessor.componentText(u"c"), std::u16string());
}

TEST(PrinterInfoAccessor, GivesTextsBack) {
    // Static, because a lambda that is to become a plain function pointer can't capture a local
    // variable.
    static int released = 0;
    CDB_PrinterInfoAccess_S table{};
    table.printerText1 = [](void*) -> WCHAR* {
        auto* text = new WCHAR[2];
        text[0] = u'd';
        text[1] = 0;
        return text;
    };
    table.printerText2 = [](void*) -> WCHAR* { return nullptr; };
    // Has to match the new[] in printerText1.
    table.freeText = [](WCHAR* text) {
        ++released;
        delete[] text;
    };
    table.isQueued = [](void*) -> BOOL { return 2; };
    const PrinterInfoAccessor accessor(&table);
    EXPECT_EQ(accessor.printerText1(), u"d");
    EXPECT_EQ(accessor.printerText2(), u"");
    // Two texts were asked for, but the null one must not be given back, so the count is one.
    EXPECT_EQ(released, 1);
    // The host's answer of 2 reads as not queued, while a missing table reads as queued.
    EXPECT_FALSE(accessor.isQueued());
}
