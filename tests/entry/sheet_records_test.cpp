// What property sheets note outside the DEVMODE, for the printer and for the user.
#include <libloaderapi.h>

#include <gmock/gmock.h>
#include <platform/control.h>

#include "entry/sheets/sheet_printer_records.h"
#include "entry/sheets/suppress_job_separate.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/printer_data_store.h"
#include "services/driver_archive.h"
#include "support/fake_caps_db.h"
#include "support/fake_meta_data.h"
#include "support/platform_test.h"
#include "support/test_printer.h"

using testing::ElementsAre;

namespace {

// Takes the changes that the code under test makes. Single items go into values, where they can be
// read back; a text with several items is only kept, so the tests see exactly what was passed.
class ChangeableCapsDB : public FakeCapsDB {
public:
    std::vector<std::u16string> multipleValues;

    bool SetItemCurrentValue(const WCHAR* name, const WCHAR* value, DWORD) override {
        values[name] = value;
        return true;
    }
    void SetMultiItemCurrentValue(const WCHAR* text) override { multipleValues.push_back(text); }
};

class SheetRecordsTest : public PlatformTest {
protected:
    SheetRecordsTest() {
        addTestPrinter(u"Office", u"Driver");
        printer_ = PrinterHandle::create(u"Office", 1, 0);
        // Holds the bare pointer, so printer_ must stay open as long as the environment is in use.
        // It is declared first and therefore destroyed last.
        environment_ = {GetModuleHandleW(nullptr), nullptr, printer_.get()};
        data().setStringValue(u"PrinterDirectoryName", u"office", u"common_scope");
    }
    // Whatever the tested functions borrowed from capsDB_ must have been given back by the end.
    ~SheetRecordsTest() override { EXPECT_EQ(capsDB_.lent, 0); }

    PrinterDataStore data() { return PrinterDataStore(printer_.get(), nullptr); }
    DWORD popupFlags() {
        // Stands for a missing value, as getDword leaves it untouched when nothing is stored.
        DWORD flags = 99;
        data().getDword(u"EnableUiPopup", flags, u"common_scope");
        return flags;
    }

    std::unique_ptr<PrinterHandle> printer_;
    PrinterEnvironment environment_;
    ChangeableCapsDB capsDB_;
    FakeMetaData settings_{&capsDB_};
};

TEST_F(SheetRecordsTest, QuestionsAtPrintTimeAreNoted) {
    storeUiPopupFlags(environment_, &settings_);
    // Without any pop-up item in the settings nothing is written, not even a 0.
    EXPECT_EQ(popupFlags(), 99u);
    capsDB_.values = {{u"ui_popup_usercode", u"on"},
                      {u"ui_popup_jobtype", u"ON"},
                      {u"ui_popup_singlesignon", u"on"}};
    storeUiPopupFlags(environment_, &settings_);
    // Three items are on, one of them written in capitals, yet 0x12 has only two bits set: 0x10
    // and 0x02.
    EXPECT_EQ(popupFlags(), 0x12u);
    // An item that exists but is off does cause a write, so the earlier 0x12 is replaced by 0.
    capsDB_.values = {{u"ui_popup_usercode", u"off"}};
    storeUiPopupFlags(environment_, &settings_);
    EXPECT_EQ(popupFlags(), 0u);
}

TEST_F(SheetRecordsTest, SettingsMayBeOfAnotherModel) {
    // No model is stored for the printer yet, which counts as another one.
    EXPECT_TRUE(isOtherModel(environment_, &settings_));
    data().setStringValue(u"PrinterModelName", capsDB_.model, u"common_scope");
    EXPECT_FALSE(isOtherModel(environment_, &settings_));
    // Settings that name no model are not taken for another one, though the stored name differs
    // from the empty one.
    capsDB_.model.clear();
    EXPECT_FALSE(isOtherModel(environment_, &settings_));
}

TEST_F(SheetRecordsTest, ThePrinterBelongsToTheFirstWhoOpensItsSheet) {
    // Both users open the sheet in turn. The second must neither replace the first nor add an
    // entry, so each list below has one element.
    for (const WCHAR* const user : {u"anna", u"ben"}) {
        platform::setProcessUser(user);
        registerPrinterUser(environment_);
    }
    const auto storage = openDriverStorage(environment_);
    storage->setModeFlag();
    const Json::Value* const list = storage->getDocument(u"", u"printer_user_list");
    ASSERT_TRUE(list);
    EXPECT_THAT(getJsonStringArray(*list, u".printericonname"), ElementsAre(u"Office"));
    EXPECT_THAT(getJsonStringArray(*list, u".username"), ElementsAre(u"anna"));
}

// An application that makes several jobs of one document prints all with the settings of the first.
TEST_F(SheetRecordsTest, SettingsAreKeptForApplicationsThatSplitDocuments) {
    const auto storage = createUserRegistoryStorage(environment_);
    platform::setProgramPath(u"C:\\Office\\EXCEL.EXE");
    // Both saves below see suppressjobseparate as on. What changes between them is only the item
    // enable_suppressjobseparate, without which the model doesn't offer the choice.
    capsDB_.values = {{u"suppressjobseparate", u"on"}, {u"duplex", u"off"}};
    saveSuppressJobSeparate(environment_, &settings_);
    EXPECT_FALSE(isSuppressJobSeparateApplication(storage.get())) << "the model has no such item";

    capsDB_.values[u"enable_suppressjobseparate"] = u"on";
    saveSuppressJobSeparate(environment_, &settings_);
    EXPECT_TRUE(isSuppressJobSeparateApplication(storage.get()));

    // Turned off by hand, so that the on expected afterwards can only come from what was saved for
    // this program.
    capsDB_.values[u"suppressjobseparate"] = u"off";
    initializeSuppressJobSeparate(environment_, &settings_);
    EXPECT_EQ(capsDB_.values[u"suppressjobseparate"], u"on");
    // Of the three values saved, only duplex comes back in the text; the two items that control
    // the feature are left out.
    EXPECT_THAT(capsDB_.multipleValues, ElementsAre(uR"({"duplex":"off"})"));

    // The choice belongs to one program. For another one nothing is restored, so the number of
    // texts stays at 1.
    platform::setProgramPath(u"C:\\Office\\winword.exe");
    EXPECT_FALSE(isSuppressJobSeparateApplication(storage.get()));
    initializeSuppressJobSeparate(environment_, &settings_);
    EXPECT_EQ(capsDB_.multipleValues.size(), 1u);

    platform::setProgramPath(u"C:\\Office\\excel.exe");
    capsDB_.values[u"suppressjobseparate"] = u"off";
    // Saving with the item off takes the program out again.
    saveSuppressJobSeparate(environment_, &settings_);
    EXPECT_FALSE(isSuppressJobSeparateApplication(storage.get()));
}

}  // namespace
