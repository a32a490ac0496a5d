/*
 * Checks driver information that is made without a printer, from a DriverInfo.json in the current
 * folder or, if there is none, not at all. The values under "registory" are then read by key paths
 * of scope and name. The fixture moves the whole process into the test's folder and back.
 */
#include "foundation/printer/driver_info.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "support/platform_test.h"

namespace {

// Without a printer the driver asks a document in the current folder.
class DriverInfoTest : public PlatformTest {
protected:
    DriverInfoTest() { std::filesystem::current_path(rootFolder()); }
    ~DriverInfoTest() override { std::filesystem::current_path(previous_); }

private:
    // Initialized before the constructor's body runs, so it still holds the folder from before the
    // move.
    std::filesystem::path previous_ = std::filesystem::current_path();
};

TEST_F(DriverInfoTest, NeedsAPrinterOrADocument) {
    try {
        DriverInfo::create(nullptr, nullptr, nullptr);
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "Bad Allocation");
    }
}

TEST_F(DriverInfoTest, ADocumentStandsInForThePrinter) {
    std::ofstream("DriverInfo.json")
        << R"({"printername": "P", "registory": {"ui_scope": {"n": 3, "list": ["a", "b"]}}})";
    const auto info = DriverInfo::create(nullptr, nullptr, nullptr);
    EXPECT_EQ(info->getPrinterName(), u"P");
    EXPECT_EQ(info->getDriverName(), u"");
    EXPECT_TRUE(info->isRegistryWritable());
    LONG number = 0;
    info->getInt(makeRegistoryKeyPath(u"n", u"ui_scope"), number);
    EXPECT_EQ(number, 3);
    WideStrings list;
    info->getStringArray(makeRegistoryKeyPath(u"list", u"ui_scope"), list);
    EXPECT_THAT(list, testing::ElementsAre(u"a", u"b"));
    DWORD value = 0;
    // The document has n in this very scope, but printer data isn't served from there.
    EXPECT_FALSE(info->getPrinterDataDword(u"n", value, u"ui_scope"));
}

TEST(RegistoryKeyPath, LeavesOutEmptyPartsOfTheScope) {
    // Backslashes part the scope, and the empty part between two of them is dropped, which gives
    // a.b before the name.
    EXPECT_EQ(makeRegistoryKeyPath(u"c", u"a\\\\b"), u"registory.a.b.c");
    EXPECT_EQ(makeRegistoryKeyPath(u"c", u""), u"registory.c");
}

}  // namespace
