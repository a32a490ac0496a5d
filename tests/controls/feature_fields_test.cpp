// Fields that are bound to an item of the device.
#include "control_fixture.h"
#include "coordinator/values/range_coordinator.h"
#include "coordinator/values/string_coordinator.h"
#include "window/application.h"
#include "window/controls/text/edit_box_component.h"
#include "window/controls/text/up_down_box_component.h"

using namespace platform;

namespace {

constexpr ComponentPlacement place{10, 10, 100, 22, 0, {}};

}  // namespace

class FeatureFieldTest : public ControlTest {
protected:
    std::shared_ptr<Application> screen = Application::create(&settings, nullptr, nullptr, nullptr);

    void changeElsewhere(const std::u16string& name, const std::u16string& value) {
        device.items[name].value = value;
        screen->invalidate();
        screen->update(false, false);
    }
};

TEST_F(FeatureFieldTest, aSpinBoxShowsAndChangesItsNumber) {
    device.addNumber(u"scale", u"1250", 100, 9999, 2);
    const auto feature = RangeCoordinator::create(u"scale", screen, window);
    const auto box =
        add(UpDownBoxComponent::create(u"scale", place, window, feature, pool, &settings));
    feature->attachValueAccessor(std::make_shared<UpDownBoxValueAccessor>(box));
    feature->attachWholeGui(box);
    screen->initialize();
    show();
    EXPECT_EQ(textOf(box->buddy()->getWindow()), u"12.50");
    box->buddy()->setFocus();
    pressKey(VK_UP);
    EXPECT_EQ(device.items[u"scale"].value, u"1251");
    box->buddy()->selectAll();
    typeText(u"20.00");
    EXPECT_EQ(device.items[u"scale"].value, u"2000");
    changeElsewhere(u"scale", u"300");
    EXPECT_EQ(textOf(box->buddy()->getWindow()), u"3.00");
    EXPECT_EQ(box->buddy()->validate(), EntryVerdict::Acceptable);
}

TEST_F(FeatureFieldTest, aTextFieldKeepsToItsItemsRules) {
    FakeDevice::Item& item = device.addText(u"owner", u"Ann");
    item.text = {cdbTag("STRN"), 1, 5, nullptr, 0, 1, 0};
    const auto feature = StringCoordinator::create(u"owner", screen, window, true);
    const auto field = add(EditBoxComponent::create(u"owner", place, window, feature, pool,
                                                    &settings, false, false, false));
    feature->attachValueAccessor(std::make_shared<EditBoxHolder>(field));
    feature->attachWholeGui(field);
    screen->initialize();
    show();
    EXPECT_EQ(field->getValue(), u"Ann");
    field->setFocus();
    pressKey(VK_END);
    typeText(u"abella");
    EXPECT_EQ(field->getValue(), u"Annab");
    EXPECT_EQ(item.value, u"Annab");
    changeElsewhere(u"owner", u"Bob");
    EXPECT_EQ(field->getValue(), u"Bob");
    item.locked = true;
    changeElsewhere(u"owner", u"Cyd");
    EXPECT_FALSE(IsWindowEnabled(field->getWindow()));
    EXPECT_EQ(field->getValue(), u"Cyd");
}
