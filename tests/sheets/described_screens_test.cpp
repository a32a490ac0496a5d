// Sheets of other descriptions than the sample package has.
#include <commctrl.h>
#include <gmock/gmock.h>
#include <platform/file_dialogs.h>

#include <filesystem>

#include "description_archive_files.h"
#include "sheets/sheet_fixture.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Opens the driver's sheets and dialogs from screen descriptions that each test writes itself.
// describe() builds a folder with the driver and a changed package and reloads module_, so it
// comes before openProperties() or openPreferences(). Those run the test's work while the sheet is
// up; the work finds controls through sheet_ and presses them as a user would. Messages gather in
// boxes_, and the resulting document is read from output_ once the sheet has closed. A description
// names its pages, a page its modules, and a module may name further sub-screens or dialogs.
class DescribedScreensTest : public SheetTest {
protected:
    // Goes on with a driver whose package has these descriptions of screens in place of its own.
    void describe(const ArchiveEntries& screens) {
        // The link leads to the running test program, so the driver's files are looked for beside
        // it, whatever the working directory is.
        const auto built = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        // This is the folder that LoadLibraryW below calls C:\driver: the folder c under the root
        // stands for the drive.
        const std::filesystem::path folder = rootFolder() + "/c/driver";
        std::filesystem::create_directories(folder);
        // A copy without options throws if a file is missing or is already there, so describe()
        // can run once for a root folder. The package is left out here because it is written anew
        // below.
        for (const char* name :
             {"lumbexui.dll", "lumbexcd.dll", "lumbexug.dll", "lumbexjc.dll", "zanres.dll",
              "lumbexcd.psz", "lumbexcl.ini", "lumbexui.irj", "lumbexui.dlz"})
            std::filesystem::copy(built / name, folder / name);
        // The package is read from the build folder and written to the new one, so the built
        // package stays as it is for other tests.
        ArchiveEntries package = readArchive(built / "lumbexui.cfz");
        // All screens go, including those a test doesn't mention. A page that is named but not
        // described is therefore really missing, and no entry is there twice. Entries outside this
        // folder stay.
        std::erase_if(package,
                      [](const auto& entry) { return entry.first.starts_with("gui/layout/"); });
        // The names bring their own extension: "page.dij" becomes "gui/layout/page.dij". A script
        // can be given the same way, as "change.lua" is.
        for (const auto& [name, text] : screens)
            package.emplace_back("gui/layout/" + name, text);
        writeArchive(folder / "lumbexui.cfz", package);
        // All files are in place before the library is loaded from the new folder. The old handle
        // must not be used once it is given up, so module_ takes the new one at once.
        FreeLibrary(module_);
        module_ = LoadLibraryW(u"C:\\driver\\lumbexui.dll");
    }
    // The first control of the class that is seen on the present page.
    HWND findOfClass(const std::u16string& windowClass) {
        // The callback can't capture anything and gets a single parameter, so this pair carries
        // the wanted class in and the window out.
        std::pair<std::u16string, HWND> search{windowClass, nullptr};
        // EnumChildWindows goes down to children of children, so a control inside a frame or a
        // sub-screen on the page is found too.
        EnumChildWindows(
            reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETCURRENTPAGEHWND, 0, 0)),
            [](HWND window, LPARAM parameter) -> BOOL {
                auto& [wanted, found] = *reinterpret_cast<decltype(search)*>(parameter);
                // If the class can't be read, the name stays empty and matches no class that is
                // asked for.
                WCHAR name[64]{};
                GetClassNameW(window, name, 64);
                // A window counts as visible when its parents are visible too. The names are
                // compared exactly, so a class has to be given in the letters it was registered
                // with.
                if (wanted == name && IsWindowVisible(window))
                    found = window;
                // FALSE ends the enumeration, so a later control of the class can't replace the
                // first.
                return !found;
            },
            reinterpret_cast<LPARAM>(&search));
        return search.second;
    }
};

// Of the four pages one has no description, one breaks off in the middle, one mixes unknown types
// and a missing image with a good check box, and one is written in Lua. The good controls have to
// come up all the same.
TEST_F(DescribedScreensTest, WhatIsWrongInADescriptionLeavesTheRest) {
    describe({{"deviceproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page_missing", "page_broken", "page_odd", "page_lua"],
                  "page_width": 300, "page_height": 200}})"},
              {"page_broken.dij", R"({"type": "Screen::PropertyPage", "modules": [)"},
              {"page_odd.dij", R"({"type": "Screen::PropertyPage", "modules": [
                  {"name": "hologram", "type": "Gui::Hologram"},
                  {"name": "unknown_feature", "type": "Gui::ComboBox::Feature"},
                  {"name": "picture", "type": "Gui::Image",
                   "params": {"image": "missing.bmp", "width": "wide"}},
                  {"name": "acc_tray3", "type": "Gui::CheckBox::Feature",
                   "params": {"width": 200}}]})"},
              {"page_lua.dil", R"(Tamo.require("Tamo.DIContainer")
                  Tamo.DIContainer.setup{type = "Screen::PropertyPage", modules = {
                      {name = "harddisk", type = "Gui::CheckBox::Feature",
                       params = {width = 200}}}})"}});
    std::vector<std::string> texts;
    openProperties([&] {
        const auto tabs = reinterpret_cast<HWND>(SendMessageW(sheet_, PSM_GETTABCONTROL, 0, 0));
        // The tab control is asked for the number, as the test doesn't settle how many of the four
        // named pages get a tab.
        const LRESULT count = SendMessageW(tabs, TCM_GETITEMCOUNT, 0, 0);
        for (LRESULT page = 0; page < count; ++page) {
            SendMessageW(sheet_, PSM_SETCURSEL, page, 0);
            // Both texts are looked for on each page. A control that came up on two pages would be
            // in the list twice and fail the comparison below.
            for (const auto* text : {u"Tray 3", u"Hard Disk"}) {
                if (platform::findControl(sheet_, text))
                    texts.push_back(wideToUtf8(text));
            }
        }
    });
    // The order is that of page_names: page_odd comes before page_lua.
    EXPECT_THAT(texts, ElementsAre("Tray 3", "Hard Disk"));
    EXPECT_THAT(boxes_, ElementsAre(AllOf(HasSubstr("page_broken.dij"), HasSubstr("Line 1"))));
}

// Puts each kind of control on a page of its own, so that a window of the expected class can come
// from that control alone. The row number in the table is also the page number, which ties the
// table, the page names and the loop in the sheet together.
TEST_F(DescribedScreensTest, EveryKindOfControlComesUp) {
    const struct {
        // The parameters are a piece of JSON without braces, put behind the position and size that
        // all controls share. The name matters as well: many types take the setting of that name.
        std::string type, name, parameters;
        // Empty where nothing is to be seen.
        std::u16string windowClass;
    } controls[]{
        {"Gui::Text::Util", "text", R"("resource_uri": "temp:.text")", u"Edit"},
        {"Gui::Text::CurrentValue", "copies", "", u"Edit"},
        {"Gui::CheckBox::Util", "check", R"("store_uri": "temp:.check")", u"Button"},
        {"Gui::ComboBox::Util", "choice", R"("items": ["a", "b"])", u"ComboBoxEx32"},
        {"Gui::ComboBox::Util::SubScreen", "choice", R"("subscreen_names": ["sub_layout"])",
         u"ComboBoxEx32"},
        {"Gui::ListBox::Util", "choice", R"("items": ["a", "b"])", u"ListBox"},
        {"Gui::ListBox::Feature", "duplex", "", u"ListBox"},
        {"Gui::ComboBoxOverlay::Feature", "duplex", "", u"ComboBoxEx32"},
        {"Gui::EditBox::Confirm::Feature", "username", "", u"Edit"},
        // Empty ones would keep the page: this item is disabled.
        {"Gui::EditBox::Deviceaddress::Feature", "filename", "", u"Edit"},
        {"Gui::EditBox::Email::Feature", "filename", "", u"Edit"},
        {"Gui::EditBox::FoderRefer::Feature", "username", "", u"Edit"},
        {"Gui::EditBox::Range::Feature", "username", "", u"Edit"},
        {"Gui::ConfigList::Text", "list", R"("list_file_uri": "local:gui/config/summary")",
         u"Edit"},
        {"Gui::ConfigList::Tree", "list", R"("list_file_uri": "local:gui/config/summary")",
         u"SysTreeView32"},
        {"Gui::ConfigIcon", "icons", R"("icon_layout": {"horizontal": 2, "vertical": 2})",
         u"Static"},
        {"Gui::ExtensionList", "extensions", "", u"SysListView32"},
        {"Gui::Line", "line", R"("length": 100)", u"Static"},
        {"Gui::Image", "balloon", "", u"Static"},
        {"Gui::Image::Dynamic", "duplex", "", u"Static"},
        {"Gui::Image::Dynamic::XY", "copies", "", u"Static"},
        {"Gui::Meter", "meter", R"("item_name": "copies")", u"Static"},
        {"Gui::Animation", "missing", "", u""},
        {"Gui::Frame", "frame", R"("subscreen_name": "sub_layout")", u"ComboBoxEx32"},
        {"Gui::Frame::DeviceSettings", "device", "", u"ComboBoxEx32"},
        {"Gui::MenuList::Icon", "menu", R"("subscreen_names": ["sub_layout", "sub_covers"])",
         u"SysListView32"},
        {"Gui::MenuList::Report", "menu", R"("subscreen_names": ["sub_layout", "sub_covers"])",
         u"SysListView32"},
        {"Gui::MenuList::Tab", "menu", R"("subscreen_names": ["sub_layout", "sub_covers"])",
         u"SysTabControl32"},
        {"Gui::PushButton::RestoreDefaults", "button", "", u"Button"},
        {"Gui::PushButton::RestoreDefaultsAll", "button", "", u"Button"},
        {"Gui::PushButton::LaunchApplication", "button", "", u"Button"},
        {"Gui::PushButton::ListViewExpander", "button", "", u"Button"},
        // There is no such tool.
        {"Gui::PushButton::PrinterDiagnosticCorrection", "button", "", u""},
        {"Gui::Unknown", "unknown", "", u""},
    };
    ArchiveEntries screens;
    std::string names;
    for (const auto& control : controls) {
        // The size serves as the page number as long as nothing but pages is in the list. The
        // sub-screens and the sheet must therefore be added after this loop.
        const std::string name = "page" + std::to_string(screens.size());
        // Builds the inside of a JSON array. The first name gets just its opening quote, later
        // ones a comma before it: "page0", "page1" and so on.
        names += (names.empty() ? "\"" : ", \"") + name + '"';
        // The comma before the extra parameters is left out when there are none, as the JSON would
        // be broken otherwise. The line gets "height": 200, "length": 100, while the button that
        // restores defaults ends with the height.
        screens.emplace_back(name + ".dij",
                             R"({"type": "Screen::PropertyPage", "modules": [{"name": ")" +
                                 control.name + R"(", "type": ")" + control.type +
                                 R"(", "params": {"x": 30, "y": 30, "width": 300, "height": 200)" +
                                 (control.parameters.empty() ? "" : ", ") + control.parameters +
                                 "}}]}");
    }
    // The rows with frames and menus name these two. Their combo box is what the row of Gui::Frame
    // finds, since the frame shows the sub-screen's controls.
    for (const auto* name : {"sub_layout.dij", "sub_covers.dij"})
        screens.emplace_back(name, R"({"type": "Screen::SubScreen", "modules": [
            {"name": "duplex", "type": "Gui::ComboBox::Feature", "params": {"width": 90}}]})");
    // openPreferences() shows the sheet of this name, openProperties() the one called
    // deviceproperties. The page is large enough for each control, which ends at 330 by 230.
    screens.emplace_back("documentproperties.dij",
                         R"({"type": "Screen::PropertySheet", "params": {"page_names": [)" + names +
                             R"(], "page_width": 640, "page_height": 420}})");
    describe(screens);
    // Counts along with the table, so that each row meets the page that was made from it.
    int count = 0;
    EXPECT_TRUE(openPreferences([&] {
        for (const auto& control : controls) {
            // Without the type in the trace, a failure would not tell which row it belongs to.
            SCOPED_TRACE(control.type);
            // The message returns FALSE if the page can't be shown. That also happens when the
            // page before won't let go, so a failure here may be due to the row above.
            EXPECT_TRUE(SendMessageW(sheet_, PSM_SETCURSEL, count++, 0));
            // The page itself has to exist even if its control doesn't. Buttons and statics are
            // looked for, as these are the classes such controls would have.
            if (control.windowClass.empty())
                EXPECT_FALSE(findOfClass(u"Button") || findOfClass(u"Static"));
            else
                EXPECT_TRUE(findOfClass(control.windowClass));
        }
        press(IDOK);
    }));
    // Unknown types and the missing tool are left out without a message.
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(DescribedScreensTest, AShortcutIsSavedOnlyWhenItsDialogIsAccepted) {
    // The name is there before the dialog opens, as after a failed attempt.
    describe({{"dialog.dij", R"({"type": "Screen::Dialog", "modules": [
                  {"name": "Keep", "type": "Gui::PushButton::Ok", "params": {"width": 60}}]})"},
              {"page.dij", R"({"type": "Screen::PropertyPage", "modules": [
                  {"name": "shortcutname", "type": "Gui::EditBox::Util",
                   "params": {"width": 90, "resource_uri": "temp:.shortcut_new_name"}},
                  {"name": "duplex", "type": "Gui::ComboBox::Feature",
                   "params": {"y": 30, "width": 90}},
                  {"name": "shortcuts", "type": "Gui::ShortcutList",
                   "params": {"y": 60, "width": 200, "height": 200}},
                  {"name": "Save", "type": "Gui::PushButton::RegisterShortcut",
                   "params": {"y": 300, "width": 90, "dialog_name": "dialog"}}]})"},
              {"documentproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page"], "page_width": 640, "page_height": 420}})"}});
    openPreferences([&] {
        choose(u"Duplex:", u"Off");
        type(u"Name:", u"Mine");
        // Cancel has to come first. Once the shortcut is saved it is in the list, and a cancelled
        // dialog could no longer be told from an accepted one.
        for (const int button : {IDCANCEL, IDOK}) {
            // The dialog has no button for cancelling, so both ends are sent as the command that
            // such a button would give.
            openDialog(u"Save", [&](HWND dialog) {
                SendMessageW(dialog, WM_COMMAND, static_cast<WPARAM>(button), 0);
            });
            // choose() tells whether the row was there: false after Cancel, true after OK.
            EXPECT_EQ(platform::choose(field(u"Shortcuts:"), u"Mine"), button == IDOK);
        }
    });
}

// Buttons run actions on the application, the screen or another control, and switches follow the
// value of their target. One page holds them all, so the steps build on each other and their order
// counts.
TEST_F(DescribedScreensTest, ActionsAndSwitchesReachTheirTargets) {
    // Each module starts with a comma, so it can be put behind a list that already has one.
    const auto button = [](const std::string& name, const std::string& actions) {
        static int y = 0;
        // The eight buttons get the places 30 to 240, one below the other. The calls in one
        // expression may run in any order, so a button has no fixed place, but twelve calls in a
        // row give twelve different ones.
        y = (y + 30) % 360;
        return R"(, {"name": ")" + name +
               R"(", "type": "Gui::PushButton::Pure", "params": {"x": 400, "y": )" +
               std::to_string(y) + R"(, "width": 100, "actions": [)" + actions + "]}}";
    };
    // The texts "One-sided" and "Two-sided" lie at the same place, and the switch shows the one
    // that fits the duplex setting. The second switch does the opposite of showing: it hides its
    // text while duplex is off.
    const std::string modules =
        R"({"name": "duplex", "type": "Gui::ComboBox::Feature", "params": {"x": 20, "y": 30, "width": 150}},
           {"name": "username", "type": "Gui::EditBox::FoderRefer::Feature", "params": {"x": 20, "y": 80, "width": 150}},
           {"name": "papersettings_list", "type": "Gui::Table::Feature", "params": {"x": 20, "y": 130, "width": 150, "height": 80}},
           {"name": "one", "type": "Gui::StaticText", "params": {"x": 20, "y": 250, "width": 90, "display_string": "One-sided"}},
           {"name": "two", "type": "Gui::StaticText", "params": {"x": 20, "y": 250, "width": 90, "display_string": "Two-sided"}},
           {"name": "sides", "type": "Control::DisplaySwitch", "params": {"target": "duplex", "members": {"off": "module::one", "@otherwise": "module::two"}}},
           {"name": "hidden", "type": "Gui::StaticText", "params": {"x": 120, "y": 250, "width": 90, "display_string": "Hidden"}},
           {"name": "hiding", "type": "Control::DisplaySwitch::Condition", "params": {"target": "duplex", "hidden": "duplex == off", "members": {"@otherwise": "module::hidden"}}})" +
        button("Set", R"("call::application.setValue", "duplex", "off")") +
        button("Script", R"("call::application.doLua", "local:gui/layout/change.lua")") +
        button("Run", R"("call::application.doLua", "local:script/missing.lua")") +
        button("Restore", R"("call::screen.restoreDefaults")") +
        button("Explain", R"("call::screen.help")") +
        button("Browse", R"("call::username.refer")") +
        button("Empty", R"("call::papersettings_list.deleteAll")") +
        button("Device", R"("call::application.invoke", "Command::Torvisk")") +
        R"(, {"name": "Open", "type": "Gui::PushButton::OpenDialog", "params": {"x": 510, "y": 30, "width": 90, "dialog_name": "dialog"}})";
    // The script lies among the screens, where the address in the action of "Script" looks for it.
    // The one that "Run" names is not given here.
    describe({{"dialog.dij", R"({"type": "Screen::Dialog", "modules": [
                  {"name": "Advice", "type": "Gui::PushButton::Help", "params": {"width": 60}},
                  {"name": "Overlay", "type": "Gui::PushButton::SaveOverlayPpo",
                   "params": {"y": 30, "width": 60}}]})"},
              {"change.lua", "Tamo.require('Tamo.CapsDB') Tamo.CapsDB.set('duplex', 'off')"},
              {"page.dij", R"({"type": "Screen::PropertyPage", "modules": [)" + modules + "]}"},
              {"documentproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page"], "page_width": 640, "page_height": 420}})"}});
    // Answers for the user when the folder dialog would open. It stays set after the sheet has
    // closed, so the end of the test takes it away.
    platform::setFolderDialogHandler([](const auto&) { return u"C:\\Scans"; });
    std::filesystem::create_directories(rootFolder() + "/c/Scans");
    openPreferences([&] {
        const auto isShown = [&](std::u16string_view text) {
            return platform::findControl(sheet_, text) != nullptr;
        };
        // What a button or a script changed can be applied.
        const auto clickAndApply = [&](std::u16string_view button) {
            EXPECT_FALSE(IsWindowEnabled(control(u"Apply")));
            platform::click(control(button));
            EXPECT_TRUE(IsWindowEnabled(control(u"Apply"))) << wideToUtf8(button);
            platform::click(control(u"Apply"));
        };
        // Duplex isn't off at the start, so the switch takes its @otherwise member and the second
        // text isn't hidden.
        EXPECT_TRUE(isShown(u"Two-sided") && isShown(u"Hidden") && !isShown(u"One-sided"));
        // Both ways lead to the same value. The defaults are restored between them, as the script
        // would otherwise find duplex off already and change nothing that could be applied.
        for (const char16_t* change : {u"Set", u"Script"}) {
            clickAndApply(change);
            EXPECT_TRUE(isShown(u"One-sided") && !isShown(u"Hidden") && !isShown(u"Two-sided"));
            clickAndApply(u"Restore");
            EXPECT_TRUE(isShown(u"Two-sided"));
        }
        // The action calls the edit box by its name, and the folder from the handler above becomes
        // its text.
        clickAndApply(u"Browse");
        EXPECT_TRUE(isShown(u"C:\\Scans"));
        // Checked before the next button, which is the first that has to give a message.
        EXPECT_THAT(boxes_, IsEmpty());
        platform::click(control(u"Run"));
        EXPECT_THAT(boxes_, ElementsAre(testing::HasSubstr("missing.lua")));
        platform::click(control(u"Empty"));
        // One message is there from the missing script, so emptying the list has to add at least
        // one more.
        EXPECT_GT(boxes_.size(), 1u);
        // No result is checked here, but the sheet must still work for the steps that follow.
        platform::click(control(u"Device"));
        // The help window has to be closed each time. Left open from the page, it would also be
        // found after the click in the dialog, whether or not that button does anything.
        const auto closeHelp = [] {
            const HWND help = platform::findWindow(u"Printer settings");
            EXPECT_TRUE(help);
            SendMessageW(help, WM_CLOSE, 0, 0);
        };
        platform::click(control(u"Explain"));
        closeHelp();
        openDialog(u"Open", [&](HWND dialog) {
            platform::click(control(u"Advice"));
            closeHelp();
            EXPECT_TRUE(isShown(u"Overlay"));
            // Closing the dialog lets openDialog() return, and with it the click on the button
            // that opened it.
            SendMessageW(dialog, WM_CLOSE, 0, 0);
        });
    });
    platform::setFolderDialogHandler({});
}

// Has no comma in front, unlike the other pieces, so it goes first in a list of modules.
const std::string duplexField =
    R"({"name": "duplex", "type": "Gui::ComboBox::Feature", "params": {"x": 20, "y": 20, "width": 90}})";

// Makes a frame that shows the given sub-screen. Its name is derived from it, as in frame_outer,
// so frames for different sub-screens have different names. The caller puts the comma before it
// where one is needed.
std::string frameOf(const std::string& subScreen) {
    return R"({"name": "frame_)" + subScreen + R"(", "type": "Gui::Frame", "params": {
        "x": 10, "y": 80, "width": 200, "height": 120, "subscreen_name": ")" +
           subScreen + "\"}}";
}

// Each page has its own menu and its own copy of the sub-screens, but the settings behind them are
// the same. A change made on either page has to reach the document.
TEST_F(DescribedScreensTest, TwoPagesShowTheSameSubScreen) {
    const std::string page = R"({"type": "Screen::PropertyPage", "modules": [
        {"name": "menu", "type": "Gui::MenuList::Report", "params": {
            "x": 20, "y": 20, "width": 120, "height": 100,
            "subscreen_names": ["sides", "colours"],
            "subscreen_area": {"x": 150, "y": 20, "width": 300, "height": 200}}}]})";
    describe({{"first.dij", page},
              {"second.dij", page},
              {"sides.dij", R"({"type": "Screen::SubScreen", "modules": [)" + duplexField + "]}"},
              {"colours.dij", R"({"type": "Screen::SubScreen", "modules": [
                  {"name": "orientation", "type": "Gui::ComboBox::Feature",
                   "params": {"x": 20, "y": 20, "width": 90}}]})"},
              {"documentproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["first", "second"], "page_width": 640, "page_height": 420}})"}});
    EXPECT_TRUE(openPreferences([&] {
        SendMessageW(sheet_, PSM_SETCURSEL, 1, 0);
        // Nothing was chosen in the menu yet, so its first entry is the one that is up.
        EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Long Edge");
        choose(u"menu", u"colours");
        choose(u"Orientation:", u"Landscape");
        // The first page still shows its first sub-screen, though the menu of the second page has
        // moved on to the other.
        SendMessageW(sheet_, PSM_SETCURSEL, 0, 0);
        choose(u"Duplex:", u"Off");
        press(IDOK);
    }));
    // Duplex was set on the first page and the orientation on the second; one OK hands over both.
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    EXPECT_EQ(output_.dmPublic.dmOrientation, DMORIENT_LANDSCAPE);
}

// The page shows outer, outer shows inner, and inner asks for outer again. The circle has to be
// broken there, with the rest of the page still usable.
TEST_F(DescribedScreensTest, ASubScreenWithinItselfStaysEmpty) {
    describe(
        {{"page.dij", R"({"type": "Screen::PropertyPage", "modules": [)" + duplexField + "," +
                          frameOf("outer") + "]}"},
         {"outer.dij", R"({"type": "Screen::SubScreen", "modules": [)" + frameOf("inner") + "]}"},
         {"inner.dij", R"({"type": "Screen::SubScreen", "modules": [)" + frameOf("outer") + "]}"},
         {"documentproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page"], "page_width": 640, "page_height": 420}})"}});
    EXPECT_TRUE(openPreferences([&] {
        choose(u"Duplex:", u"Off");
        press(IDOK);
    }));
    EXPECT_EQ(output_.dmPublic.dmDuplex, DMDUP_SIMPLEX);
    // The message names the screen that was met again, not inner, which asked for it. It comes
    // once, so the frames aren't followed any further.
    EXPECT_THAT(boxes_, ElementsAre("The sub-screen \"outer\" contains itself."));
}

TEST_F(DescribedScreensTest, ADialogShowsAndTakesBackWhatItsOwnDialogAccepted) {
    const std::string buttons =
        R"(, {"name": "Keep", "type": "Gui::PushButton::Ok", "params": {"y": 150, "width": 60}})";
    // The page and the inner dialog have this field, but the outer dialog doesn't. The number has
    // to get through a dialog that doesn't show it.
    const std::string copies =
        R"(, {"name": "copies", "type": "Gui::SpinBox::Feature", "params": {"x": 20, "y": 90, "width": 60}})";
    const auto openButton = [](const std::string& dialog) {
        return R"(, {"name": "Open", "type": "Gui::PushButton::OpenDialog",
                     "params": {"x": 100, "y": 150, "width": 60, "dialog_name": ")" +
               dialog + "\"}}";
    };
    // Three levels show the same duplex setting: the page opens outer, and outer opens inner.
    describe({{"inner.dij", R"({"type": "Screen::Dialog", "params": {"width": 300, "height": 200},
                  "modules": [)" +
                                duplexField + copies + buttons + "]}"},
              {"outer.dij", R"({"type": "Screen::Dialog", "params": {"width": 300, "height": 200},
                  "modules": [)" +
                                duplexField + buttons + openButton("inner") + "]}"},
              {"page.dij", R"({"type": "Screen::PropertyPage", "modules": [)" + duplexField +
                               copies + openButton("outer") + "]}"},
              {"documentproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page"], "page_width": 640, "page_height": 420}})"}});
    openPreferences([&] {
        // Cancel comes first, while the page still has its old values. After an accepted round the
        // page would show Off and 5 already, and a cancelled one could not be recognised.
        for (const int end : {IDCANCEL, IDOK}) {
            openDialog(u"Open", [&](HWND outer) {
                // The buttons on the page and in the outer dialog have the same text, so this one
                // has to be looked for in the outer dialog.
                openDialog(u"Open", [&](HWND) {
                    choose(u"Duplex:", u"Off");
                    type(u"Copies (1 to 999):", u"5");
                    press(IDOK);
                });
                // The inner dialog was accepted in both rounds, so the outer one shows its value
                // at once, before its own end is known.
                EXPECT_EQ(platform::textOf(field(u"Duplex:")), u"Off");
                SendMessageW(outer, WM_COMMAND, static_cast<WPARAM>(end), 0);
            });
            const bool isKept = end == IDOK;
            // In the cancelled round the page keeps Long Edge and 1, although the inner dialog was
            // accepted. In the other it takes over Off and 5.
            EXPECT_EQ(platform::textOf(field(u"Duplex:")), isKept ? u"Off" : u"Long Edge");
            EXPECT_EQ(platform::textOf(field(u"Copies (1 to 999):")), isKept ? u"5" : u"1");
        }
    });
}

TEST_F(DescribedScreensTest, TheButtonOfAScrollingSubScreenCoversNothing) {
    // The area is 200 high and the second field begins at 300, so the sub-screen has to scroll.
    // That field is 250 wide, which brings it near the right edge of the area.
    describe({{"page.dij", R"({"type": "Screen::PropertyPage", "modules": [
                  {"name": "menu", "type": "Gui::MenuList::Report", "params": {
                      "x": 20, "y": 20, "width": 120, "height": 100, "subscreen_names": ["tall"],
                      "subscreen_area": {"x": 150, "y": 20, "width": 300, "height": 200}}}]})"},
              {"tall.dij", R"({"type": "Screen::SubScreen", "modules": [)" + duplexField +
                               R"(, {"name": "orientation", "type": "Gui::ComboBox::Feature",
                                     "params": {"x": 20, "y": 300, "width": 250}}]})"},
              {"documentproperties.dij", R"({"type": "Screen::PropertySheet", "params": {
                  "page_names": ["page"], "page_width": 640, "page_height": 420}})"}});
    openPreferences([&] {
        const HWND button = control(u"Restore Defaults");
        // Two rectangles overlap if each begins before the other ends, across and down. The right
        // and bottom edges don't belong to a window, so one that starts at 180 isn't covered by
        // one that ends at 180. Both are in screen coordinates, so different parents don't matter.
        const auto isCovered = [&](HWND window) {
            RECT area{};
            RECT cover{};
            GetWindowRect(window, &area);
            // Read anew for each question, as the button may have moved since.
            GetWindowRect(button, &cover);
            return area.left < cover.right && cover.left < area.right && area.top < cover.bottom &&
                   cover.top < area.bottom;
        };
        const HWND scrollBar = findOfClass(WC_SCROLLBARW);
        // Without a scroll bar the next check would compare an empty rectangle and pass for no
        // reason.
        ASSERT_TRUE(scrollBar);
        EXPECT_FALSE(isCovered(scrollBar));
        const HWND last = field(u"Orientation:");
        // The field begins below what the area shows at first. It is checked once it has the
        // focus, which is when a user would need to see it.
        SetFocus(last);
        EXPECT_FALSE(isCovered(last));
    });
}

}  // namespace
