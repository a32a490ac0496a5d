#include "devmode/wording/ext_lang_storage.h"

#include "devmode/wording/lang_db.h"
#include "driver_package_fixture.h"
#include "foundation/storage/printer_data_store.h"

namespace {

class ExtLangStorageTest : public DriverPackageTest {
protected:
    // Wordings of the models "m1", "m10" and "M2:x".
    void install(const std::string& version, const std::string& text) {
        writeTestPackage("ext.cfz",
                         {{"wording/m1/info.json", R"({"release_version": ")" + version + "\"}"},
                          {"wording/m10/english.json", R"({"tray": "ten"})"},
                          {"metadata\\wording\\m1\\english.json", R"({"tray": ")" + text + "\"}"},
                          {"wording/m2_3ax/japanese.json", "{}"}});
        ASSERT_TRUE(storage_.installArchive(u"C:/ext.cfz"));
    }
    std::string trayOf(const std::u16string& model) {
        const auto document = storage_.loadModelWording(model, u"English");
        return document ? (*document)["tray"].asString() : "(none)";
    }

    ExtLangStorage storage_{environment_};
};

TEST_F(ExtLangStorageTest, TheArchiveTellsTheVersionOfEveryModel) {
    install("2.1", "one");
    const std::pair<const char16_t*, const char16_t*> versions[] = {
        {u"M1", u"2.1"}, {u"m10", u"1.0"}, {u"M2:x", u"1.0"}, {u"m3", u""}, {u"", u""}};
    for (const auto& [model, version] : versions)
        EXPECT_EQ(storage_.getWordingVersion(model), version);

    const std::u16string archive = commonFolder_ + u"extbin.cfz";
    EXPECT_TRUE(setFileTimeLocked(archive, {2020, 1, 1}));
    EXPECT_EQ(storage_.getWordingVersion(u"m1"), u"");
    EXPECT_TRUE(storage_.installArchive(nullptr));
    EXPECT_FALSE(fileExistsLocked(archive));
    EXPECT_FALSE(fileExistsLocked(commonFolder_ + u"extwording_version_hash.dat"));
    writeFile(commonFolder_ + u"extraw.cfz", "no archive");
    EXPECT_FALSE(storage_.installArchive(nullptr));
}

TEST_F(ExtLangStorageTest, ThePrinterKeepsTheWordingsOfItsModel) {
    EXPECT_FALSE(storage_.updateModelWording(u"M1"));
    install("1.2", "one");
    EXPECT_TRUE(storage_.updateModelWording(u"M1"));
    EXPECT_EQ(trayOf(u"M1"), "one");
    EXPECT_EQ(trayOf(u"m10"), "(none)");
    EXPECT_EQ(storage_.getModelWordingId(u"M1"), u"1.2");
    EXPECT_EQ(storage_.getModelWordingId(u"m10"), u"");

    // Only a version that is surely newer replaces the copy.
    const std::pair<std::string, std::string> updates[] = {
        {"1.2", "one"}, {"1.1", "one"}, {"1.2.0", "one"}, {"1.x", "one"}, {"1.10", "new"}};
    for (const auto& [version, tray] : updates) {
        install(version, "new");
        EXPECT_TRUE(storage_.updateModelWording(u"M1"));
        EXPECT_EQ(trayOf(u"M1"), tray) << version;
    }

    EXPECT_TRUE(storage_.updateModelWording(u"M10"));
    EXPECT_EQ(trayOf(u"m10"), "ten");
    EXPECT_EQ(trayOf(u"M1"), "(none)");
    EXPECT_TRUE(storage_.updateModelWording(u"unknown"));
    EXPECT_EQ(trayOf(u"unknown"), "(none)");
}

TEST_F(ExtLangStorageTest, ADamagedCopyIsMadeAgain) {
    install("1.2", "one");
    ASSERT_TRUE(storage_.updateModelWording(u"M1"));
    PrinterDataStore data(printer_.get(), &lock_);
    ASSERT_TRUE(data.setBytes(u"ExtModelWording", {0xFF, 0xFF, 0xFF, 0xFF, 1}, u"ui_scope"));
    EXPECT_EQ(trayOf(u"M1"), "(none)");
    EXPECT_TRUE(storage_.updateModelWording(u"M1"));
    EXPECT_EQ(trayOf(u"M1"), "one");
}

TEST_F(ExtLangStorageTest, TheWordingDatabaseTakesWhatItsArchiveLacks) {
    writePackage({{"metadata/wording/wording.json", R"({"default": "english"})"},
                  {"metadata/wording/common/english.json", R"({"tray": "Tray"})"}});
    capsDB_.model = u"M1";
    const auto tray = [this] {
        return std::u16string(LangDB::create(environment_, &capsDB_)->getWording(u"tray", 0));
    };
    EXPECT_EQ(tray(), u"Tray");
    install("1.0", "first");
    const auto database = LangDB::create(environment_, &capsDB_);
    EXPECT_TRUE(database->updateExtensionModelWording(u"M1"));
    EXPECT_EQ(tray(), u"first");
    install("1.1", "second");
    EXPECT_TRUE(database->updateExtensionModelWording(u"M1"));
    EXPECT_EQ(tray(), u"second");
}

}  // namespace
