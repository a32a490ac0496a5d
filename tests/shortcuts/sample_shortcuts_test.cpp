/*
 * Selects and registers shortcuts in an opened settings session and reads the resulting values
 * back. The fixture sets the model, opens the settings, builds an Application on them and a
 * ShortcutModel on both; the tests then act through the model's shortcut selection and look at the
 * values through the application. Two suites share this fixture, each with its own pair of models.
 */
#include <gmock/gmock.h>

#include "foundation/printer/driver_info.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/local_storage.h"
#include "settings/settings_fixture.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"

namespace {

using testing::IsEmpty;

// The shortcuts of the sample package, on the models that it describes.
class SampleShortcutsTest : public SettingsTest, public testing::WithParamInterface<const WCHAR*> {
protected:
    // The steps build on each other: the model is set before the driver's event and the opening of
    // the settings, and the driver info is made from the opened environment. A failed event is
    // reported but doesn't stop the test.
    SampleShortcutsTest() {
        setModel(printerName_, GetParam());
        // The printer gets its folders.
        EXPECT_TRUE(CALL(DrvPrinterEvent)(printerName_.data(), PRINTER_EVENT_INITIALIZE, 0, 0));
        settings_ = std::make_unique<OpenedSettings>(module_, printerName_,
                                                     propertySheetCall | spoolerQueryCall);
        const std::shared_ptr<DriverInfo> driverInfo =
            DriverInfo::create(nullptr, module_, settings_->environment().printer);
        const std::shared_ptr<LocalStorage> storage =
            LocalStorage::create(driverInfo->getDriverName(), u"printer",
                                 getPackageFileName(module_, PackageKind::Archive), {}, u"cfz");
        application_ = Application::create(settings_.get(), driverInfo, nullptr, nullptr);
        model_ = ShortcutModel::create(application_, storage, settings_.get(), driverInfo,
                                       u"documentproperties");
        shortcuts_ = model_->getShortcutSelection();
    }

    // The default shortcut only supplies the names; each value in the copy is replaced by the
    // application's present one. As the names come from the same shortcut each time, two such
    // records can be compared directly.
    ShortcutSettings recordedValues() {
        ShortcutSettings values = shortcuts_->find(defaultShortcutId)->settings();
        for (auto& [name, value] : values)
            value = application_->getValue(name).text();
        return values;
    }

    // Declared first and so destroyed last: the application and the model are both given a plain
    // pointer to it.
    std::unique_ptr<OpenedSettings> settings_;
    std::shared_ptr<Application> application_;
    std::shared_ptr<ShortcutModel> model_;
    std::shared_ptr<ShortcutSelection> shortcuts_;
};

TEST_P(SampleShortcutsTest, TakeEffectAndGoBack) {
    const WideStrings ids = shortcuts_->ids();
    ASSERT_GE(ids.size(), 4u);
    for (const std::u16string& id : ids) {
        const std::shared_ptr<Shortcut> shortcut = shortcuts_->find(id);
        EXPECT_THAT(shortcuts_->select(id), IsEmpty()) << testing::PrintToString(id);
        EXPECT_FALSE(shortcuts_->checkModified()) << testing::PrintToString(id);
        EXPECT_EQ(shortcuts_->current(), id);
        // Every text is a wording, not its key.
        for (const std::u16string& text : model_->nameAndComment(shortcut.get()))
            EXPECT_EQ(text.find(u'_'), text.npos) << testing::PrintToString(text);
        // Read back from the application after the selection, so a value that was dropped or
        // changed by another setting shows up here.
        for (const auto& [setting, value] : shortcut->settings())
            EXPECT_EQ(application_->getValue(setting).text(), value)
                << testing::PrintToString(setting);
    }
    // Another shortcut comes first so that going back to the default has something to undo. The
    // result is read from the settings themselves, not through the application.
    shortcuts_->select(u"f_saving");
    shortcuts_->select(u"default");
    EXPECT_EQ(settings_->value(u"layout"), u"1pagepersheet");
}

// Whatever of a page's settings a user changes can be kept, with all that follows from it.
TEST_P(SampleShortcutsTest, KeepEveryChoiceOfTheUser) {
    // Taken before the first change; the end of each round selects the default shortcut again, so
    // all rounds start from these values.
    const ShortcutSettings defaults = recordedValues();
    // The loop below visits only recorded settings, so one of these that was missing would go
    // untested without notice.
    for (const WCHAR* own : {u"documentsize", u"copies", u"duplex", u"tonersaving", u"zoomvalue"})
        EXPECT_TRUE(defaults.contains(own)) << testing::PrintToString(own);
    for (const auto& [name, value] : defaults) {
        const CDB_Item_S* const item = application_->getItem(name);
        WideStrings choices;
        if (isItemKind(item->kind, u"pickone")) {
            for (const auto* option = static_cast<CDB_PickOneElement_S*>(item->kindData); option;
                 option = option->next)
                choices.push_back(option->name);
        } else {
            // Other kinds list no options, so they get one number and one word to try. A value
            // that isn't taken leaves the record as it was, and the round then has nothing to
            // keep.
            choices = {u"5", u"text"};
        }
        for (const std::u16string& choice : choices) {
            application_->setValue(name, choice, true);
            // The whole record is taken, not just the changed setting, because one choice can
            // alter others as well.
            const ShortcutSettings chosen = recordedValues();
            if (chosen != defaults) {
                EXPECT_TRUE(shortcuts_->checkModified());
                // The shortcut bears the choice as its name, but is found again by the returned
                // id. It stays registered in later rounds, where another setting may use the same
                // name, such as "5".
                const std::u16string id = shortcuts_->registerShortcut({{u"name", choice}});
                // Without going back first, the chosen values would still be in place and
                // selecting the new shortcut would prove nothing.
                shortcuts_->select(defaultShortcutId);
                EXPECT_EQ(recordedValues(), defaults);
                EXPECT_THAT(shortcuts_->select(id), IsEmpty());
                EXPECT_EQ(recordedValues(), chosen) << testing::PrintToString(name);
            }
            shortcuts_->select(defaultShortcutId);
        }
    }
}

// Of those that come with the package, each model offers what it can do.
using SmallModelTest = SampleShortcutsTest;

// The alias has the same fixture but a suite name of its own, so this test runs on the models
// listed for that name and the tests above don't.
TEST_P(SmallModelTest, OffersNoShortcutThatCantWork) {
    for (const std::u16string& id : shortcuts_->ids())
        EXPECT_THAT(shortcuts_->select(id), IsEmpty()) << testing::PrintToString(id);
}

INSTANTIATE_TEST_SUITE_P(Models, SmallModelTest,
                         testing::Values(u"Generic Model", u"MORVA Sample"));

INSTANTIATE_TEST_SUITE_P(Models, SampleShortcutsTest,
                         testing::Values(u"MORVA M 4520MF", u"MORVA P 3100"));

}  // namespace
