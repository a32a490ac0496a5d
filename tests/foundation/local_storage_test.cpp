/*
 * Checks the storage that lays a user's documents over those shipped in a package, and the URIs
 * that point into it. Documents are changed in memory and reach the user's folder with
 * saveDocument(), while writeData() goes to the disk directly. Without a version of the user, the
 * package's document is used with its extensions merged over it in the order given to create().
 * Tests open a second storage on the same folders to tell what was saved from what just sits in
 * memory. The package's index is kept on disk and is valid for one file time of the package.
 */
#include "foundation/storage/local_storage.h"

#include <gmock/gmock.h>
#include <platform/control.h>
#include <windows.h>

#include "foundation/files/locked_files.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/storage/storage_names.h"
#include "foundation/storage/uri_store.h"
#include "foundation/system/binary_buffer.h"
#include "foundation/text/text_conversion.h"
#include "support/bytes.h"
#include "support/platform_test.h"
#include "support/test_package.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

std::string toText(const Bytes& bytes) {
    return {bytes.begin(), bytes.end()};
}

class LocalStorageTest : public PlatformTest {
protected:
    LocalStorageTest() {
        // Each box is answered at once and its text kept, so tests can check which errors were
        // shown and how many.
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            EXPECT_EQ(call.caption, u"JSON Syntax Error");
            EXPECT_EQ(call.type, 0x40030u);
            boxes_.push_back(wideToUtf8(call.text));
            return IDOK;
        });
        // Both extensions add to settings.json, and onlyb.json exists in b alone. Two documents
        // are broken on purpose: the package's own broken.json, and b's version of main.dij, whose
        // base version is sound.
        package_ = writeTestPackage(
            "package.cfz",
            {{"gui/main/settings.json", R"({"color":"grey","trays":[{"id":1},{"id":2}]})"},
             {"gui/main/broken.json", "{"},
             {"gui/layout/main.dij", R"({"title":"Main"})"},
             {"extension/a/gui/main/settings.json",
              R"({"trays":[{"@target":{"id":2},"size":"A3"},{"id":3}],"extra":true})"},
             {"extension/b/gui/main/settings.json", R"({"trays":["@deduped",{"id":1}]})"},
             {"extension/b/gui/main/onlyb.json", R"("b")"},
             {"extension/b/gui/layout/main.dij", "["}});
    }

    // Each call starts a session with nothing in memory. The order of the extensions matters, as b
    // is laid over what a has left.
    std::unique_ptr<LocalStorage> open() {
        return LocalStorage::create(u"Driver", u"printer:1", package_, {u"a", u"b"}, u"cfz");
    }
    // The text "(none)" keeps a failed read apart from an empty document.
    std::string read(LocalStorage& storage, const std::u16string& name, StorageLayer layer) {
        Bytes bytes;
        return storage.readData(bytes, u"gui/main", name, layer) ? toText(bytes) : "(none)";
    }

    std::u16string package_;
    std::vector<std::string> boxes_;
};

TEST_F(LocalStorageTest, ExtensionsAreLaidOverThePackage) {
    const auto storage = open();
    LocalStorage::ReadOnly& shipped = *storage->getReadOnly();
    // Extension a gives tray 2 its size and appends tray 3; b then offers tray 1 after "@deduped",
    // which is there already and adds nothing. Member names come out sorted, so "extra" stands
    // before "trays".
    EXPECT_EQ(storage->serializeDocument(u"gui/main", u"settings", false),
              u"{\"color\":\"grey\",\"extra\":true,"
              u"\"trays\":[{\"id\":1},{\"id\":2,\"size\":\"A3\"},{\"id\":3}]}\n");

    std::vector<Bytes> layers;
    // Case, backslashes, a closing separator and the written ending make no difference to the
    // name. The layers come as the package's own, then a, then b.
    EXPECT_TRUE(shipped.readAllLayers(layers, u"GUI\\main\\", u"settings.json"));
    ASSERT_EQ(layers.size(), 3u);
    Bytes bytes;
    EXPECT_TRUE(shipped.readData(bytes, u"gui/main", u"settings", u""));
    EXPECT_EQ(bytes, layers[0]);
    EXPECT_TRUE(shipped.readData(bytes, u"gui/main", u"settings", u"b"));
    EXPECT_EQ(bytes, layers[2]);
    // An empty extension name prefers the package's own version, but falls back to an extension if
    // there is none. With basePackageOnly that fallback is off.
    EXPECT_TRUE(shipped.readData(bytes, u"gui/main", u"onlyb", u""));
    EXPECT_FALSE(shipped.contains(u"gui/main", u"onlyb", basePackageOnly));
}

TEST_F(LocalStorageTest, TheUsersDocumentStandsOverTheShippedOne) {
    {
        const auto storage = open();
        storage->writeString(u"gui/main", u"settings", u".color", u"blue");
        // The write has changed the document in memory; the user's file doesn't exist until it is
        // saved.
        EXPECT_FALSE(storage->exists(u"gui/main", u"settings", StorageLayer::User));
        storage->saveDocument(u"gui/main", u"settings", true);
    }
    const auto storage = open();
    EXPECT_EQ(getDocumentString(*storage, u"gui\\main", u"settings.json", u".color"), u"blue");
    EXPECT_EQ(storage->getSize(u"gui/main", u"settings", u".trays"), 3u);
    // The last argument of saveDocument() was true, which gives the indented form, while the
    // package's text stays as it was packed.
    EXPECT_THAT(read(*storage, u"settings", StorageLayer::User), StartsWith("{\n   \"color\""));
    EXPECT_THAT(read(*storage, u"settings", StorageLayer::Package),
                StartsWith("{\"color\":\"grey"));
    // Printer and user each have a folder of their own. The colon of "printer:1" can't stand in a
    // file name and becomes _3A, its hex code.
    EXPECT_TRUE(fileExistsLocked(
        u"C:\\ProgramData\\MORVA_DRV\\Driver\\printer_3A1\\tester\\gui\\main\\settings.json"));

    // Another user has another folder and sees the shipped color.
    platform::setProcessUser(u"other");
    EXPECT_EQ(getDocumentString(*open(), u"gui/main", u"settings", u".color"), u"grey");

    platform::setProcessUser(u"tester");
    // Removes the user's version, so a new session is back at the shipped one.
    EXPECT_TRUE(storage->removeData(u"gui/main", u"settings"));
    EXPECT_EQ(getDocumentString(*open(), u"gui/main", u"settings", u".color"), u"grey");
}

TEST_F(LocalStorageTest, SnapshotsRollBackWhatIsInMemory) {
    const auto storage = open();
    const auto color = [&] {
        return getDocumentString(*storage, u"gui/main", u"settings", u".color");
    };
    // Without a snapshot this has no effect.
    storage->restoreSnapshot();
    storage->writeString(u"gui/main", u"settings", u".color", u"one");
    storage->pushSnapshot();
    storage->writeString(u"gui/main", u"settings", u".color", u"two");
    storage->pushSnapshot();
    storage->writeString(u"gui/main", u"settings", u".color", u"three");
    setJsonBool(storage->tempDocument(), u".shown", true);
    // Drops the second snapshot, the one with "two", and leaves the documents as they are. The
    // restore below then goes back to the first one, taken at "one".
    storage->popSnapshot();
    EXPECT_EQ(color(), u"three");
    EXPECT_EQ(storage->getTempValueKind(u".shown"), JsonValueKind::Boolean);
    storage->restoreSnapshot();
    EXPECT_EQ(color(), u"one");
    // The temporary document belongs to the snapshot too, so a value set after it was taken is
    // gone.
    EXPECT_EQ(storage->getTempValueKind(u".shown"), JsonValueKind::None);
}

TEST_F(LocalStorageTest, WhatTheDiskRefusesStaysForTheSession) {
    const auto storage = open();
    ASSERT_TRUE(storage->writeData(toBytes("old"), u"gui/main", u"x"));
    const std::u16string file = storage->getDataFolder() + u"gui\\main\\x.json";
    // The attribute makes the disk refuse both the write and the removal that follow.
    ASSERT_TRUE(SetFileAttributesW(file.c_str(), FILE_ATTRIBUTE_READONLY));
    EXPECT_FALSE(storage->writeData(toBytes("new"), u"gui/main", u"x"));
    EXPECT_FALSE(storage->removeData(u"gui/main", u"x"));
    // The refused data is kept in memory for this storage, although writeData() returned false and
    // a removal was tried since. A new session reads the old file.
    EXPECT_EQ(read(*storage, u"x", StorageLayer::User), "new");
    EXPECT_EQ(read(*open(), u"x", StorageLayer::User), "old");

    ASSERT_TRUE(SetFileAttributesW(file.c_str(), FILE_ATTRIBUTE_NORMAL));
    EXPECT_TRUE(storage->writeData(toBytes("newer"), u"gui/main", u"x"));
    EXPECT_EQ(read(*storage, u"x", StorageLayer::User), "newer");
    EXPECT_TRUE(storage->removeData(u"gui/main", u"x"));
    // After a write that succeeded and a removal, neither the file nor the copy kept in memory may
    // show up.
    EXPECT_FALSE(storage->exists(u"gui/main", u"x", StorageLayer::UserThenPackage));
}

TEST_F(LocalStorageTest, NamesNeverLeaveTheUsersFolder) {
    const auto storage = open();
    const std::u16string outside = storage->getCommonDataFolder() + u"secret.json";
    ASSERT_TRUE(writeFileLocked(outside, toBytes("1")));
    // From the user's folder, two steps up lead past the printer's to the folder of "_common", so
    // this scope would reach the file written above if it were followed.
    const std::u16string scope = u"../../_common";
    Bytes bytes;
    EXPECT_FALSE(storage->readData(bytes, scope, u"secret", StorageLayer::UserThenPackage));
    EXPECT_FALSE(storage->exists(scope, u"secret", StorageLayer::User));
    EXPECT_FALSE(storage->removeData(scope, u"secret"));
    EXPECT_FALSE(storage->writeData(toBytes("2"), scope, u"secret"));
    // The steps up may hide in the name as well as in the scope.
    EXPECT_FALSE(storage->writeData(toBytes("2"), u"", u"..\\..\\_common\\secret.json"));
    ASSERT_TRUE(readFileLocked(outside, bytes));
    EXPECT_EQ(toText(bytes), "1");

    // Dots and backslashes are replaced by their hex codes, 2E and 5C, so each name stays a single
    // folder.
    EXPECT_EQ(makePrinterDataFolderPath(u"..", u"a\\b", true),
              u"C:\\ProgramData\\MORVA_DRV\\_2E_2E\\a_5Cb\\");
}

TEST_F(LocalStorageTest, SyntaxErrorsAreShownAndPassedOver) {
    auto storage = open();
    ASSERT_TRUE(storage->writeData(toBytes("{\"color\":"), u"gui/main", u"settings"));
    // The user's version doesn't parse, so the shipped one takes its place, and the box names the
    // broken file and the line.
    EXPECT_EQ(getDocumentString(*storage, u"gui/main", u"settings", u".color"), u"grey");
    EXPECT_THAT(boxes_, ElementsAre(StartsWith("gui\\main\\settings.json\n\n* Line 1")));

    // What could be read of it doesn't get into the version of an extension either.
    ASSERT_TRUE(storage->writeData(toBytes("{\"a\":1,"), u"gui/main", u"onlyb"));
    // The parser may have read the member "a" before it failed. If that stayed in the result, it
    // would be more than the plain text "b".
    EXPECT_EQ(storage->serializeDocument(u"gui/main", u"onlyb", false), u"\"b\"\n");

    boxes_.clear();
    EXPECT_TRUE(storage->getDocument(u"gui/main", u"broken")->isNull());
    // One broken layer leaves the whole document null, even though the package's own version has a
    // title.
    EXPECT_TRUE(storage->getDocument(u"gui/layout", u"main.dij")->isNull());
    EXPECT_THAT(boxes_, ElementsAre(StartsWith("gui\\main\\broken.json\n\n"),
                                    StartsWith("extension\\b\\gui\\layout\\main.dij\n\n")));
}

TEST_F(LocalStorageTest, DocumentsThatExistNowhereCanBeFilled) {
    const auto storage = open();
    // Without a name there is no document at all. An unknown name gives one that is null and can
    // be written to.
    EXPECT_EQ(storage->getDocument(u"a/b", u""), nullptr);
    EXPECT_EQ(storage->serializeDocument(u"a/b", u"new", false), u"null\n");
    // Writing element 1 of a missing list makes the list, and element 0 is filled with null.
    storage->writeBool(u"a/b", u"new", u".list[1]", true);
    storage->saveDocument(u"a/b", u"new", false);
    EXPECT_EQ(open()->serializeDocument(u"a/b", u"new", false), u"{\"list\":[null,true]}\n");

    // Only the user's own version is preloaded, and never over a cached one.
    storage->preloadDocument(u"gui/main", u"settings");
    // On disk element 0 is still null. If preloading replaced the cached document, the kind below
    // would be Null and not Boolean.
    storage->writeBool(u"a/b", u"new", u".list[0]", false);
    storage->preloadDocument(u"a/b", u"new");
    EXPECT_EQ(storage->getValueKind(u"a/b", u"new", u".list[0]"), JsonValueKind::Boolean);
}

// Checks when a stored index of the package is used again. It has to carry the package's own file
// time and be whole; otherwise it is built from the package.
class PackageIndexTest : public LocalStorageTest {
protected:
    PackageIndexTest() { setPackageTime({2024, 1, 1, 12, 0, 0}); }

    // The time is remembered because writeIndex() stamps the index with it.
    void setPackageTime(const DateTime& time) {
        packageTime_ = time;
        EXPECT_TRUE(setFileTimeLocked(package_, time));
    }
    // Whether a new session finds the item; an index that only names "marked" tells whether it is
    // taken as it is or built anew.
    bool finds(const std::u16string& name) { return open()->getReadOnly()->contains({}, name, {}); }
    // Without the package's time the index would be rejected as outdated, and the test would say
    // nothing about its contents.
    void writeIndex(const Bytes& image) {
        ASSERT_TRUE(writeFileLocked(indexPath_, image));
        ASSERT_TRUE(setFileTimeLocked(indexPath_, packageTime_));
    }
    // An index starts with the number of entries, followed by a name and two words for each. The
    // count can be set wrong while the checksum is still right, since finish() computes it
    // afterwards.
    static Bytes markedIndex(std::uint32_t count = 1) {
        BinaryBuffer buffer;
        const std::uint32_t position[2] = {};
        buffer.writeWords(&count, 1);
        buffer.writeString(u"marked.json");
        buffer.writeWords(position, 2);
        return buffer.finish();
    }

    const std::u16string indexPath_ = u"C:\\ProgramData\\MORVA_DRV\\Driver\\_common\\cfz_index.dat";
    DateTime packageTime_;
};

TEST_F(PackageIndexTest, IsBuiltAnewWhenThePackageChangesAndOnlyThen) {
    EXPECT_FALSE(finds(u"marked"));
    // The first session has written the index and given it the package's time, not the current
    // one.
    EXPECT_EQ(getFileTimeLocked(indexPath_), packageTime_);
    writeIndex(markedIndex());
    // The package holds no such item, so it can only come from the stored index.
    EXPECT_TRUE(finds(u"marked"));
    // A difference of one second is enough to build the index anew.
    setPackageTime({2024, 1, 1, 12, 0, 1});
    EXPECT_FALSE(finds(u"marked"));
    EXPECT_EQ(getFileTimeLocked(indexPath_), packageTime_);
}

TEST_F(PackageIndexTest, IsBuiltAnewWhenItIsDamaged) {
    const Bytes whole = markedIndex();
    // The empty and the shortened image fail as buffers. The others have a valid checksum and fail
    // by their count: 0 leaves an entry over, while 2 and 0xFFFFFFFF promise entries that aren't
    // there.
    const Bytes cases[] = {{},
                           {whole.begin(), whole.end() - 5},
                           markedIndex(0),
                           markedIndex(2),
                           markedIndex(0xFFFFFFFF)};
    for (const Bytes& image : cases) {
        writeIndex(image);
        EXPECT_TRUE(open()->getReadOnly()->contains(u"gui/main", u"settings", u""));
        EXPECT_FALSE(finds(u"marked"));
    }
}

TEST_F(PackageIndexTest, APackageReplacedInTheSessionIsReadByName) {
    const auto storage = open();
    ASSERT_EQ(read(*storage, u"onlyb", StorageLayer::Package), "\"b\"");
    // The storage stays open and has already read from the old package. The new one has an entry
    // in front and no settings.json, so a position remembered from before would give wrong
    // contents.
    writeTestPackage(
        "package.cfz",
        {{"first", "1"}, {"extension/b/gui/main/onlyb.json", "new"}, {"gui/main/other.json", "3"}});
    EXPECT_EQ(read(*storage, u"onlyb", StorageLayer::Package), "new");
    EXPECT_EQ(read(*storage, u"settings", StorageLayer::Package), "(none)");
}

TEST_F(PackageIndexTest, APackagePutThereLaterIsFound) {
    // The storage can be made before its package exists, and it has to look again when it is next
    // asked.
    const auto storage = LocalStorage::create(u"Driver", u"p", u"C:\\later.cfz", {}, u"cfz");
    EXPECT_FALSE(storage->getReadOnly()->contains(u"", u"a", u""));
    writeTestPackage("later.cfz", {{"a.json", "1"}});
    EXPECT_TRUE(storage->getReadOnly()->contains(u"", u"a", u""));
}

TEST_F(LocalStorageTest, ListsAreReadFromWhereAnUriPoints) {
    // Set before open(), which passes package_ on. In the layout, "deep" occurs twice, once nested
    // in the second module and once after it; the search goes into nested modules first and so
    // finds "d", not "later".
    package_ = writeTestPackage("lists.cfz",
                                {{"gui/main/lists.json", R"({"list":["b",1,"a"],"text":"c"})"},
                                 {"gui/layout/page.dij", R"({"name":"page","list":["p"],"modules":[
                          {"name":"x"},{"modules":[{"name":"deep","list":["d"]}]},
                          {"name":"deep","list":["later"]}]})"}});
    const auto storage = open();
    storage->tempDocument()["found"]["list"].append("t");
    // Just the texts of a list are given, so the 1 is missing from the first result. A value that
    // isn't a list, a URI without a path and an unknown module give an empty list.
    const std::map<std::u16string, WideStrings> lists = {
        {u"local:gui/main/lists?path=.list", {u"b", u"a"}},
        {u"local:gui/main/lists?path=.text", {}},
        {u"local:gui/main/lists", {}},
        {u"temp:.found.list", {u"t"}},
        {u"layout:page?path=.list", {u"p"}},
        {u"layout:page/deep?path=.list", {u"d"}},
        {u"layout:page/none?path=.list", {}},
        {u"layout:page", {}},
        {u"", {}}};
    for (const auto& [uri, list] : lists)
        EXPECT_EQ(resolveItemsUri(*storage, uri), list) << wideToUtf8(uri);
}

TEST(ResourceUri, IsTakenApart) {
    // For "local:" the last slash splits scope and name, and without one the scope is empty. A
    // path has to start with a dot to count: in "local:doc?path=a/b" it doesn't, so the text is
    // split at its slash as if it were a plain name. A layout without a path is no resource, and
    // neither is a name with a caret.
    const struct {
        std::u16string uri;
        ResourceUriKind kind;
        WideStrings parts;
        std::u16string path;
    } cases[] = {
        {u"temp:filter.last", ResourceUriKind::Temporary, {}, u"filter.last"},
        {u"local:shortcut", ResourceUriKind::LocalDocument, {u"", u"shortcut"}, u""},
        {u"local:common/shortcut?path=.items",
         ResourceUriKind::LocalValue,
         {u"common", u"shortcut"},
         u".items"},
        {u"local:a/b/doc?path=.x", ResourceUriKind::LocalValue, {u"a/b", u"doc"}, u".x"},
        {u"local:doc?path=a/b", ResourceUriKind::LocalDocument, {u"doc?path=a", u"b"}, u""},
        {u"layout:main?path=.x", ResourceUriKind::Layout, {u"main", u""}, u".x"},
        {u"layout:main/sub?path=.x", ResourceUriKind::LayoutSubDocument, {u"main", u"sub"}, u".x"},
        {u"layout:main", ResourceUriKind::None, {}, u"kept"},
        {u"local:a^b", ResourceUriKind::None, {}, u"kept"},
        {u"C:\\file.json", ResourceUriKind::None, {}, u"kept"},
        {u"", ResourceUriKind::None, {}, u"kept"},
    };
    for (const auto& test : cases) {
        // Both start with old contents, because a URI that isn't recognized empties the parts but
        // leaves the path as it was.
        WideStrings parts{u"old"};
        std::u16string path = u"kept";
        EXPECT_EQ(parseResourceUri(test.uri, parts, path), test.kind);
        EXPECT_EQ(parts, test.parts);
        EXPECT_EQ(path, test.path);
        EXPECT_EQ(isResourceUri(test.uri), test.kind != ResourceUriKind::None);
    }
    const ResourceLocation location = getResourceLocation(u"local:a/b/doc?path=.x");
    EXPECT_THAT((WideStrings{location.scope, location.name, location.path}),
                ElementsAre(u"a/b", u"doc", u".x"));
    // A layout has no scope and name in the storage, so its location stays empty.
    EXPECT_THAT(getResourceLocation(u"layout:main?path=.x").name, IsEmpty());
}

TEST_F(LocalStorageTest, ResourceUrisTellTheKindOfTheirValue) {
    // Opened without extensions, because the broken main.dij of b would leave the layout without
    // its title.
    const auto storage = LocalStorage::create(u"Driver", u"p", package_, {}, u"cfz");
    setJsonInt(storage->tempDocument(), u".n", 1);
    // None stands for a URI without a path as well as for a document or a module that doesn't
    // exist.
    const std::pair<std::u16string, JsonValueKind> cases[] = {
        {u"local:gui/main/settings?path=.trays", JsonValueKind::Array},
        {u"local:gui/main/settings", JsonValueKind::None},
        {u"local:gui/main/absent?path=.x", JsonValueKind::None},
        {u"temp:.n", JsonValueKind::Number},
        {u"layout:main?path=.title", JsonValueKind::String},
        {u"layout:main/sub?path=.title", JsonValueKind::None},
    };
    for (const auto& [uri, kind] : cases)
        EXPECT_EQ(getResourceValueKind(*storage, uri), kind);
}

}  // namespace
