// The package as it is built.

#include "devmode/databases/device_db.h"
#include "devmode/databases/media_type_db.h"
#include "devmode/databases/paper_db.h"
#include "devmode/wording/lang_db.h"
#include "driver_package_fixture.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/text/strings.h"
#include "services/driver_archive.h"

namespace {

class SamplePackageTest : public DriverPackageTest {
protected:
    SamplePackageTest() {
        // Drive Z: is this machine's own file system.
        platform::setProgramPath(replaceChar(u"Z:" + utf8ToWide(DRIVER_PACKAGE), u'/', u'\\') +
                                 u"\\lumbexui.dll");
        storage_ = openDriverStorage(environment_);
    }
    const Json::Value& document(const std::u16string& folder, const std::u16string& name) {
        const Json::Value* found = storage_->getReadOnly()->getDocument(folder, name);
        if (!found)
            throw std::runtime_error("no document " + wideToUtf8(name));
        return *found;
    }

    std::unique_ptr<LocalStorage> storage_;
};

TEST_F(SamplePackageTest, SaysEverythingInEveryLanguage) {
    const auto keys = [this](const std::u16string& language) {
        return document(u"metadata/wording/common", language).getMemberNames();
    };
    EXPECT_EQ(keys(u"german"), keys(u"english"));
    EXPECT_EQ(keys(u"japanese"), keys(u"english"));
    EXPECT_EQ(keys(u"arabic"), keys(u"english"));

    const std::pair<LANGID, std::u16string> languages[] = {{0x0409, u"Tray 1"},
                                                           {0x0407, u"Magazin 1"},
                                                           {0x0411, u"トレイ1"},
                                                           {0x0401, u"الدرج 1"},
                                                           {0x0410, u"Tray 1"}};
    for (const auto& [language, tray] : languages) {
        platform::setUserInterfaceLanguage(language);
        EXPECT_EQ(LangDB::create(environment_, &capsDB_)
                      ->getElementWording(u"standardpages_inputtray", u"tray1", 0),
                  tray);
    }
}

TEST_F(SamplePackageTest, KnowsTheSizeOfEveryPaper) {
    const auto database = createPaperDB(environment_, nullptr);
    const WideStrings papers =
        getJsonMemberNames(document(u"metadata/paper", u"paper"), u".standard_papers");
    EXPECT_GT(papers.size(), 10u);
    PaperExtent size;
    for (const std::u16string& paper : papers) {
        for (const auto* table : {u"off", u"on"})
            EXPECT_TRUE(
                database->getPaperSize(size, table, paper.c_str(), PaperUnit::Pixel, 1200, 600));
    }

    DrvDevmode_S devmode;
    ASSERT_TRUE(DeviceDB::create(environment_)->getFactoryDevmode(&devmode));
    ASSERT_TRUE(
        database->getPaperSize(size, nullptr, u"a4", PaperUnit::Millimetre, 0, sameResolution));
    EXPECT_EQ(devmode.dmPublic.dmPaperWidth, size.width);
    EXPECT_EQ(devmode.dmPublic.dmPaperLength, size.length);
    EXPECT_TRUE(MediaTypeDB::create(environment_, false)->getJobCommand(u"plainandrecycled"));
}

}  // namespace
