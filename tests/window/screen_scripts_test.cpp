#include "window/scripts/screen_scripts.h"

#include <gmock/gmock.h>
#include <platform/control.h>
#include <platform/person.h>

#include "foundation/text/text_conversion.h"
#include "script/native/memory.h"
#include "window/dialog_screen.h"
#include "window/screen_context.h"
#include "window/screen_fixture.h"

namespace {

using testing::HasSubstr;

// Tells in a box what it saw, having changed two values.
constexpr char changingScript[] = R"(
    Tamo.require('Tamo.CapsDB')
    Tamo.require('Tamo.Window')
    Tamo.require('Native')
    local caps = Tamo.CapsDB
    local seen = table.concat(caps.features(), ',') .. ' ' ..
                 tostring(caps.get('secret') or nil) .. ' ' .. caps.get('name') .. ' ' ..
                 tostring(caps.set('secret', 'x')) .. ' ' .. caps.get_detail('name').type
    caps.set('name', 'by script')
    caps.set_multi({other = 'both', [7] = 'ignored'})
    Tamo.Window.alert(seen .. ' ' .. Tamo.Window.get():value(), 'Seen', 0x30)
)";

class ScreenScriptsTest : public ScreenTest {
protected:
    ScreenScriptsTest()
        : ScreenTest({{"scripts/change.lua", changingScript},
                      {"scripts/broken.lua", "nothing.at.all()"},
                      {"gui/main/fixed_settings.json", R"({"private_features": ["secret"]})"}}) {
        device.addText(u"name", u"old");
        device.addText(u"other", u"");
        device.addText(u"secret", u"hidden");
        describe(u"page", R"({"name": "name", "type": "Test::Field"})");
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& box) {
            boxes.push_back(box);
            return IDOK;
        });
    }
    ~ScreenScriptsTest() override { platform::setMessageBoxHandler(nullptr); }

    void run(const std::u16string& uri) {
        const auto dialog = std::make_shared<Screen::Dialog>(u"page", environment(), nullptr);
        const HWND window = dialog->createModeless();
        runScreenScript(dialog->createScreenContext(), uri);
        shown = platform::textOf(platform::findControl(window, 1000));
        owner = window;
        dialog->destroyWindow();
    }

    std::vector<platform::MessageBoxCall> boxes;
    std::u16string shown;
    HWND owner = nullptr;
};

TEST_F(ScreenScriptsTest, ChangesValuesAsThePageItselfDoes) {
    run(u"local:scripts/change.lua");
    ASSERT_EQ(boxes.size(), 1u);
    const auto handle = static_cast<std::uint32_t>(reinterpret_cast<ULONG_PTR>(owner));
    EXPECT_EQ(wideToUtf8(boxes[0].text),
              "name,other nil old false string " + Native::Pointer(handle, 0).value());
    EXPECT_EQ(boxes[0].owner, owner);
    EXPECT_EQ(shown, u"by script");
    EXPECT_EQ(value(u"other"), u"both");
    EXPECT_EQ(value(u"secret"), u"hidden");
}

TEST_F(ScreenScriptsTest, TellsWhatIsWrongWithAScript) {
    run(u"no address");
    EXPECT_EQ(boxes.size(), 0u);
    run(u"local:scripts/broken.lua");
    run(u"local:scripts/missing.lua");
    ASSERT_EQ(boxes.size(), 2u);
    EXPECT_EQ(boxes[0].caption, u"Lua Error");
    EXPECT_THAT(wideToUtf8(boxes[0].text), HasSubstr("nothing"));
    EXPECT_THAT(wideToUtf8(boxes[1].text), HasSubstr("missing.lua"));
}

}  // namespace
