/*
 * Runs the same two tests over several kinds of controls that hold one value, each described by an
 * entry of valueControls. The first test selects and reads through the control's accessor, then
 * lets mouse and keys choose and looks at what the coordinator hears. The second puts a
 * PickOneCoordinator between the control and an item of a fake device: a choice travels from the
 * control to the item, and a change made by another screen travels back. Both go through disabled
 * and hidden states as well.
 */
#include "control_fixture.h"
#include "coordinator/values/pick_one_coordinator.h"
#include "window/application.h"
#include "window/controls/buttons/radio_button_container.h"
#include "window/controls/values/list_value_accessors.h"
#include "window/controls/values/menu_value_accessors.h"
#include "window/listener_set.h"

using namespace platform;

namespace {

constexpr ComponentPlacement place{10, 10, 200, 120, 0, {}};

// The tests read and set the value through the accessor, as the components have different methods
// for it; the component is used for its window and state.
struct Control {
    std::shared_ptr<GuiComponent> component;
    std::shared_ptr<ValueAccessor> accessor;
};

// A control for the sizes "a4", "a5" and "letter", of which the middle one
// can't be had.
struct ValueControl {
    const char* name;
    // Makes the control in the running test, since the table exists before a fixture has a window
    // or a pool.
    std::function<Control(ControlTest&, const std::shared_ptr<Coordinator>&)> make;
    // From the first value to the last.
    std::function<void(ControlTest&, HWND)> byMouse;
    // Pressed one after the other, these lead from the first value to the last. One arrow key is
    // enough for most kinds, since u"a5" in the middle is passed over.
    std::vector<int> keys;
    std::u16string first = u"a4";
    std::u16string last = u"letter";
};

// GoogleTest finds this function by its name and prints the control's name in its messages instead
// of the bytes of the struct.
void PrintTo(const ValueControl& control, std::ostream* stream) {
    *stream << control.name;
}

void chooseLetter(ControlTest&, HWND control) {
    choose(control, u"Letter");
}

// The label is looked up in the whole window, as radio buttons are windows of their own and not
// entries of the container.
void clickLetter(ControlTest& test, HWND) {
    click(findControl(test.window, u"Letter"));
}

template <class Component>
Control makeList(ControlTest& test, std::shared_ptr<Component> component) {
    return {test.add(component), std::make_shared<ListValueAccessor<Component>>(component)};
}

// The order matters: FeatureControlTest takes the first four entries, so a control that shows
// sub-screens has to come after them.
const ValueControl valueControls[] = {
    {"ComboBox",
     [](ControlTest& test, const std::shared_ptr<Coordinator>& coordinator) {
         return makeList(
             test, ComboBoxComponent::create(u"size", place, test.window, coordinator, test.pool,
                                             &test.settings, nullptr, false));
     },
     chooseLetter,
     {VK_DOWN}},
    {"ListBox",
     [](ControlTest& test, const std::shared_ptr<Coordinator>& coordinator) {
         return makeList(test, ListBoxComponent::create(u"size", place, test.window, coordinator,
                                                        test.pool, &test.settings));
     },
     chooseLetter,
     {VK_DOWN}},
    {"CheckBox",
     [](ControlTest& test, const std::shared_ptr<Coordinator>& coordinator) {
         // The box is named u"letter" to get the label u"Letter", by which clickLetter() finds it.
         // Its values are u"off" and u"on" instead of the sizes.
         const auto component = test.add(TwoStateButtonComponent::create(
             u"letter", place, test.window, coordinator, test.pool, &test.settings));
         return Control{component,
                        std::make_shared<TwoStateButtonValueAccessor>(component, u"", u"")};
     },
     clickLetter,
     {VK_SPACE},
     u"off",
     u"on"},
    {"RadioButtons",
     [](ControlTest& test, const std::shared_ptr<Coordinator>& coordinator) {
         const auto component = RadioButtonContainer::create(
             u"size", place, test.window, coordinator, test.pool, &test.settings);
         LONG top = 10;
         // top grows before it is used, so the buttons stand at 40, 70 and 100.
         for (const WCHAR* value : {u"a4", u"a5", u"letter"})
             component->addButton(value, 10, top += 30, 100, 20);
         test.add(component);
         return Control{component, std::make_shared<RadioButtonValueAccessor>(component)};
     },
     clickLetter,
     // The keyboard is still with the last one.
     {VK_DOWN, VK_DOWN}},
    {"Tabs",
     [](ControlTest& test, const std::shared_ptr<Coordinator>& coordinator) {
         const auto component = test.add(TabComponent::create(
             u"size", place, test.window, coordinator, test.pool, &test.settings));
         return Control{component, std::make_shared<TabValueAccessor>(component)};
     },
     chooseLetter,
     {VK_RIGHT}},
    {"Tree",
     [](ControlTest& test, const std::shared_ptr<Coordinator>& coordinator) {
         const auto component = test.add(TreeViewComponent::create(
             u"size", place, test.window, coordinator, test.pool, &test.settings, false, nullptr));
         return Control{component, std::make_shared<MenuTreeValueAccessor>(component)};
     },
     chooseLetter,
     {VK_DOWN}},
    {"ListView",
     [](ControlTest& test, const std::shared_ptr<Coordinator>& coordinator) {
         const auto component =
             test.add(ListViewComponent::create(u"size", place, test.window, coordinator, test.pool,
                                                &test.settings, nullptr, reportView, false, {}));
         return Control{component, std::make_shared<MenuListValueAccessor>(component)};
     },
     chooseLetter,
     {VK_DOWN}},
};

class ValueControlTest : public ControlTest, public ::testing::WithParamInterface<ValueControl> {
protected:
    // True marks u"a5" as the entry that can't be had. The last entry comes without a text and
    // gets its label from the wordings, which must be set by then.
    void fill() {
        control.accessor->clear();
        control.accessor->addItem(u"a4", u"A4", false);
        control.accessor->addItem(u"a5", u"A5", true);
        control.accessor->addValue(u"letter", false);
    }
    // Updates that came before or with the selection are thrown away, so that a later count tells
    // of the user's choices alone.
    void select(const std::u16string& value) {
        control.accessor->select(value);
        SendMessageW(window, WM_NULL, 0, 0);
        coordinator->takeUpdates();
    }

    void byKeys() {
        for (const int key : GetParam().keys)
            pressKey(key);
    }

    // Empty until the test has called make(); fill() and select() need it before that can work.
    Control control;
};

// The controls of settings; the others show sub-screens.
class FeatureControlTest : public ValueControlTest {};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Controls, FeatureControlTest,
                         ::testing::ValuesIn(valueControls, valueControls + 4),
                         [](const auto& info) { return info.param.name; });
INSTANTIATE_TEST_SUITE_P(Controls, ValueControlTest, ::testing::ValuesIn(valueControls),
                         [](const auto& info) { return info.param.name; });

TEST_P(ValueControlTest, showsItsValueAndHandsOverWhatIsChosen) {
    const ValueControl& kind = GetParam();
    wordings.texts = {{u"size_a4", u"A4"}, {u"size_a5", u"A5"}, {u"letter", u"Letter"}};
    control = kind.make(*this, coordinator);
    fill();
    show();
    const auto read = [&] { return control.accessor->getValue(); };

    select(kind.first);
    EXPECT_EQ(read(), kind.first);
    std::u16string seen;
    // The value is read at the moment of the update, to see that the control has already changed
    // when its coordinator is told.
    coordinator->whenUpdated = [&] { seen = read(); };

    kind.byMouse(*this, control.component->getWindow());
    EXPECT_EQ(read(), kind.last);
    EXPECT_EQ(seen, kind.last);

    select(kind.first);
    EXPECT_EQ(read(), kind.first);
    byKeys();
    EXPECT_EQ(read(), kind.last);
    EXPECT_GT(coordinator->takeUpdates(), 0);

    // A disabled control still shows what the program selects, but mouse and keys must neither
    // change it nor cause an update.
    control.component->disable();
    select(kind.first);
    kind.byMouse(*this, control.component->getWindow());
    byKeys();
    EXPECT_EQ(read(), kind.first);
    EXPECT_EQ(coordinator->takeUpdates(), 0);

    control.component->hide();
    EXPECT_EQ(findControl(window, u"Letter"), nullptr);
    EXPECT_TRUE(control.component->isHidden());
    // The control is disabled and hidden by now; enable() has to undo both, or the click would
    // find nothing.
    control.component->enable();
    kind.byMouse(*this, control.component->getWindow());
    EXPECT_EQ(read(), kind.last);
}

TEST_P(FeatureControlTest, followsItsItemAndChangesIt) {
    const ValueControl& kind = GetParam();
    wordings.texts = {{u"size_a4", u"A4"}, {u"size_a5", u"A5"}, {u"letter", u"Letter"}};
    device.addPickOne(u"size", {kind.first, u"a5", kind.last});
    // Taken by reference: the test changes the item's state here, and the screens find it in the
    // device.
    FakeDevice::Item& item = device.items[u"size"];
    // This is u"a5", which mouse and keys have to pass over.
    item.options[1].constrained = true;
    // Both screens share these listeners, which is how a value set by one reaches the control of
    // the other.
    const auto sheet = std::make_shared<ListenerSet>();
    const auto screen = Application::create(&settings, nullptr, nullptr, sheet);
    const auto otherScreen = Application::create(&settings, nullptr, nullptr, sheet);

    const auto feature = PickOneCoordinator::create(u"size", screen, window);
    control = kind.make(*this, feature);
    // Accessor and component are attached before the screen is initialized, so that the control
    // has its entries and value from the start.
    feature->attachValueAccessor(control.accessor);
    feature->attachWholeGui(control.component);
    screen->initialize();
    show();
    EXPECT_EQ(control.accessor->getValue(), kind.first);
    kind.byMouse(*this, control.component->getWindow());
    EXPECT_EQ(item.value, kind.last);

    // No update is asked for here: the other screen's change has to arrive by itself.
    otherScreen->setValue(u"size", kind.first, true);
    EXPECT_EQ(control.accessor->getValue(), kind.first);

    // Each turn sets one of the three flags through a pointer to member and clears it at the end,
    // so the states are tested one at a time.
    for (bool FakeDevice::Item::*state :
         {&FakeDevice::Item::constrained, &FakeDevice::Item::locked, &FakeDevice::Item::hidden}) {
        item.*state = true;
        // The flag was changed directly in the device, unnoticed by the screens. What they know
        // has to be dropped before the update reads the state anew.
        otherScreen->invalidate();
        screen->update(false, false);
        EXPECT_FALSE(control.component->isEnabled());
        // Of the three states, just hidden leaves the control without room, with a right edge of
        // 0; otherwise it stays in place, disabled.
        EXPECT_EQ(control.component->getBounds().right == 0, item.hidden);
        kind.byMouse(*this, control.component->getWindow());
        EXPECT_EQ(item.value, kind.first);
        item.*state = false;
    }
    // The last flag is cleared in the device, but the control still follows the old state until
    // the screen updates. After that a click must work again.
    otherScreen->invalidate();
    screen->update(false, false);
    kind.byMouse(*this, control.component->getWindow());
    EXPECT_EQ(item.value, kind.last);
}
