#include <commctrl.h>
#include <gmock/gmock.h>
#include <platform/control.h>
#include <platform/person.h>

#include "coordinator/values/component_holder.h"
#include "coordinator/values/pick_one_config_coordinator.h"
#include "coordinator/values/pick_one_coordinator.h"
#include "coordinator/values/range_coordinator.h"
#include "coordinator/values/string_coordinator.h"
#include "coordinator/values/table_coordinator.h"
#include "foundation/storage/local_storage.h"
#include "foundation/storage/uri_store.h"
#include "foundation/text/text_conversion.h"
#include "gui/control_window.h"
#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "window/application.h"
#include "window/controls/buttons/push_button_component.h"
#include "window/controls/lists/list_view_component.h"
#include "window/controls/text/range_edit_box_component.h"
#include "window/controls/text/up_down_box_component.h"
#include "window/controls/values/list_value_accessors.h"

namespace {

using testing::ElementsAre;

// Controls whose coordinators serve a described device.
class ValueControlsTest : public PlatformTest {
protected:
    ValueControlsTest() {
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            boxes.push_back(call.text);
            return call.type & MB_YESNO ? IDYES : IDOK;
        });
    }
    ~ValueControlsTest() override {
        window.clear();
        application.reset();
        EXPECT_EQ(device.lent, 0);
    }

    static ComponentPlacement at(LONG x, LONG y, LONG width = 120, LONG height = 24) {
        return {x, y, width, height, 0, std::nullopt};
    }
    // As a screen does it once its controls stand.
    void start() {
        application->initialize();
        window.settle();
    }
    // Has everything show the device as it is now.
    void refresh() {
        application->invalidate();
        application->update(true, false);
        window.settle();
    }
    std::u16string value(const std::u16string& item) { return device.items[item].value; }

    FakeDevice device;
    FakeWordings wordings;
    FakeMetaData settings{&device, &wordings};
    std::shared_ptr<Application> application =
        Application::create(&settings, nullptr, nullptr, nullptr);
    std::shared_ptr<ControlIdPool> idPool = std::make_shared<ControlIdPool>();
    ControlWindow window;
    // Texts of the message boxes that came, each answered with Yes or OK.
    WideStrings boxes;

    template <class Coordinator>
    std::shared_ptr<EditBoxComponent> addEditBox(const std::shared_ptr<Coordinator>& coordinator,
                                                 LONG y) {
        const auto box =
            EditBoxComponent::create(coordinator->getName(), at(10, y), window, coordinator, idPool,
                                     &settings, false, false, false);
        coordinator->attachValueAccessor(std::make_shared<EditBoxHolder>(box));
        coordinator->attachWholeGui(box);
        window.show(box);
        return box;
    }
    WideStrings choicesOf(HWND list) {
        WideStrings texts;
        for (int i = 0; i < SendMessageW(list, CB_GETCOUNT, 0, 0); ++i) {
            WCHAR text[64]{};
            SendMessageW(list, CB_GETLBTEXT, i, reinterpret_cast<LPARAM>(text));
            texts.push_back(text);
        }
        return texts;
    }
};

TEST_F(ValueControlsTest, AChoiceFollowsTheDeviceAndIsFollowed) {
    device.addPickOne(u"duplex", {u"off", u"long", u"short"});
    wordings.texts = {{u"duplex_long", u"Long edge"}};
    const auto coordinator = PickOneCoordinator::create(u"duplex", application, window);
    const auto box = ComboBoxComponent::create(u"duplex", at(10, 10), window, coordinator, idPool,
                                               &settings, nullptr, false);
    coordinator->attachValueAccessor(std::make_shared<ComboBoxValueAccessor>(box));
    coordinator->attachWholeGui(box);
    window.show(box);
    start();
    EXPECT_THAT(choicesOf(box->getWindow()), ElementsAre(u"off", u"Long edge", u"short"));

    EXPECT_TRUE(platform::choose(box->getWindow(), u"Long edge"));
    EXPECT_EQ(value(u"duplex"), u"long");
    // A rule takes the choice away and another one back in.
    device.rules = [this] {
        device.items[u"duplex"].options[2].constrained = value(u"duplex") == u"off";
    };
    platform::choose(box->getWindow(), u"off");
    EXPECT_THAT(choicesOf(box->getWindow()), ElementsAre(u"off", u"Long edge"));

    // The device refuses what the control still offers.
    device.items[u"duplex"].options[1].constrained = true;
    platform::choose(box->getWindow(), u"Long edge");
    EXPECT_EQ(box->selectedValue(), u"off");
    device.items[u"duplex"].constrained = true;
    refresh();
    EXPECT_TRUE(box->isDisabled());
    device.items[u"duplex"].hidden = true;
    refresh();
    EXPECT_TRUE(box->isHidden());
    device.items[u"duplex"].hidden = device.items[u"duplex"].constrained = false;
    refresh();
    EXPECT_TRUE(box->isEnabled());
}

TEST_F(ValueControlsTest, NumbersAndTextsKeepToTheirItems) {
    device.addNumber(u"copies", u"5", 1, 99);
    const auto number = RangeCoordinator::create(u"copies", application, window);
    const auto spin =
        UpDownBoxComponent::create(u"copies", at(10, 10), window, number, idPool, &settings);
    number->attachValueAccessor(std::make_shared<UpDownBoxValueAccessor>(spin));
    number->attachWholeGui(spin);
    window.show(spin);
    device.addText(u"usercode", u"12").text = {0, 0, 4, nullptr, 0, 0, 0};
    const auto text = StringCoordinator::create(u"usercode", application, window, false);
    const auto box = addEditBox(text, 50);
    start();
    EXPECT_EQ(spin->getPosition(), 5);
    EXPECT_EQ(box->getValue(), u"12");

    platform::click(box->getWindow());
    platform::pressKey(VK_END);
    platform::typeText(u"345");
    EXPECT_EQ(value(u"usercode"), u"1234");
    device.items[u"usercode"].constrained = true;
    refresh();
    EXPECT_EQ(box->getValue(), u"");
    device.items[u"usercode"].fixed = true;
    refresh();
    EXPECT_EQ(box->getValue(), u"1234");

    spin->setPosition(7);
    number->update();
    EXPECT_EQ(value(u"copies"), u"7");
}

TEST_F(ValueControlsTest, AnotherModelHasItsOwnSettingsAndLimits) {
    const auto number = RangeCoordinator::create(u"copies", application, window);
    const auto spin =
        UpDownBoxComponent::create(u"copies", at(10, 10), window, number, idPool, &settings);
    number->attachValueAccessor(std::make_shared<UpDownBoxValueAccessor>(spin));
    number->attachWholeGui(spin);
    window.show(spin);
    application->checkModelChange();
    start();
    EXPECT_TRUE(spin->isHidden());

    device.addNumber(u"copies", u"500", 1, 999);
    device.model = u"Other";
    application->invalidate();
    application->checkModelChange();
    EXPECT_TRUE(spin->isEnabled());
    EXPECT_EQ(spin->getPosition(), 500);
}

TEST_F(ValueControlsTest, TheDefaultReplacesAnUnfinishedText) {
    device.addText(u"password", u"long enough").text = {0, 8, 32, nullptr, 0, 0, 0};
    const auto text = StringCoordinator::create(u"password", application, window, false);
    const auto box = addEditBox(text, 50);
    start();
    platform::click(box->getWindow());
    box->selectAll();
    platform::typeText(u"abc");
    refresh();
    EXPECT_EQ(box->getValue(), u"abc");
    application->resetChangedToDefaults();
    EXPECT_EQ(box->getValue(), u"long enough");
}

TEST_F(ValueControlsTest, StoredChoicesAreKeptUnderTheirText) {
    const std::shared_ptr<LocalStorage> storage = LocalStorage::create(
        u"Driver", u"printer", writeTestPackage("p.cfz", {{"a.json", "{}"}}), {}, u"cfz");
    const auto add = [&](bool referWordings) {
        const auto coordinator = PickOneConfigCoordinator::create(
            u"view", application, window, storage, WideStrings{u"a", u"b", u"c"}, u"temp:.view",
            referWordings);
        const auto box = ComboBoxComponent::create(u"view", at(10, referWordings ? 10 : 50), window,
                                                   coordinator, idPool, &settings, nullptr, false);
        coordinator->attachValueAccessor(std::make_shared<ComboBoxValueAccessor>(box));
        window.show(box);
        return std::pair(coordinator, box);
    };
    UriStore store(storage);
    store.setString(u"temp:.view", u"b");
    const auto [named, namedBox] = add(true);
    const auto [plain, plainBox] = add(false);
    start();
    EXPECT_EQ(plainBox->selectedValue(), u"1");
    platform::choose(plainBox->getWindow(), u"c");
    EXPECT_EQ(store.getString(u"temp:.view"), u"c");
    EXPECT_EQ(namedBox->selectedValue(), u"c");
    platform::choose(namedBox->getWindow(), u"b");
    EXPECT_EQ(plainBox->selectedValue(), u"1");
    plain->restoreDefaults();
    EXPECT_EQ(plainBox->selectedValue(), u"0");
    EXPECT_EQ(store.getString(u"temp:.view"), u"a");
}

class TableTest : public ValueControlsTest {
protected:
    void open(const std::string& script = "") {
        const std::shared_ptr<LocalStorage> storage = LocalStorage::create(
            u"Driver", u"printer", writeTestPackage("p.cfz", {{"gui/filter.lua", script}}), {},
            u"cfz");
        table = TableCoordinator::create(
            u"chapters", application, window, &settings, u"sort_as_range",
            script.empty() ? std::u16string() : u"local:gui/filter.lua", storage);
        table->addValueRangeColumn(u"pages");
        list = ListViewComponent::create(
            u"chapters", at(10, 100, 300, 120), window, table, idPool, &settings, storage,
            reportView, false, {{u"pages", 100, true, true}, {u"tray", 100, false, false}});
        table->attachListView(list);
        table->attachWholeGui(list);
        window.show(list);
        for (const std::u16string role : {u"add", u"modify", u"delete", u"deleteall"}) {
            buttons[role] = PushButtonComponent::create(role, at(320, 20 * ++count), window,
                                                        nullptr, idPool, &settings, noControlId);
            table->addCommandButton(role, buttons[role]);
            window.show(buttons[role]);
        }
        start();
    }
    WideStrings usable() {
        WideStrings names;
        for (const auto& [role, button] : buttons)
            if (button->isEnabled())
                names.push_back(role);
        return names;
    }
    void type(const std::u16string& pages, const std::u16string& tray) {
        device.items[u"pages"].value = pages;
        device.items[u"tray"].value = tray;
        refresh();
    }

    std::shared_ptr<TableCoordinator> table;
    std::shared_ptr<ListViewComponent> list;
    std::map<std::u16string, std::shared_ptr<PushButtonComponent>> buttons;
    int count = 0;
};

TEST_F(TableTest, RowsAreAddedChangedAndDeleted) {
    device.addText(u"pages", u"");
    device.addText(u"tray", u"one");
    device.addTable(u"chapters", u"pages:tray", u"7:one;");
    // What people type isn't translated, even if the driver has a word of that name.
    wordings.texts[u"7"] = u"Seven";
    open();
    EXPECT_THAT(list->itemStrings(u"0"), ElementsAre(u"7", u"one"));

    type(u"1-3, 9", u"two");
    EXPECT_THAT(usable(), ElementsAre(u"add", u"delete", u"deleteall"));
    EXPECT_TRUE(table->add());
    window.settle();
    EXPECT_EQ(value(u"chapters"), u"1-3:two;7:one;9:two;");
    type(u"12, 8-10", u"two");
    EXPECT_THAT(usable(), ElementsAre(u"delete", u"deleteall"));
    EXPECT_FALSE(table->add());
    window.settle();
    EXPECT_EQ(boxes.size(), 1u);
    EXPECT_EQ(value(u"chapters"), u"1-3:two;7:one;9:two;");

    EXPECT_TRUE(platform::choose(list->getWindow(), u"7"));
    EXPECT_EQ(value(u"pages"), u"7");
    type(u"7", u"three");
    EXPECT_TRUE(table->modify());
    EXPECT_EQ(value(u"chapters"), u"1-3:two;7:three;9:two;");
    window.settle();
    EXPECT_TRUE(table->deleteRow());
    EXPECT_EQ(value(u"chapters"), u"1-3:two;9:two;");
    window.settle();
    EXPECT_EQ(value(u"pages"), u"9");

    device.items[u"chapters"].minimumRows = 1;
    // The device refuses: nothing looks done.
    device.items[u"chapters"].constrained = true;
    boxes.clear();
    EXPECT_FALSE(table->deleteAll());
    EXPECT_EQ(boxes.size(), 2u);
    EXPECT_EQ(list->itemCount(), 2);
}

TEST_F(TableTest, AnotherModelMayHaveMoreRows) {
    device.addText(u"pages", u"");
    device.addText(u"tray", u"");
    device.addTable(u"chapters", u"pages:tray", u"7:one;");
    device.items[u"chapters"].maximumRows = 1;
    open();
    type(u"8", u"one");
    EXPECT_FALSE(table->add());
    application->checkModelChange();
    device.model = u"Other";
    device.items[u"chapters"].maximumRows = 2;
    application->invalidate();
    application->checkModelChange();
    type(u"8", u"one");
    EXPECT_TRUE(table->add());
    EXPECT_EQ(value(u"chapters"), u"7:one;8:one;");
}

TEST_F(TableTest, AScriptChangesWhatIsShownAlone) {
    device.addText(u"pages", u"");
    device.addNumber(u"tray", u"1", 0, 100, 1);
    device.addTable(u"chapters", u"pages:tray", u"7:15;8:20;");
    open("function filter(cells) cells[1] = '#' .. cells[1]; return cells end");
    EXPECT_THAT(list->itemStrings(u"1"), ElementsAre(u"#8", u"2.0"));
    EXPECT_TRUE(platform::choose(list->getWindow(), u"#8"));
    EXPECT_EQ(value(u"tray"), u"20");
    EXPECT_TRUE(table->deleteRow());
    EXPECT_EQ(value(u"chapters"), u"7:15;");
}

}  // namespace
