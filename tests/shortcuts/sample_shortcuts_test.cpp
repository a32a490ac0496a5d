#include <gmock/gmock.h>

#include "foundation/printer/driver_info.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/local_storage.h"
#include "settings/settings_fixture.h"
#include "shortcut/shortcut_model.h"
#include "window/application.h"

namespace {

using testing::IsEmpty;

// The shortcuts that the sample package brings, on the models that it describes.
class SampleShortcutsTest : public SettingsTest,
                            public testing::WithParamInterface<const WCHAR*> {};

TEST_P(SampleShortcutsTest, TakeEffectAndGoBack) {
    setModel(printerName_, GetParam());
    OpenedSettings settings = open();
    const auto printer = PrinterHandle::create(printerName_.c_str(), 0, 0);
    const std::shared_ptr<DriverInfo> driverInfo =
        DriverInfo::create(nullptr, module_, printer.get());
    const std::shared_ptr<LocalStorage> storage =
        LocalStorage::create(driverInfo->getDriverName(), u"printer",
                             getPackageFileName(module_, PackageKind::Archive), {}, u"cfz");
    const auto application = Application::create(&settings, driverInfo, nullptr, nullptr);
    const auto model =
        ShortcutModel::create(application, storage, &settings, driverInfo, u"documentproperties");
    const std::shared_ptr<ShortcutSelection> shortcuts = model->getShortcutSelection();
    ASSERT_TRUE(shortcuts);
    const WideStrings ids = shortcuts->ids();
    ASSERT_GE(ids.size(), 4u);
    for (const std::u16string& id : ids) {
        const std::shared_ptr<Shortcut> shortcut = shortcuts->find(id);
        EXPECT_THAT(shortcuts->select(id), IsEmpty()) << testing::PrintToString(id);
        EXPECT_FALSE(shortcuts->checkModified()) << testing::PrintToString(id);
        EXPECT_EQ(shortcuts->current(), id);
        // Every text is a wording, not its key.
        for (const std::u16string& text : model->nameAndComment(shortcut.get()))
            EXPECT_EQ(text.find(u'_'), text.npos) << testing::PrintToString(text);
        for (const auto& [setting, value] : shortcut->settings())
            EXPECT_EQ(application->getValue(setting).text(), value)
                << testing::PrintToString(setting);
    }
    shortcuts->select(u"f_saving");
    shortcuts->select(u"default");
    EXPECT_EQ(settings.value(u"layout"), u"1pagepersheet");
}

INSTANTIATE_TEST_SUITE_P(Models, SampleShortcutsTest,
                         testing::Values(u"MORVA M 4520MF", u"MORVA P 3100"));

}  // namespace
