#include <gmock/gmock.h>

#include "coordinator/displays/license_coordinator.h"
#include "foundation/storage/read_only_storage.h"
#include "gui/control_window.h"
#include "gui/shortcuts_fixture.h"
#include "support/fake_wordings.h"
#include "support/test_package.h"
#include "window/controls/lists/list_box_component.h"

namespace {

using testing::ElementsAre;

class AboutTest : public ShortcutsTest {
protected:
    WideStrings show(LONG width) {
        ControlWindow window;
        Sheet sheet(*this);
        FakeWordings wordings;
        wordings.texts[u"about_configured"] = u"Configured: ";
        wordings.texts[u"about_configured_off"] = u"no";
        FakeMetaData described(&device, &wordings);
        const auto terms = LocalStorage::ReadOnly::create(
            writeTestPackage("terms.cfz",
                             {{"gui/license/license.txt", "Anybody may use this.\r\n\r\nEnd"}}),
            {}, sheet.storage->getDataFolder(), u"cfz");
        const auto about = LicenseCoordinator::create(u"about", sheet.application, window, terms,
                                                      &described, sheet.driverInfo, u"", u"");
        const auto list =
            ListBoxComponent::create(u"about", {10, 10, width, 200, 0, {}}, window, about,
                                     std::make_shared<ControlIdPool>(), &described);
        window.show(list);
        about->setList(list);
        about->initialize();
        WideStrings lines;
        for (int i = 0; i < SendMessageW(list->getWindow(), LB_GETCOUNT, 0, 0); ++i) {
            WCHAR text[256]{};
            SendMessageW(list->getWindow(), LB_GETTEXT, i, reinterpret_cast<LPARAM>(text));
            lines.push_back(text);
        }
        return lines;
    }
};

TEST_F(AboutTest, TellsTheModelAndTheTerms) {
    const WideStrings lines = show(500);
    EXPECT_THAT(lines, ElementsAre(u"Sample Driver", u"	", u"2007-2008  ", u"", u"Configured: no",
                                   u"", u"", u"", u"", u"", u"Anybody may use this.", u"", u"End"));
    EXPECT_GT(show(80).size(), lines.size());
}

}  // namespace
