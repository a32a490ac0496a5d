/*
 * Checks a cache of byte values under text keys that lives in a folder, in a block of the
 * printer's data, or moves from the block to the folder. Each open() makes a new cache over the
 * same owner, so what a later one reads must have been stored outside the earlier object. The
 * tests then look at the raw places: the block, the mark beside it and the entry file in the
 * folder.
 */
#include "services/file_cache.h"

#include <fileapi.h>

#include <platform/control.h>

#include "printer_fixture.h"

namespace {

class FileCacheTest : public PrinterTest {
protected:
    std::unique_ptr<CacheStorageIF> open(CacheKind kind = CacheKind::Moving) {
        return createCacheStorage(kind, owner_, u"Answers");
    }
    // A hit that left the buffer alone would show as 0xEE. A miss gives an empty value, just as a
    // stored empty value would.
    static Bytes read(CacheStorageIF& cache, const std::u16string& key) {
        Bytes value{0xEE};
        return cache.read(key, value) ? value : Bytes{};
    }
    Bytes storedBlob() {
        Bytes blob;
        data().getBinary(u"Answers", blob, scope_);
        return blob;
    }
    DWORD mark() {
        DWORD value = 0;
        data().getDword(u"Answers_file_cache", value, scope_);
        return value;
    }

    // The two paths build on each other and on the base class's folder, so their order of
    // declaration matters.
    const std::u16string folder_ = printerFolder_ + u"FileCache@Answers";
    const std::u16string placeEntry_ = folder_ + u"\\_file_cache";
    // Holds a plain pointer to the handle: a test that replaces printer_ must set owner_.printer
    // again.
    CacheOwner owner_{printer_.get(), &lock_, u"Driver", u"folder", u"Printer"};
};

TEST_F(FileCacheTest, EveryKindKeepsAndForgetsValues) {
    for (const CacheKind kind : {CacheKind::Folder, CacheKind::PrinterData, CacheKind::Moving}) {
        SCOPED_TRACE(static_cast<int>(kind));
        EXPECT_EQ(read(*open(kind), u"2.dat"), Bytes());
        // The temporary cache ends with the statement, which brings its value into storage before
        // the next line opens another.
        open(kind)->write(u"2.dat", {1, 2, 3});
        open(kind)->write(u"2.dat", {4, 5});
        open(kind)->write(u"3.dat", {6});
        EXPECT_EQ(read(*open(kind), u"2.dat"), (Bytes{4, 5}));
        EXPECT_TRUE(open(kind)->remove(u"2.dat"));
        EXPECT_EQ(read(*open(kind), u"2.dat"), Bytes());
        open(kind)->write(u"2.dat", {7});
        EXPECT_TRUE(open(kind)->removeAll());
        EXPECT_EQ(read(*open(kind), u"2.dat"), Bytes());
        // The kinds share the folder and the value name, so leftovers of one would be read by the
        // next.
        removeDirectoryTreeLocked(folder_);
        data().deleteValue(u"Answers", scope_);
    }
}

TEST_F(FileCacheTest, TheStoredBlockHasItsFormat) {
    {
        // The block is written when the cache ends: still empty inside this scope, complete after
        // it.
        const auto cache = open();
        cache->write(u"b", {9, 8});
        cache->write(u"ab", {});
        EXPECT_EQ(storedBlob(), Bytes());
    }
    // Numbers are four bytes, lowest first, and a key's length counts UTF-16 units: "ab" is 2,
    // then four bytes. It stands before "b" although it was written later.
    EXPECT_EQ(storedBlob(), (Bytes{2, 0, 0, 0,                  // entries
                                   2, 0, 0, 0, 'a', 0, 'b', 0,  // key
                                   0, 0, 0, 0,                  // its value
                                   1, 0, 0, 0, 'b', 0, 2,   0, 0, 0, 9, 8}));
    EXPECT_FALSE(directoryExistsLocked(folder_));
}

TEST_F(FileCacheTest, ADamagedBlockIsAnEmptyCache) {
    // The first block is too short for its count. The second promises two entries and ends after a
    // whole first one, which is dropped too. The third has lengths far beyond its end.
    for (const Bytes& blob :
         {Bytes{0}, Bytes{2, 0, 0, 0, 1, 0, 0, 0, 'a', 0, 1, 0, 0, 0, 7}, Bytes(40, 0xFF)}) {
        data().setBytes(u"Answers", blob, scope_);
        EXPECT_EQ(read(*open(), u"a"), Bytes());
    }
}

TEST_F(FileCacheTest, ARemovalMovesTheCacheToItsFolder) {
    open()->write(u"old", {1});
    const auto opened = open();
    // Removing a key that was not there succeeds as well, and is enough to start the move.
    EXPECT_TRUE(opened->remove(u"other"));
    opened->write(u"new", {2});
    // One zero byte replaces the old block; it is too short for a count and so reads as empty.
    EXPECT_EQ(storedBlob(), Bytes{0});
    EXPECT_EQ(mark(), 1u);
    EXPECT_EQ(readText(placeEntry_), "\1");
    EXPECT_TRUE(GetFileAttributesW(folder_.c_str()) & FILE_ATTRIBUTE_HIDDEN);
    // Old values are not carried along; only what is written after the move is found.
    EXPECT_EQ(read(*open(), u"old"), Bytes());
    EXPECT_EQ(read(*open(), u"new"), Bytes{2});
    EXPECT_EQ(readText(folder_ + u"\\new"), "\2");

    // The mark in the printer's data brings back the one in the folder.
    open()->removeAll();
    EXPECT_EQ(read(*open(), u"new"), Bytes());
    EXPECT_EQ(readText(placeEntry_), "\1");
}

TEST_F(FileCacheTest, AUserWithoutRightsMovesTheCacheToo) {
    open()->write(u"old", {1});
    printer_ = PrinterHandle::create(u"Printer", 0, 0);
    // The assignment above destroyed the handle that the owner pointed to.
    owner_.printer = printer_.get();
    platform::setLimitedUsers({u"tester"});
    open()->remove(u"old");
    // This user cannot change the printer's data, so the entry in the folder holds 2 instead of 1.
    EXPECT_EQ(readText(placeEntry_), "\2");
    EXPECT_EQ(read(*open(), u"old"), Bytes());
    // Emptying the folder must not send the cache back to the old block.
    open()->removeAll();
    EXPECT_EQ(read(*open(), u"old"), Bytes());

    // Whoever may write the printer's data clears them up, even through a handle that may not.
    platform::setLimitedUsers({});
    open()->remove(u"any");
    EXPECT_EQ(readText(placeEntry_), "\1");
    EXPECT_EQ(storedBlob(), Bytes{0});
}

TEST_F(FileCacheTest, NothingLeavesTheFolder) {
    const auto cache = open(CacheKind::Folder);
    EXPECT_FALSE(cache->write(u"..\\outside", {1}));
    EXPECT_FALSE(fileExistsLocked(printerFolder_ + u"outside"));
    owner_.printerFolderName.clear();
    EXPECT_FALSE(open(CacheKind::Folder)->write(u"key", {1}));
}

}  // namespace
