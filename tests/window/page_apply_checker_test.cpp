#include "window/page_apply_checker.h"

#include <platform/control.h>

#include "gui/shortcuts_fixture.h"
#include "window/gui_component.h"

namespace {

// Says what the test has it say of its text.
class Entry : public GuiComponent {
public:
    Entry(const std::u16string& name, EntryVerdict verdict)
        : GuiComponent(name, {}, noControlId, nullptr, {}, nullptr, nullptr), verdict_(verdict) {}
    std::u16string getClassName() const override { return u"Entry"; }
    EntryVerdict validate() override { return verdict_; }

protected:
    HWND createWindow() override { return nullptr; }

private:
    EntryVerdict verdict_;
};

class PageApplyCheckerTest : public ShortcutsTest {
protected:
    ~PageApplyCheckerTest() override { platform::setMessageBoxHandler(nullptr); }

    // Runs a check whose box, if there is one, is answered with Yes.
    bool check(const std::vector<std::pair<std::u16string, EntryVerdict>>& entries,
               const std::u16string& newName = u"") {
        box = {};
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            box = call;
            return IDYES;
        });
        Sheet sheet(*this);
        setJsonString(sheet.storage->tempDocument(), u".shortcut_new_name", newName);
        const auto checker =
            PageApplyChecker::create(nullptr, &settings, sheet.application, sheet.model);
        for (const auto& [name, verdict] : entries)
            checker->addComponent(std::make_shared<Entry>(name, verdict));
        checker->addItemName(u"pin");
        return checker->check(true);
    }

    platform::MessageBoxCall box;
};

TEST_F(PageApplyCheckerTest, TellsAllThatIsWrongInOneBox) {
    EXPECT_TRUE(check({{u"a", EntryVerdict::Acceptable}}));
    auto& pin = device.addText(u"pin", u"12");
    pin.text = {cdbTag("STRN"), 4, 8, nullptr, 0, 1, 0};
    check({{u"a", EntryVerdict::Invalid}, {u"b", EntryVerdict::Different}});
    EXPECT_EQ(box.text, u"warning_invalid_a\nwarning_different_b\nwarning_invalid_pin\n");
    pin.text.required = 0;
    EXPECT_TRUE(check({}));
}

TEST_F(PageApplyCheckerTest, AsksBeforeAShortcutTakesAnothersPlace) {
    const std::pair wrongName(std::u16string(u"shortcutname"), EntryVerdict::Invalid);
    EXPECT_FALSE(check({wrongName}, u"Mine"));
    EXPECT_EQ(box.type & MB_YESNO, 0u);
    device.addText(u"shortcut_overwrite", u"on");
    EXPECT_TRUE(check({wrongName}, u"Mine"));
    EXPECT_EQ(box.text, u"warning_shortcut_overwrite");
    // No consent passes over the other entry.
    EXPECT_FALSE(check({wrongName, {u"other", EntryVerdict::Invalid}}, u"Mine"));
    EXPECT_FALSE(check({wrongName}));
}

}  // namespace
