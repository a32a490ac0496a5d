#include "database/store/description_store.h"

#include "database/store/byte_stream.h"
#include "description_fixture.h"

namespace {

Bytes serialized(ItemTable& table) {
    ByteStream stream;
    table.serialize(stream);
    return stream.bytes();
}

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
    const auto parsed = load(u"A");
    ASSERT_TRUE(parsed);
    const auto stored = load(u"A");
    host.values.clear();
    const auto clone = load(u"A Clone");

    buildModels();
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
    const auto ownerFor = [this](const std::u16string& user) {
        accessor = PrinterInfoAccessor(nullptr, user);
        const auto table = load(u"A");
        const CapsItem* owner = table ? table->find(u"owner") : nullptr;
        return owner ? owner->currentValue() : u"(none)";
    };
    EXPECT_EQ(ownerFor(u"anna"), u"anna");
    // From the copy that anna's load has stored.
    EXPECT_EQ(ownerFor(u"bob"), u"bob");
    EXPECT_EQ(ownerFor(u"charlotte"), u"charlotte");

    buildModels();
    host.values.clear();
    EXPECT_EQ(ownerFor(u"bob"), u"bob");
}

TEST_F(DescriptionTest, ChangedFilesReplaceTheStoredCopy) {
    writeArchive(driverArchive, {{u"a.psd", describe("A", "first")}, {u"innerdata.psd", shared}});
    EXPECT_EQ(loadedEdition(u"A"), u"first");

    writeArchive(driverArchive, {{u"a.psd", describe("A", "second")}, {u"innerdata.psd", shared}});
    EXPECT_EQ(loadedEdition(u"A"), u"second");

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
    host.values[u"CDB_SERIALIZEDPSD"] = ByteStream(cut).compress();
    EXPECT_EQ(loadedEdition(u"A"), u"first");

    buildModels();
    auto archive = ZipArchive::openZipArchive(driverArchive);
    ArchiveFiles files;
    for (const std::u16string& name : archive->entryNames()) {
        Bytes contents;
        archive->readFile(name, contents);
        if (name == u"a_0.ssd")
            contents.resize(contents.size() / 2);
        files.emplace_back(name, contents);
    }
    archive.reset();
    writeArchive(driverArchive, files);
    host.values.clear();
    EXPECT_EQ(loadedEdition(u"A"), u"first");
}

TEST_F(DescriptionTest, ExtensionModelStaysInUseUntilANewerRelease) {
    struct Case {
        const char* stored;
        const char* archive;
        bool replaced;
    };
    const Case cases[] = {{"1.2", "1.10", true},
                          {"1.0", "1.0.1", false},
                          {"2.0", "1.9", false},
                          {"1.0", "one.two", false}};
    writeArchive(driverArchive, {{u"a.psd", describe("A", "a")}, {u"innerdata.psd", shared}});
    for (const Case& releases : cases) {
        const auto release = [](const char* version) {
            return "release_version='" + std::string(version) + "'";
        };
        host.values.clear();
        writeArchive(extensionArchive,
                     {{u"b.psd", describe("B", "old", release(releases.stored))}});
        EXPECT_EQ(loadedEdition(u"B"), u"old");
        writeArchive(extensionArchive,
                     {{u"b.psd", describe("B", "new", release(releases.archive))}});
        EXPECT_EQ(loadedEdition(u"B"), releases.replaced ? u"new" : u"old")
            << releases.stored << " " << releases.archive;
    }
}

TEST_F(DescriptionTest, DriverModelWinsOverTheExtension) {
    writeArchive(driverArchive, {{u"a.psd", describe("A", "driver")}, {u"innerdata.psd", shared}});
    writeArchive(extensionArchive, {{u"a.psd", describe("A", "extension")}});
    EXPECT_EQ(loadedEdition(u"A"), u"driver");
    EXPECT_EQ(loadedEdition(u"A Clone"), u"driver");
    EXPECT_EQ(loadedEdition(u"Unknown"), u"");
}

TEST_F(DescriptionTest, NothingToLoadWithoutDescriptions) {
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
    const Bytes extended = toBytes(
        "<extcapspsd version='1.0'><replace txpath='/psd/model/item[@name=\"edition\"]'>"
        "<item name='edition' category='feature' type='pickone' default='extended'>"
        "<pickone name='extended'/></item></replace></extcapspsd>");
    const DWORD own = byteSum(description);
    const DWORD other = byteSum(extended);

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
    EXPECT_FALSE(isCertified({{u"a.b.chk", certify(own)}, {u"extcapsdata.psd", extended}}));
    EXPECT_TRUE(isCertified({{u"a.b.chk", certify(own)},
                             {u"extcapsdata.psd", extended},
                             {u"extcapsdata.chk", certify(other)}}));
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
    EXPECT_TRUE(paper->setCurrentValue(u"custompapersize", SetNow));
    EXPECT_FALSE(paper->setCurrentValue(u"custompapersize11", SetNow));
}
