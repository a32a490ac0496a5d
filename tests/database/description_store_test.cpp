/*
 * Tests which source a model is loaded from and when a source is passed over. The candidates are
 * the copy under CDB_SERIALIZEDPSD in the host, the finished models in an archive and the
 * descriptions themselves. Each load() creates a new store, so just the files and host.values
 * carry over from one load to the next. Tests steer the choice by rewriting an archive, which also
 * gives it a newer file time, and by clearing host.values to get past the copy. buildModels() has
 * to follow writeArchive(), because it works on the driver archive that is there.
 */
#include "database/store/description_store.h"

#include "description_fixture.h"
#include "input/byte_stream.h"

namespace {

// Turns a whole table into bytes, so that two tables can be compared in one step.
Bytes serialized(ItemTable& table) {
    ByteStream stream;
    table.serialize(stream);
    return stream.bytes();
}

// Makes the contents of a check file; the sum is written in hexadecimal, so 255 becomes
// value='ff'.
Bytes certify(DWORD sum) {
    std::ostringstream text;
    text << "<psdhash version='1.0'><key value='" << std::hex << sum << "'/></psdhash>";
    return toBytes(text.str());
}

}  // namespace

TEST_F(DescriptionTest, AllSourcesAnswerAlike) {
    const Bytes sharedItems = toBytes(
        "<innerpsd><item inneritem='yes' name='code' category='feature' type='string' default='a'>"
        "<string min='0' max='8' chartype='nocheck'/></item></innerpsd>");
    writeArchive(driverArchive,
                 {{u"a.psd", describe("A", "first")}, {u"innerdata.psd", sharedItems}});
    // The order of the loads picks their sources: the first parses the description and leaves a
    // copy, the second finds that copy, and the one after the clearing has to parse again.
    const auto parsed = load(u"A");
    ASSERT_TRUE(parsed);
    const auto stored = load(u"A");
    host.values.clear();
    const auto clone = load(u"A Clone");

    buildModels();
    // Drops the copy once more, so this load can use the finished models that buildModels() has
    // just added.
    host.values.clear();
    const auto prebuilt = load(u"A Clone");

    ASSERT_TRUE(stored);
    ASSERT_TRUE(prebuilt);
    EXPECT_EQ(serialized(*stored), serialized(*parsed));
    // The model's name is an item too, and these were asked for by another.
    for (const auto* table : {prebuilt.get(), clone.get()}) {
        ASSERT_TRUE(table && table->find(u"edition"));
        EXPECT_EQ(table->find(u"code")->valueText(), u"a");
        EXPECT_EQ(table->find(u"edition")->valueText(), u"first");
    }
}

TEST_F(DescriptionTest, ADefaultMayBeTheNameOfTheUser) {
    const Bytes sharedItems = toBytes(
        "<innerpsd><item inneritem='yes' name='owner' category='feature' type='string' "
        "default='@loginname'><string min='0' max='4' chartype='nocheck'/></item></innerpsd>");
    writeArchive(driverArchive,
                 {{u"a.psd", describe("A", "first")}, {u"innerdata.psd", sharedItems}});
    // Changes the user but leaves host.values alone, so a copy made for one user is still there
    // when the next one loads.
    const auto ownerFor = [this](const std::u16string& user) {
        accessor = PrinterInfoAccessor(nullptr, user);
        const auto table = load(u"A");
        const CapsItem* owner = table ? table->find(u"owner") : nullptr;
        return owner ? owner->currentValue() : u"(none)";
    };
    EXPECT_EQ(ownerFor(u"anna"), u"anna");
    // From the copy that anna's load has stored.
    EXPECT_EQ(ownerFor(u"bob"), u"bob");
    // Nine characters, although the item's string has a max of 4: the name comes back uncut.
    EXPECT_EQ(ownerFor(u"charlotte"), u"charlotte");

    buildModels();
    host.values.clear();
    // The build is given no accessor and so knows no user; the name has to be filled in while
    // loading.
    EXPECT_EQ(ownerFor(u"bob"), u"bob");
}

TEST_F(DescriptionTest, ChangedFilesReplaceTheStoredCopy) {
    writeArchive(driverArchive, {{u"a.psd", describe("A", "first")}, {u"innerdata.psd", shared}});
    EXPECT_EQ(loadedEdition(u"A"), u"first");

    // The host keeps its copy here. It must be recognised as outdated, since the archive now has
    // other contents and a newer time.
    writeArchive(driverArchive, {{u"a.psd", describe("A", "second")}, {u"innerdata.psd", shared}});
    EXPECT_EQ(loadedEdition(u"A"), u"second");

    // The edition stays the same in the next step, so the stored bytes are compared to see that a
    // change to innerdata.psd alone renews the copy.
    const Bytes before = host.values[u"CDB_SERIALIZEDPSD"];
    writeArchive(driverArchive, {{u"a.psd", describe("A", "second")},
                                 {u"innerdata.psd", toBytes("<innerpsd><!-- new --></innerpsd>")}});
    EXPECT_EQ(loadedEdition(u"A"), u"second");
    EXPECT_NE(host.values[u"CDB_SERIALIZEDPSD"], before);
}

TEST_F(DescriptionTest, DamagedCopiesGiveWayToTheNextSource) {
    writeArchive(driverArchive, {{u"a.psd", describe("A", "first")}, {u"innerdata.psd", shared}});
    ASSERT_EQ(loadedEdition(u"A"), u"first");

    // Whole as a blob, but its last record is cut.
    ByteStream whole;
    ASSERT_TRUE(whole.loadCompressed(host.values[u"CDB_SERIALIZEDPSD"]));
    Bytes cut = whole.bytes();
    cut.resize(cut.size() - 9);
    // Packed again after the cut, so unpacking still succeeds and the loss shows up only while the
    // records are read.
    host.values[u"CDB_SERIALIZEDPSD"] = ByteStream(cut).compress();
    EXPECT_EQ(loadedEdition(u"A"), u"first");

    buildModels();
    auto archive = ZipArchive::openZipArchive(driverArchive);
    ArchiveFiles files;
    // Copies the archive entry by entry and halves the finished model. Its source a.psd stays
    // whole, which leaves the load something to fall back on.
    for (const std::u16string& name : archive->entryNames()) {
        Bytes contents;
        archive->readFile(name, contents);
        if (name == u"a_0.ssd")
            contents.resize(contents.size() / 2);
        files.emplace_back(name, contents);
    }
    // Closes the archive before its file is written anew.
    archive.reset();
    writeArchive(driverArchive, files);
    // Otherwise the copy could answer and the damaged entry would never be read.
    host.values.clear();
    EXPECT_EQ(loadedEdition(u"A"), u"first");
}

// An option more in a plug-in's piece, as a newer driver brings it to printers that are there.
TEST_F(DescriptionTest, ChangedPiecesReachEveryModel) {
    // Writes a driver archive whose plug-in piece merges one more option into edition, then builds
    // the finished models from it.
    const auto install = [this](const char* option) {
        const std::string piece =
            "<pluginpsd version='1.0'><merge txpath='/psd/model/item[@name=\"edition\"]'><item>"
            "<pickone name='" +
            std::string(option) + "'/></item></merge></pluginpsd>";
        writeArchive(driverArchive, {{u"a.psd", describe("A", "first")},
                                     {u"innerdata.psd", shared},
                                     {u"plugin/some/some.psd", toBytes(piece)}});
        buildModels();
    };
    install("old");
    const std::u16string raw = u"C:\\raw.psz";
    writeArchive(raw, {{u"b.psd", describe("B", "first")}});
    // Model B comes from the raw archive, but is built together with the driver's files and so
    // gets the driver's piece too.
    ASSERT_TRUE(DescriptionArchiveUpdate(driverArchive, raw, extensionArchive));
    // Each model needs a host of its own, because a host has one place for a copy. The loop swaps
    // after each load, and two swaps restore the start, so in the second loop A and B each meet
    // their own old copy again.
    MemoryHost otherHost;
    for (const WCHAR* model : {u"A", u"B"}) {
        EXPECT_TRUE(load(model)->find(u"edition")->hasOption(u"old"));
        std::swap(host, otherHost);
    }
    // Rewrites the driver archive alone. The extension archive still holds B as built with the old
    // piece, and B must show the new option all the same.
    install("new");
    for (const WCHAR* model : {u"A", u"B"}) {
        EXPECT_TRUE(load(model)->find(u"edition")->hasOption(u"new"));
        std::swap(host, otherHost);
    }
}

TEST_F(DescriptionTest, AModelOutlivesItsArchiveInItsCopy) {
    writeArchive(driverArchive, {{u"a.psd", describe("A", "a")}, {u"innerdata.psd", shared}});
    writeArchive(extensionArchive, {{u"b.psd", describe("B", "old")}});
    EXPECT_EQ(loadedEdition(u"B"), u"old");
    writeArchive(extensionArchive, {{u"b.psd", describe("B", "new")}});
    EXPECT_EQ(loadedEdition(u"B"), u"new");
    // From here the copy is the one place that still has B, and it must be the later version.
    deleteFileLocked(extensionArchive);
    EXPECT_EQ(loadedEdition(u"B"), u"new");
}

// When both archives have a model of the same name, the driver's is taken, under its clone's name
// as well. A name that neither has gives no table, which loadedEdition() turns into an empty text.
TEST_F(DescriptionTest, DriverModelWinsOverTheExtension) {
    writeArchive(driverArchive, {{u"a.psd", describe("A", "driver")}, {u"innerdata.psd", shared}});
    writeArchive(extensionArchive, {{u"a.psd", describe("A", "extension")}});
    EXPECT_EQ(loadedEdition(u"A"), u"driver");
    EXPECT_EQ(loadedEdition(u"A Clone"), u"driver");
    EXPECT_EQ(loadedEdition(u"Unknown"), u"");
}

TEST_F(DescriptionTest, NothingToLoadWithoutDescriptions) {
    // Goes through what may be lacking: the archive, a model, the shared description, and last a
    // file that is no archive.
    EXPECT_EQ(load(u"A"), nullptr);
    writeArchive(driverArchive, {{u"innerdata.psd", shared}});
    EXPECT_EQ(load(u"A"), nullptr);
    writeArchive(driverArchive, {{u"a.psd", describe("A", "first")}});
    EXPECT_EQ(load(u"A"), nullptr);
    ASSERT_TRUE(writeFileLocked(driverArchive, toBytes("no archive")));
    EXPECT_EQ(load(u"A"), nullptr);
}

TEST_F(DescriptionTest, CheckFilesCertifyTheDescriptions) {
    const Bytes description = describe("A", "first");
    // Replaces the whole edition item, so the loaded default tells whether this piece was applied.
    const Bytes extended = toBytes(
        "<extcapspsd version='1.0'><replace txpath='/psd/model/item[@name=\"edition\"]'>"
        "<item name='edition' category='feature' type='pickone' default='extended'>"
        "<pickone name='extended'/></item></replace></extcapspsd>");
    const DWORD own = byteSum(description);
    const DWORD other = byteSum(extended);

    // Takes the list by value because it adds to it. The description's name has two dots, so
    // a.b.chk is found only if just the last ending is exchanged.
    const auto isCertified = [&](ArchiveFiles files) {
        files.emplace_back(u"a.b.psd", description);
        files.emplace_back(u"innerdata.psd", shared);
        writeArchive(driverArchive, files);
        host.values.clear();
        return !load(u"A")->checkFileMismatch();
    };
    EXPECT_FALSE(isCertified({}));
    EXPECT_TRUE(isCertified({{u"a.b.chk", certify(own)}}));
    EXPECT_FALSE(isCertified({{u"a.b.chk", certify(own + 1)}}));
    // A sum for the model's description doesn't cover extcapsdata.psd, which needs a check file of
    // its own.
    EXPECT_FALSE(isCertified({{u"a.b.chk", certify(own)}, {u"extcapsdata.psd", extended}}));
    EXPECT_TRUE(isCertified({{u"a.b.chk", certify(own)},
                             {u"extcapsdata.psd", extended},
                             {u"extcapsdata.chk", certify(other)}}));
    // Relies on the archive that the last isCertified() call has left.
    EXPECT_EQ(loadedEdition(u"A"), u"extended");
}

TEST_F(DescriptionTest, CustomPaperSizesNeedNoRegistration) {
    writeArchive(driverArchive,
                 {{u"innerdata.psd", shared},
                  {u"a.psd", toBytes("<psd version='1.0'><model id='A'><item name='documentsize' "
                                     "category='feature' type='pickone' default='a4'>"
                                     "<pickone name='a4'/><pickone name='custompapersize'/>"
                                     "<pickone name='custompapersize11'/></item></model></psd>")}});
    const auto table = load(u"A");
    CapsItem* const paper = table->find(u"documentsize");
    // Both names are listed as options, yet just the one without a number can be set here; being
    // listed isn't enough.
    EXPECT_TRUE(paper->setCurrentValue(u"custompapersize", SetNow));
    EXPECT_FALSE(paper->setCurrentValue(u"custompapersize11", SetNow));
}
