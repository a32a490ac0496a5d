#include <platform/control.h>
#include <platform/person.h>

#include "window/application.h"
#include "window/dialog_screen.h"
#include "window/screen_fixture.h"
#include "window/sub_screens/sub_screen_base.h"

namespace {

using platform::click;
using platform::findControl;

class SubScreenTest : public ScreenTest {
protected:
    SubScreenTest()
        : ScreenTest({{"gui/config/titlebarcolor.json",
                       R"({"red": {"title": [0, 0, 0], "bar": [[[200, 0, 0]], [[1, 2]]]}})"}}) {
        device.addText(u"a", u"1");
        device.addText(u"b", u"1");
        device.addText(u"c", u"1");
        describe(u"page", R"({"name": "area", "type": "Test::Frame",
            "params": {"width": 200, "height": 130, "names": ["first", "more/second"]}})");
        describe(u"first", R"({"name": "a", "type": "Test::Field"},
                              {"name": "go", "type": "Test::Button", "params": {"y": 40}})");
        describe(u"more_second", R"({"name": "b", "type": "Test::Field"},
                                    {"name": "c", "type": "Test::Field", "params": {"y": 200}})");
    }

    void run(const std::function<void(HWND, SubScreenBase&)>& person) {
        const auto dialog = std::make_shared<Screen::Dialog>(u"page", environment(), nullptr);
        dialog->setSize(250, 200);
        platform::whenDialogOpens([&](HWND window) {
            platform::letWindowsWork();
            const std::shared_ptr<Screen> child = dialog->getChildScreen();
            person(window, dynamic_cast<SubScreenBase&>(*child));
            dialog->cancel();
        });
        dialog->doModal();
    }
    static void chooseEntry(const std::u16string& name) {
        menu->selected = name;
        menu->coordinator.lock()->update();
    }
    // The control whose text is the item's value.
    HWND fieldWith(HWND window, const std::u16string& text) { return findControl(window, text); }
};

TEST_F(SubScreenTest, ShowsOneDescriptionAtATimeAndRestoresAllOnCancel) {
    value(u"a") = u"alpha";
    value(u"b") = u"beta";
    run([&](HWND window, SubScreenBase& area) {
        EXPECT_EQ(menu->entries, (WideStrings{u"first", u"more/second"}));
        EXPECT_TRUE(fieldWith(window, u"alpha"));
        EXPECT_EQ(livingFields, 1);
        SetWindowTextW(fieldWith(window, u"alpha"), u"changed");
        EXPECT_EQ(value(u"a"), u"changed");

        chooseEntry(u"more/second");
        EXPECT_FALSE(fieldWith(window, u"changed"));
        EXPECT_EQ(livingFields, 2);
        SetWindowTextW(fieldWith(window, u"beta"), u"changed, too");
        chooseEntry(u"first");
        EXPECT_TRUE(fieldWith(window, u"changed"));
        EXPECT_EQ(area.getName(), u"first");
    });
    EXPECT_EQ(value(u"a"), u"alpha");
    EXPECT_EQ(value(u"b"), u"beta");
}

// Notes what a page of the sheet shows.
struct PageText : Coordinator {
    using Coordinator::Coordinator;
    std::u16string getClassName() const override { return u"PageText"; }
    void onInitialize() override {}
    void onUpdate() override {}
    void onRefresh() override { shown = application()->getValue(getName()).text(); }
    std::u16string shown;
};

TEST_F(SubScreenTest, CancelAlsoTakesBackWhatTheDialogChangedBeforeTheSubScreenOpened) {
    container->forget(u"page");
    describe(u"page", R"({"name": "b", "type": "Test::Field", "params": {"y": 150}},
        {"name": "area", "type": "Test::Frame",
         "params": {"width": 200, "height": 130, "names": ["first", "more/second"]}})");
    value(u"b") = u"beta";
    value(u"c") = u"gamma";
    const auto application = Application::create(&settings, nullptr, nullptr, sheet);
    const auto page = std::make_shared<PageText>(u"c", application, nullptr, nullptr);
    page->registerObserver();
    run([&](HWND window, SubScreenBase&) {
        SetWindowTextW(fieldWith(window, u"beta"), u"changed");
        chooseEntry(u"more/second");
        SetWindowTextW(fieldWith(window, u"gamma"), u"changed, too");
    });
    EXPECT_EQ(value(u"b"), u"beta");
    EXPECT_EQ(value(u"c"), u"gamma");
    EXPECT_EQ(page->shown, u"gamma");
}

TEST_F(SubScreenTest, HasATitleBarInTheSheetsColours) {
    storage->setMainKeys(u"gui/main", u"defaults");
    const POINT inTitle{150, 11};
    run([&](HWND window, SubScreenBase&) {
        const COLORREF colour = platform::pixelOf(window, inTitle);
        EXPECT_GT(GetBValue(colour), GetRValue(colour) + 10);
    });
    storage->writeString(u"gui/main", u"defaults", u".subscreen_titlebar_color", u"red");
    run([&](HWND window, SubScreenBase&) {
        EXPECT_EQ(platform::pixelOf(window, inTitle), RGB(200, 0, 0));
    });
}

TEST_F(SubScreenTest, StaysReadOnlyWithAnotherDescription) {
    value(u"b") = u"beta";
    run([&](HWND window, SubScreenBase& area) {
        area.makeReadOnly();
        chooseEntry(u"more/second");
        EXPECT_FALSE(IsWindowEnabled(fieldWith(window, u"beta")));
    });
}

TEST_F(SubScreenTest, AWrongEntryKeepsTheSubScreen) {
    platform::setMessageBoxHandler([](const platform::MessageBoxCall&) { return IDOK; });
    value(u"a") = u"alpha";
    run([&](HWND window, SubScreenBase& area) {
        SetWindowTextW(fieldWith(window, u"alpha"), u"wrong");
        chooseEntry(u"more/second");
        EXPECT_EQ(area.getName(), u"first");
        EXPECT_EQ(menu->selected, u"first");
    });
    platform::setMessageBoxHandler(nullptr);
}

TEST_F(SubScreenTest, AButtonMayReplaceItsOwnSubScreenOrCloseThePage) {
    presses[u"go"] = [](Screen&) { chooseEntry(u"more/second"); };
    value(u"b") = u"beta";
    run([&](HWND window, SubScreenBase&) {
        click(findControl(window, u"go"));
        EXPECT_TRUE(fieldWith(window, u"beta"));
        EXPECT_FALSE(findControl(window, u"go"));
    });
    presses[u"go"] = [](Screen& screen) { screen.close(); };
    run([&](HWND window, SubScreenBase&) {
        click(findControl(window, u"go"));
        EXPECT_FALSE(IsWindowVisible(window));
    });
}

TEST_F(SubScreenTest, ListsTheOptionsOfEachModel) {
    for (const auto* name : {u"tray", u"duplexer", u"stapler"})
        device.addPickOne(name, {u"on", u"off"});
    device.addPickOne(u"finisher", {u"none", u"booklet"});
    device.optionNames = {u"finisher", u"tray", u"a", u"duplexer", u"stapler"};
    value(u"a") = u"alpha";
    container->forget(u"page");
    describe(u"page", R"({"name": "options", "type": "Test::Options",
                          "params": {"width": 231, "height": 190}})");
    describe(u"extra", R"({"name": "a", "type": "Test::Field", "params": {"x": 0, "y": 0}})");
    run([&](HWND window, SubScreenBase&) {
        // Places within the area, one column 100 wide.
        const auto placeOf = [window](const std::u16string& text) {
            const HWND control = findControl(window, text);
            RECT area{};
            GetWindowRect(control, &area);
            MapWindowPoints(nullptr, GetParent(control), reinterpret_cast<POINT*>(&area), 2);
            return std::pair(area.left, area.top);
        };
        EXPECT_EQ(placeOf(u"tray"), std::pair(25, 32));
        EXPECT_EQ(placeOf(u"duplexer"), std::pair(125, 32));
        EXPECT_EQ(placeOf(u"stapler"), std::pair(25, 60));
        EXPECT_EQ(placeOf(u"finisher"), std::pair(25, 101));
        EXPECT_EQ(placeOf(u"alpha"), std::pair(0, 133));

        device.model = u"Other";
        device.optionNames = {u"duplexer"};
        SendMessageW(window, WM_APP, 0, 0);
        EXPECT_FALSE(findControl(window, u"tray"));
        EXPECT_EQ(placeOf(u"duplexer"), std::pair(25, 32));
        EXPECT_EQ(livingFields, 1);
    });
}

TEST_F(SubScreenTest, ScrollsToTheControlThatHasTheFocus) {
    value(u"c") = u"low";
    run([&](HWND window, SubScreenBase&) {
        chooseEntry(u"more/second");
        const HWND low = fieldWith(window, u"low");
        const auto top = [low] {
            RECT area{};
            GetWindowRect(low, &area);
            return area.top;
        };
        const LONG before = top();
        SetFocus(low);
        EXPECT_LT(top(), before);
        RECT container{};
        GetWindowRect(GetParent(GetParent(low)), &container);
        EXPECT_GE(top(), container.top);
        EXPECT_LT(top(), container.bottom);
    });
}

}  // namespace
