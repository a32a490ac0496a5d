/*
 * Opens pages of a compiled help file by path and page name, and checks that a second page reuses
 * the window, whose title follows the page.
 */
#include <htmlhelp.h>
#include <winuser.h>

#include <filesystem>

#include "platform_ui/support/window_fixture.h"
#include "support/platform_test.h"

using namespace platform;

namespace {

class HelpTest : public PlatformTest {
protected:
    HelpTest() {
        const std::filesystem::path drive = rootFolder() + "/c";
        std::filesystem::create_directories(drive);
        // Throws if the target exists, so the folder must start without it.
        std::filesystem::copy_file(HELP_FILE, drive / "english.chm");
    }
};

TEST_F(HelpTest, ShowsThePageThatIsAskedFor) {
    EXPECT_FALSE(HtmlHelpW(nullptr, u"C:\\missing.chm::index.htm", HH_DISPLAY_TOPIC, 0));
    const HWND window = HtmlHelpW(nullptr, u"C:\\english.chm::basic.htm", HH_DISPLAY_TOPIC, 0);
    ASSERT_TRUE(window);
    EXPECT_EQ(u"Paper, copies and duplex", textOf(window));
    EXPECT_EQ(window, HtmlHelpW(nullptr, u"C:\\english.chm::/index.htm", HH_DISPLAY_TOPIC, 0));
    EXPECT_EQ(u"Printer settings", textOf(window));
    letWindowsWork();
    // Escape has to destroy the window, not just hide it.
    pressKey(VK_ESCAPE);
    EXPECT_FALSE(IsWindow(window));
}

}  // namespace
