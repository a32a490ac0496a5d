/*
 * Runs the locked file helpers on a private drive C: whose contents lie below rootFolder()/c, so
 * the link test can reach the same files through std::filesystem. Most tests build a small tree
 * with writeFileLocked, make one call and then look at the tree through read() or listFilesLocked.
 * The last two tests add a second thread to check that replacing and copying files holds up
 * against other users of the same path. Paths go in with backslashes, but listings come back with
 * forward slashes.
 */
#include "foundation/files/locked_files.h"

#include <fileapi.h>

#include <gmock/gmock.h>

#include <filesystem>
#include <thread>

#include "support/platform_test.h"

namespace {

using testing::UnorderedElementsAre;

class LockedFilesTest : public PlatformTest {
protected:
    // A failed read is recorded as a test failure but doesn't end the test, so the caller goes on
    // to compare whatever came back.
    static Bytes read(const std::u16string& path) {
        Bytes bytes;
        EXPECT_TRUE(readFileLocked(path, bytes));
        return bytes;
    }
};

// Neither d1 nor d2 exists before the write, which therefore has to create both.
TEST_F(LockedFilesTest, WritesAndReadsWithTheFoldersOnTheWay) {
    const std::u16string path = u"C:\\d1\\d2\\f.bin";
    EXPECT_FALSE(fileExistsLocked(path));
    EXPECT_TRUE(writeFileLocked(path, {1, 2, 3, 4, 5}));
    EXPECT_TRUE(directoryExistsLocked(u"C:\\d1\\d2"));
    EXPECT_EQ(read(path), (Bytes{1, 2, 3, 4, 5}));

    Bytes bytes;
    // Offset 1 and length 2 pick {2, 3} out of {1, 2, 3, 4, 5}. Offset 5 is the end of the file,
    // where the read fails and clears the buffer.
    EXPECT_TRUE(readFileLocked(path, bytes, 1, 2));
    EXPECT_EQ(bytes, (Bytes{2, 3}));
    EXPECT_FALSE(readFileLocked(path, bytes, 5));
    EXPECT_TRUE(bytes.empty());

    // Reading an empty file succeeds but leaves the buffer alone, so the 9 is still there. A
    // missing file fails and does empty it.
    EXPECT_TRUE(writeFileLocked(path, {}));
    bytes = {9};
    EXPECT_TRUE(readFileLocked(path, bytes));
    EXPECT_EQ(bytes, Bytes{9});
    EXPECT_FALSE(readFileLocked(u"C:\\missing", bytes));
    EXPECT_TRUE(bytes.empty());

    EXPECT_TRUE(deleteFileLocked(path));
    EXPECT_FALSE(deleteFileLocked(path));
}

TEST_F(LockedFilesTest, AFileExistsUnderItsOwnNameAlone) {
    ASSERT_TRUE(writeFileLocked(u"C:\\d\\f.txt", {1}));
    // Case doesn't matter, but a wildcard isn't expanded and forward slashes aren't accepted. A
    // path from listFilesLocked thus can't be handed to fileExistsLocked as it is.
    EXPECT_TRUE(fileExistsLocked(u"C:\\d\\F.TXT"));
    EXPECT_FALSE(fileExistsLocked(u"C:\\d\\*.txt"));
    EXPECT_FALSE(fileExistsLocked(u"C:/d/f.txt"));
}

TEST_F(LockedFilesTest, AFailedWriteKeepsTheOldContents) {
    const std::u16string path = u"C:\\d\\f.txt";
    // The read-only attribute is what makes the next write fail. The copy below it fails for want
    // of a source, and must find that out without harming the target.
    ASSERT_TRUE(writeFileLocked(path, {1, 2}, nullptr, FILE_ATTRIBUTE_READONLY));
    EXPECT_FALSE(writeFileLocked(path, {3}));
    EXPECT_FALSE(copyFileLocked(u"C:\\missing", path, true));
    EXPECT_EQ(read(path), (Bytes{1, 2}));
    EXPECT_THAT(listFilesLocked(u"C:\\d\\"), UnorderedElementsAre(u"C:/d/f.txt"));
}

// What a killed process left behind must neither be listed nor stand in a later write's way.
TEST_F(LockedFilesTest, AnUnfinishedFileIsNoFile) {
    // The suffix .~new marks a file still being written. Making it read-only is the harder case:
    // the write to f.txt has to succeed even though this file is there and refuses changes.
    ASSERT_TRUE(writeFileLocked(u"C:\\d\\f.txt.~new", {1}, nullptr, FILE_ATTRIBUTE_READONLY));
    EXPECT_TRUE(listFilesLocked(u"C:\\d\\").empty());
    EXPECT_TRUE(writeFileLocked(u"C:\\d\\f.txt", {2}));
    EXPECT_EQ(read(u"C:\\d\\f.txt"), Bytes{2});
}

TEST_F(LockedFilesTest, CopiesFilesAndTrees) {
    ASSERT_TRUE(writeFileLocked(u"C:\\a\\1", {1}));
    ASSERT_TRUE(writeFileLocked(u"C:\\a\\sub\\2", {2}));
    ASSERT_TRUE(writeFileLocked(u"C:\\b\\1", {9}));
    EXPECT_THAT(listFilesLocked(u"C:\\a\\"), UnorderedElementsAre(u"C:/a/1", u"C:/a/sub/2"));

    // With overwriting off, b\1 stays 9 and makes the result false, yet sub\2 is still copied.
    // False therefore means that something was left out, not that nothing was done.
    EXPECT_FALSE(copyDirectoryTree(u"C:\\a", u"C:\\b\\", false));
    EXPECT_EQ(read(u"C:\\b\\1"), Bytes{9});
    EXPECT_EQ(read(u"C:\\b\\sub\\2"), Bytes{2});
    EXPECT_TRUE(copyDirectoryTree(u"C:\\a", u"C:\\b\\", true));
    EXPECT_EQ(read(u"C:\\b\\1"), Bytes{1});
}

TEST_F(LockedFilesTest, ATreeGoesUnlessAFileRefuses) {
    ASSERT_TRUE(writeFileLocked(u"C:\\a\\sub\\1", {1}));
    ASSERT_TRUE(writeFileLocked(u"C:\\a\\2", {2}, nullptr, FILE_ATTRIBUTE_READONLY));
    // The read-only file 2 makes the removal fail, but sub and its file are gone by then. Nothing
    // is put back, and a second call finishes once the attribute is cleared.
    EXPECT_FALSE(removeDirectoryTreeLocked(u"C:\\a"));
    EXPECT_THAT(listFilesLocked(u"C:\\a\\"), UnorderedElementsAre(u"C:/a/2"));
    ASSERT_TRUE(SetFileAttributesW(u"C:\\a\\2", FILE_ATTRIBUTE_NORMAL));
    EXPECT_TRUE(removeDirectoryTreeLocked(u"C:\\a"));
    EXPECT_FALSE(directoryExistsLocked(u"C:\\a"));
}

TEST_F(LockedFilesTest, RemovingATreeNeverFollowsALink) {
    ASSERT_TRUE(writeFileLocked(u"C:\\mine\\1", {1}));
    ASSERT_TRUE(writeFileLocked(u"C:\\other\\2", {2}));
    const std::filesystem::path drive = rootFolder() + "/c";
    // One link lies inside the tree to be removed, the other is itself the folder to be removed.
    // In both cases only the link may go.
    std::filesystem::create_directory_symlink(drive / "other", drive / "mine/link");
    std::filesystem::create_directory_symlink(drive / "other", drive / "direct");
    EXPECT_TRUE(removeDirectoryTreeLocked(u"C:\\mine"));
    EXPECT_TRUE(removeDirectoryTreeLocked(u"C:\\direct"));
    // exists() follows links, and the target is still there, so false can only mean that the link
    // itself was removed.
    EXPECT_FALSE(std::filesystem::exists(drive / "direct"));
    EXPECT_EQ(read(u"C:\\other\\2"), Bytes{2});
}

TEST_F(LockedFilesTest, TimesReadBackAsTheyWereSet) {
    const DateTime time{2024, 1, 5, 9, 7, 3};
    DateTime read;
    EXPECT_FALSE(setFileTimeLocked(u"C:\\f", time));
    EXPECT_FALSE(tryGetFileTimeLocked(u"C:\\f", read));
    // A missing file yields the first moment of Windows file time, the start of 1601. Only
    // tryGetFileTimeLocked tells that apart from a real time.
    EXPECT_EQ(getFileTimeLocked(u"C:\\f"), (DateTime{1601, 1, 1, 0, 0, 0}));
    ASSERT_TRUE(writeFileLocked(u"C:\\f", {1}));
    EXPECT_TRUE(setFileTimeLocked(u"C:\\f", time));
    EXPECT_EQ(getFileTimeLocked(u"C:\\f"), time);
    EXPECT_TRUE(tryGetFileTimeLocked(u"C:\\f", read));
    EXPECT_EQ(read, time);
}

TEST_F(LockedFilesTest, ReadersMeetWholeFilesWhileTheyAreReplaced) {
    const std::u16string path = u"C:\\d\\f";
    const DateTime time{2024, 1, 5, 9, 7, 3};
    const auto write = [&](BYTE round) {
        // The first byte foretells the whole file: round 2 writes 201 bytes of value 2. A reader
        // who met a half-written or mixed file would see a length or byte that doesn't fit.
        EXPECT_TRUE(writeDerivedFileLocked(path, Bytes(1 + round * 100, round), time));
    };
    // The file has to exist before the writer starts, or the first read could find nothing.
    write(0);
    std::thread writer([&] {
        // The cast wraps at 256, so the size climbs to 25501 bytes and falls back to 1, which
        // covers both growing and shrinking files.
        for (int round = 0; round < 1000; ++round)
            write(static_cast<BYTE>(round));
    });
    for (int round = 0; round < 1000; ++round) {
        const Bytes bytes = read(path);
        // bytes[0] is used next and needs at least one byte.
        ASSERT_FALSE(bytes.empty());
        EXPECT_EQ(bytes, Bytes(1 + bytes[0] * 100, bytes[0]));
        // The time must already be set when the new contents appear under the name, or a reader
        // could catch the time of writing instead.
        EXPECT_EQ(getFileTimeLocked(path), time);
    }
    writer.join();
}

// If a copy held its source while waiting for its target, a to b and b to a could block each other
// for good, and the test would hang.
TEST_F(LockedFilesTest, CopiesInOppositeDirectionsDontWaitForEachOther) {
    ASSERT_TRUE(writeFileLocked(u"C:\\a", {1}));
    ASSERT_TRUE(writeFileLocked(u"C:\\b", {2}));
    const auto copy = [](const char16_t* source, const char16_t* target) {
        for (int i = 0; i < 200; ++i)
            EXPECT_TRUE(copyFileLocked(source, target, true));
    };
    std::thread back(copy, u"C:\\b", u"C:\\a");
    copy(u"C:\\a", u"C:\\b");
    back.join();
    // Timing decides whether 1 or 2 wins, so the files are compared only with each other.
    EXPECT_EQ(read(u"C:\\a"), read(u"C:\\b"));
}

}  // namespace
