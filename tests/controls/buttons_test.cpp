#include "control_fixture.h"
#include "window/controls/buttons/push_button_component.h"
#include "window/controls/text/edit_box_component.h"
#include "window/controls/text/static_component.h"

using namespace platform;

namespace {

constexpr ComponentPlacement place{10, 10, 100, 22, 0, {}};
constexpr ComponentPlacement below{10, 40, 100, 22, 0, {}};

}  // namespace

class ButtonTest : public ControlTest {
protected:
    std::shared_ptr<PushButtonComponent> button = add(PushButtonComponent::create(
        u"run", place, window, coordinator, pool, &settings, noControlId));
};

TEST_F(ButtonTest, aCommandThatDisablesItsButtonLeavesTheKeyboardWithTheNextControl) {
    const auto field = add(EditBoxComponent::create(u"field", below, window, nullptr, pool,
                                                    &settings, false, false, false));
    show();
    coordinator->whenUpdated = [&] { button->disable(); };
    click(button->getWindow());
    EXPECT_EQ(coordinator->takeUpdates(), 1);
    EXPECT_EQ(GetFocus(), field->getWindow());
    click(button->getWindow());
    EXPECT_EQ(coordinator->takeUpdates(), 0);
}

TEST_F(ButtonTest, aCommandMayEndTheScreen) {
    show();
    coordinator->whenUpdated = [this] {
        window.clear();
        button.reset();
        DestroyWindow(window);
    };
    click(button->getWindow());
    letWindowsWork();
    EXPECT_FALSE(IsWindow(window));
}

TEST_F(ButtonTest, labelsShowTheirWordingUntilTheyAreGivenAText) {
    wordings.texts = {{u"hint", u"A hint"}};
    const auto label = add(StaticComponent::create(u"label", below, window, pool, &settings,
                                                   StaticComponent::Kind::Label, u"hint", false));
    const auto line = add(StaticComponent::create(u"line", below, window, pool, &settings,
                                                  StaticComponent::Kind::Line, u"hint", false));
    EXPECT_EQ(textOf(label->getWindow()), u"A hint");
    EXPECT_EQ(textOf(line->getWindow()), u"");
    label->setText(u"Done");
    label->refreshText();
    EXPECT_EQ(textOf(label->getWindow()), u"Done");
    EXPECT_FALSE(label->setFocus());
}
