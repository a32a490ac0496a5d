/*
 * Builds archives of finished models and checks what ends up in them. The tests write source
 * archives with writeArchive, run DescriptionArchiveUpdate or rebuildExtensionArchive on them, and
 * then compare the entry names or load models from the result through a DescriptionStore.
 */
#include "database/store/description_archive.h"

#include <gmock/gmock.h>

#include "description_fixture.h"

using testing::Contains;
using testing::UnorderedElementsAre;

namespace {

constexpr char16_t outputPath[] = u"C:\\out\\new.psz";
constexpr char16_t secondPath[] = u"C:\\out\\newer.psz";

// Gives an empty list when the archive can't be opened, so a missing file fails the comparison
// instead of dereferencing null.
WideStrings entryNames(const std::u16string& path) {
    const auto archive = ZipArchive::openZipArchive(path);
    return archive ? archive->entryNames() : WideStrings();
}

}  // namespace

TEST_F(DescriptionTest, ArchiveHoldsModelsAndTheirSources) {
    // The second element has no name, so nothing can be built from it.
    const Bytes models = toBytes(
        "<psd version='1.0'><model id='A'/><model id=''><clonemodel id='B'/></model>"
        "<model id='C'/></psd>");
    writeArchive(driverArchive, {{u"m.psd", models}, {u"innerdata.psd", shared}});
    ASSERT_TRUE(DescriptionArchiveUpdate(driverArchive, {}, outputPath));
    // A finished model is named after its source and its position there. The nameless second
    // element still uses up number 1, so m_0 is followed by m_2.
    const auto built = UnorderedElementsAre(u"m_0.ssd", u"m_2.ssd", u"m.psd", u"innerdata.psd",
                                            u"modelssdlist.msl", u"specfilter.dat");
    EXPECT_THAT(entryNames(outputPath), built);
    const auto archive = ZipArchive::openZipArchive(outputPath);
    // This is the time writeArchive gives its entries, so the finished model takes it over from
    // there and not from the clock.
    EXPECT_EQ(archive->entryTime(u"m_0.ssd"), (DateTime{2024, 12, 5, 10, 20, 30}));

    // A second run replaces what the first one made.
    ASSERT_TRUE(DescriptionArchiveUpdate(outputPath, {}, secondPath));
    EXPECT_THAT(entryNames(secondPath), built);
}

TEST_F(DescriptionTest, NoArchiveWithoutTheSharedDescription) {
    writeArchive(driverArchive, {{u"a.psd", describe("A", "first")}});
    EXPECT_FALSE(DescriptionArchiveUpdate(driverArchive, {}, outputPath));
    EXPECT_FALSE(fileExistsLocked(outputPath));
    EXPECT_FALSE(DescriptionArchiveUpdate(u"C:\\missing.psz", {}, outputPath));
}

TEST_F(DescriptionTest, ExtensionArchiveFollowsTheRawOne) {
    const std::u16string raw = u"C:\\raw.psz";
    const std::u16string target = getExtensionArchivePath(u"Driver");
    // The driver's shared description lists one option for edition, which decides below what
    // remains of the extension's models.
    const Bytes limits =
        toBytes("<innerpsd><item name='edition'><pickone name='known'/></item></innerpsd>");
    writeArchive(driverArchive, {{u"a.psd", describe("A", "a")}, {u"innerdata.psd", limits}});
    writeArchive(raw, {{u"b.psd", describe("B", "known")}, {u"c.psd", describe("C", "unknown")}});
    ASSERT_TRUE(rebuildExtensionArchive(driverArchive, raw, u"Driver"));
    // Unlike a driver archive, this one holds neither innerdata.psd nor specfilter.dat.
    EXPECT_THAT(entryNames(target), UnorderedElementsAre(u"b_0.ssd", u"c_0.ssd", u"b.psd", u"c.psd",
                                                         u"modelssdlist.msl"));

    // An adapter without a host can't store a copy, so the models must come from the archives.
    const DataAccessAdapter nothing;
    auto store = DescriptionStore::create(accessor, nothing, driverArchive, target);
    ASSERT_TRUE(store);
    EXPECT_TRUE(store->loadItemTable(u"B")->find(u"edition"));
    // The driver doesn't know its only option.
    EXPECT_FALSE(store->loadItemTable(u"C")->find(u"edition"));

    // Lets go of the archives before the target is rebuilt and deleted.
    store.reset();

    // What can't be built leaves the present archive.
    ASSERT_TRUE(writeFileLocked(raw, toBytes("damaged")));
    EXPECT_FALSE(rebuildExtensionArchive(driverArchive, raw, u"Driver"));
    EXPECT_THAT(entryNames(target), Contains(u"b_0.ssd"));

    // A missing raw archive is no failure: the call succeeds and removes the extension archive
    // that was built from it.
    deleteFileLocked(raw);
    EXPECT_TRUE(rebuildExtensionArchive(driverArchive, raw, u"Driver"));
    EXPECT_FALSE(fileExistsLocked(target));
}
