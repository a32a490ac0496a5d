/*
 * Checks reading through two kinds of file access, a package and the local disk, and the JSON
 * documents loaded on top. PackageTest writes a package, points its access object at it and asks
 * by name; JsonHelperTest writes a local file and loads that. Failures come back as false, an
 * empty buffer or a null pointer, and broken JSON also sends a debug message. Some tests rewrite
 * the package under the same access object, which then has to answer from the new contents.
 */
#include <gmock/gmock.h>
#include <platform/control.h>

#include <fstream>
#include <random>

#include "foundation/files/archive_file_access.h"
#include "foundation/files/local_file_access.h"
#include "foundation/files/locked_files.h"
#include "foundation/json/json_helper.h"
#include "foundation/json/json_path.h"
#include "foundation/text/text_conversion.h"
#include "support/bytes.h"
#include "support/platform_test.h"
#include "support/test_package.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class PackageTest : public PlatformTest {
protected:
    // The path is kept so that tests can change the package's time or bytes without telling the
    // access object.
    void write(const std::vector<TestPackageEntry>& entries) {
        path_ = writeTestPackage("package.cfz", entries);
        access_.setArchivePath(path_);
    }

    std::u16string path_;
    ArchiveFileAccess access_;
};

TEST_F(PackageTest, NamesAreTakenInAnySpelling) {
    write({{"Gui/", ""}, {"Gui/Layout/Main.DIJ", "{}"}, {"other.json", "1"}});
    // The entry "Gui/" is a folder and isn't listed, and names come back in lower case with
    // forward slashes.
    EXPECT_THAT(access_.listFiles(u""), ElementsAre(u"gui/layout/main.dij", u"other.json"));
    // The folder works as a plain prefix: "./gui/lay" matches although it stops in the middle of a
    // name. Case, the kind of slash and a leading "./" or slash don't count.
    for (const char16_t* folder : {u"gui/", u"\\Gui\\", u"./gui/lay"})
        EXPECT_THAT(access_.listFiles(folder), ElementsAre(u"gui/layout/main.dij"));
    Bytes bytes;
    for (const char16_t* name :
         {u"gui/layout/main.dij", u"\\GUI\\layout\\main.dij", u"./gui/layout/MAIN.dij"}) {
        EXPECT_TRUE(access_.readFile(name, bytes));
        EXPECT_EQ(bytes, toBytes("{}"));
    }
    EXPECT_FALSE(access_.readFile(u"gui/", bytes));
    EXPECT_FALSE(access_.writeFile(u"other.json", bytes));
}

TEST_F(PackageTest, LongAndForeignNamesAreFound) {
    // Longer than MAX_PATH, which is 260, so a buffer of that size would cut the name.
    const std::string longName = std::string(300, 'a') + ".json";
    // FC and DF are single bytes of the Western code page and no valid UTF-8, so the name has to
    // be converted before it matches the wide one below.
    write({{longName, "long"}, {"gr\xFC\xDF.json", "western"}});
    Bytes bytes;
    EXPECT_TRUE(access_.readFile(std::u16string(longName.begin(), longName.end()), bytes));
    EXPECT_EQ(bytes, toBytes("long"));
    EXPECT_TRUE(access_.readFile(u"gr\u00fc\u00df.json", bytes));
    EXPECT_EQ(bytes, toBytes("western"));
}

TEST_F(PackageTest, TimesAreThoseOfTheEntryOrOfThePackage) {
    write({{"a.json", "1"}});
    const DateTime packageTime{2020, 2, 29, 23, 59, 58};
    ASSERT_TRUE(setFileTimeLocked(path_, packageTime));
    EXPECT_EQ(access_.getFileTime(u""), packageTime);
    EXPECT_EQ(getFileDateTime(&access_), packageTime);
    // A name gives the time stored with its entry, which the new file time of the package doesn't
    // touch. An unknown name gives an empty DateTime, not the package's time.
    EXPECT_EQ(access_.getFileTime(u"A.json"), (DateTime{2021, 12, 3, 4, 5, 30}));
    EXPECT_EQ(access_.getFileTime(u"b.json"), DateTime());
}

TEST_F(PackageTest, AMissingPackageIsEmpty) {
    // A path is accepted before there is a file, and reading then finds nothing; just the empty
    // path is refused.
    EXPECT_TRUE(access_.setArchivePath(u"C:\\none.cfz"));
    EXPECT_FALSE(access_.setArchivePath(u""));
    Bytes bytes;
    EXPECT_FALSE(access_.readFile(u"a", bytes));
    EXPECT_THAT(access_.listFiles(u""), IsEmpty());
}

TEST_F(PackageTest, AnEntryThatIsNotWholeGivesNothing) {
    const std::string contents(5000, 'x');
    write({{"a.txt", contents}});
    Bytes package;
    ASSERT_TRUE(readFileLocked(path_, package));
    // The size that the directory states, 24 bytes after the start of its only record.
    const std::string signature = "PK\x01\x02";
    const auto directory =
        std::search(package.begin(), package.end(), signature.begin(), signature.end());
    ASSERT_NE(directory, package.end());
    for (const BYTE highByte : {BYTE(0x01), BYTE(0xFF)}) {
        // The size is stored with its low byte first, so byte 27 is its highest. With 0x01 the
        // entry claims 5000 + 16777216 = 16782216 bytes, with 0xFF more than 4 billion, while the
        // data still gives 5000.
        directory[27] = highByte;
        ASSERT_TRUE(writeFileLocked(path_, package));
        // Starts with a byte in it, to show that a failed read empties the buffer.
        Bytes bytes{1};
        EXPECT_FALSE(access_.readFile(u"a.txt", bytes));
        EXPECT_THAT(bytes, IsEmpty());
    }
}

TEST_F(PackageTest, DamageNeverDoesMoreThanHideEntries) {
    // The fixed seed makes each run damage the same bytes, so a failure can be repeated.
    std::mt19937 random(5);
    std::string noise(3000, '\0');
    for (char& byte : noise)
        byte = static_cast<char>(random());
    write({{"a/b.json", "{\"a\":[1,2,3]}"}, {"noise", noise}});
    Bytes whole;
    ASSERT_TRUE(readFileLocked(path_, whole));
    const std::string hostPath = platform::root() + "/c/package.cfz";

    for (int round = 0; round < 200; ++round) {
        Bytes damaged = whole;
        for (int i = 0; i < 4; ++i)
            damaged[random() % damaged.size()] = static_cast<BYTE>(random());
        // Every fourth round, from the first on, also cuts the package at a random length, which
        // may be zero.
        if (round % 4 == 0)
            damaged.resize(random() % damaged.size());
        std::ofstream(hostPath, std::ios::binary)
            .write(reinterpret_cast<const char*>(damaged.data()),
                   static_cast<std::streamsize>(damaged.size()));
        for (const auto& entry : access_.listEntries()) {
            Bytes bytes;
            // An entry may be missing or refuse to be read, but bytes that are handed out have to
            // equal one of the two contents that were packed.
            EXPECT_TRUE(!access_.readEntry(entry, bytes) || bytes == toBytes(noise) ||
                        bytes == toBytes("{\"a\":[1,2,3]}"));
        }
    }
}

class JsonHelperTest : public PlatformTest {
protected:
    JsonHelperTest() {
        // The handler holds the address of this fixture, so it must not be called once the test
        // object is gone.
        platform::setDebugOutputHandler(
            [this](const std::u16string& text) { messages_.push_back(wideToUtf8(text)); });
    }
    std::unique_ptr<JsonHelper> load(std::string_view text) {
        EXPECT_TRUE(access_.writeFile(u"C:\\a.json", toBytes(text)));
        return JsonHelper::create(&access_, u"C:\\a.json");
    }

    LocalFileAccess access_;
    std::vector<std::string> messages_;
};

TEST_F(JsonHelperTest, ReadsUpToTheFirstZero) {
    // The 9 characters are the 7 of the object, a zero and a brace that would be a syntax error if
    // it were read.
    EXPECT_EQ(getJsonInt(load(std::string_view("{\"a\":1}\0{", 9))->root(), u".a"), 1);
    // An empty file gives a helper with a null root, whereas an empty byte buffer, a missing file
    // and an empty name give no helper. None of these counts as a syntax error, so no message is
    // sent.
    EXPECT_TRUE(load("")->root().isNull());
    EXPECT_EQ(JsonHelper::createFromBytes({}, u"x"), nullptr);
    EXPECT_EQ(JsonHelper::create(&access_, u"C:\\none.json"), nullptr);
    EXPECT_EQ(JsonHelper::create(&access_, u""), nullptr);
    EXPECT_THAT(messages_, IsEmpty());
}

TEST_F(JsonHelperTest, SyntaxErrorsAreToldToTheDebugger) {
    EXPECT_EQ(load("{\"a\":}"), nullptr);
    // Nesting this deep has to end as a parse error and not exhaust the stack.
    EXPECT_EQ(load(std::string(100000, '[')), nullptr);
    const auto message = HasSubstr("Json File Parse error!\r\nFileName = C:\\a.json\r\nMessage = ");
    EXPECT_THAT(messages_, ElementsAre(message, message));
}

}  // namespace
