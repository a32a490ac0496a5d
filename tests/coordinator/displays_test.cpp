#include <gmock/gmock.h>
#include <platform/person.h>

#include "coordinator/displays/config_icon_coordinator.h"
#include "coordinator/displays/display_switcher.h"
#include "coordinator/displays/image_coordinator.h"
#include "coordinator/displays/list_view_expander.h"
#include "coordinator/displays/range_meter.h"
#include "foundation/storage/local_storage.h"
#include "gui/control_window.h"
#include "gui/picture_files.h"
#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "window/application.h"
#include "window/controls/buttons/push_button_component.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/pictures/image_box_component.h"

namespace {

using testing::ElementsAre;

class DisplaysTest : public PlatformTest {
protected:
    ~DisplaysTest() override {
        window.clear();
        application.reset();
        EXPECT_EQ(device.lent, 0);
    }

    std::shared_ptr<ImageBoxComponent> addBox(const std::shared_ptr<Coordinator>& coordinator) {
        auto box =
            ImageBoxComponent::create(coordinator->getName(), {10, 10, 60, 40, 0, {}}, window,
                                      coordinator, idPool, &settings, storage, false, false);
        window.show(box);
        return box;
    }
    void set(const std::u16string& item, const std::u16string& value) {
        EXPECT_TRUE(application->setValue(item, value, true));
        window.settle();
    }

    FakeDevice device;
    FakeWordings wordings;
    FakeMetaData settings{&device, &wordings};
    std::shared_ptr<Application> application =
        Application::create(&settings, nullptr, nullptr, nullptr);
    std::shared_ptr<LocalStorage> storage = LocalStorage::create(
        u"Driver", u"printer",
        writeTestPackage("p.cfz",
                         {{"gui/img/finish_on.bmp", makePicture(60, 40, red, red)},
                          {"gui/img/finish_on_disabled.bmp", makePicture(60, 40, blue, blue)},
                          {"gui/img/finish.bmp", makePicture(60, 40, green, green)},
                          {"gui/img/scale.bmp", makePicture(60, 10, green, green)},
                          {"gui/img/meter_indication.bmp", makePicture(10, 10, red, pink)},
                          {"gui/img/duplex_on.bmp", makePicture(20, 20, red, red)},
                          {"gui/img/own.bmp", makePicture(20, 20, blue, blue)},
                          {"gui/icons.json",
                           R"({"icons":[{"feature":"duplex","options":{"on":""}},
                                    {"feature":"staple","num":"1","options":{"on":"own"}}]})"}}),
        {}, u"cfz");
    std::shared_ptr<ControlIdPool> idPool = std::make_shared<ControlIdPool>();
    ControlWindow window;
};

TEST_F(DisplaysTest, OneControlStandsForEachValue) {
    device.addPickOne(u"mode", {u"a", u"b", u"c"});
    device.addPickOne(u"expert", {u"off", u"on"});
    const auto switcher =
        DisplaySwitcherWithCondition::create(u"mode", application, window, u" expert == on ");
    std::map<std::u16string, std::shared_ptr<PushButtonComponent>> buttons;
    for (const std::u16string value : {u"a", u"b", u"@otherwise"}) {
        buttons[value] = PushButtonComponent::create(value, {10, 10, 50, 20, 0, {}}, window,
                                                     nullptr, idPool, &settings, noControlId);
        window.show(buttons[value]);
        switcher->addTarget(value, buttons[value]);
    }
    const auto shown = [&] {
        WideStrings names;
        for (const auto& [value, button] : buttons)
            if (IsWindowVisible(button->getWindow()))
                names.push_back(value);
        return names;
    };
    application->checkModelChange();
    application->initialize();
    EXPECT_THAT(shown(), ElementsAre(u"a"));
    // With another model every component comes up first.
    device.model = u"Other";
    buttons[u"b"]->realize();
    application->checkModelChange();
    EXPECT_THAT(shown(), ElementsAre(u"a"));
    set(u"mode", u"b");
    EXPECT_THAT(shown(), ElementsAre(u"b"));
    set(u"mode", u"c");
    EXPECT_THAT(shown(), ElementsAre(u"@otherwise"));
    set(u"expert", u"on");
    EXPECT_THAT(shown(), ElementsAre());
    set(u"mode", u"a");
    EXPECT_THAT(shown(), ElementsAre());
    set(u"expert", u"off");
    EXPECT_THAT(shown(), ElementsAre(u"a"));
}

TEST_F(DisplaysTest, PicturesFollowTheirValue) {
    device.addPickOne(u"finish", {u"on", u"off"});
    const auto picture = ImageCoordinator::create(u"picture", application, window, u"finish", u"");
    const auto box = addBox(picture);
    picture->attachImageBox(box);
    application->initialize();
    const auto colour = [&] { return platform::pixelOf(box->getWindow(), {30, 20}); };
    EXPECT_EQ(colour(), red);
    device.items[u"finish"].constrained = true;
    application->invalidate();
    application->update(true, false);
    EXPECT_EQ(colour(), blue);
    device.items[u"finish"].constrained = false;
    set(u"finish", u"off");
    EXPECT_EQ(colour(), green);
}

TEST_F(DisplaysTest, AMeterStandsWhereTheNumberLies) {
    device.addNumber(u"level", u"-10", -10, 10);
    const auto meter = RangeMeter::create(u"level", application, window, storage, u"scale");
    const auto box = addBox(meter);
    meter->attachImageBox(box);
    application->initialize();
    const auto marks = [&] {
        std::vector<LONG> places;
        for (LONG x = 5; x < 60; x += 5)
            if (platform::pixelOf(box->getWindow(), {x, 5}) == red)
                places.push_back(x);
        return places;
    };
    EXPECT_THAT(marks(), ElementsAre(5));
    set(u"level", u"10");
    EXPECT_THAT(marks(), ElementsAre(50, 55));
    set(u"level", u"0");
    EXPECT_THAT(marks(), ElementsAre(25, 30));
    application->checkModelChange();
    device.model = u"Other";
    device.addNumber(u"level", u"0", 0, 10);
    application->invalidate();
    application->checkModelChange();
    window.settle();
    EXPECT_THAT(marks(), ElementsAre(5));
}

TEST_F(DisplaysTest, IconsStandInTheirCells) {
    device.addPickOne(u"duplex", {u"on", u"off"});
    device.addPickOne(u"staple", {u"off", u"on"});
    const auto icons = ConfigIconCoordinator::create(u"icons", application, window, &settings,
                                                     storage, u"local:gui/icons.json", 3, 2);
    const auto box = addBox(icons);
    icons->setImageBox(box);
    application->initialize();
    const auto colours = [&] {
        return std::pair(platform::pixelOf(box->getWindow(), {10, 10}),
                         platform::pixelOf(box->getWindow(), {30, 10}));
    };
    EXPECT_EQ(colours().first, red);
    set(u"staple", u"on");
    EXPECT_EQ(colours(), std::pair(blue, red));
    set(u"duplex", u"off");
    EXPECT_EQ(colours().first, blue);
    EXPECT_NE(colours().second, red);
}

TEST_F(DisplaysTest, AGrownListIsRemembered) {
    const auto open = [&] {
        auto expander = ListViewExpander::create(u"grow", application, window, &settings, storage,
                                                 u"temp:.grown");
        auto list = ListViewComponent::create(u"list", {10, 10, 100, 50, 0, {}}, window, nullptr,
                                              idPool, &settings, storage, iconView, false, {});
        window.show(list);
        expander->setListView(list);
        expander->setExpandedGeometry(200, 100, 40, 40);
        expander->setCollapsedGeometry(100, 50, 40, 40);
        expander->initialize();
        return std::pair(expander, list);
    };
    const auto width = [](const auto& opened) {
        const RECT bounds = opened.second->getBounds();
        return bounds.right - bounds.left;
    };
    const auto first = open();
    const LONG collapsed = width(first);
    first.first->update();
    EXPECT_GT(width(first), collapsed);
    EXPECT_EQ(width(open()), width(first));
}

}  // namespace
