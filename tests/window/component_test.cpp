#include <commctrl.h>
#include <gmock/gmock.h>

#include <functional>

#include "support/fake_meta_data.h"
#include "support/platform_test.h"
#include "window/gui_container.h"

namespace {

using testing::ElementsAre;

struct Step : Updatable {
    explicit Step(std::function<void()> run) : run(std::move(run)) {}
    void update() override { run(); }
    std::function<void()> run;
};

class Button : public GuiComponent {
public:
    using GuiComponent::GuiComponent;
    std::u16string getClassName() const override { return u"Button"; }
    void onCommand(WORD notification) override { notifications.push_back(notification); }
    std::vector<WORD> notifications;

protected:
    HWND createWindow() override {
        return createChildWindow(WC_BUTTONW, u"", WS_CHILD | WS_TABSTOP);
    }
};

class ComponentTest : public PlatformTest {
protected:
    ~ComponentTest() override { DestroyWindow(parent); }

    std::shared_ptr<Button> makeButton(const std::u16string& name, LONG x = 0) {
        return std::make_shared<Button>(name, ComponentPlacement{x, 10, 40, 20}, ids->allocate(),
                                        parent, std::weak_ptr<Coordinator>(), ids, nullptr);
    }
    std::shared_ptr<GuiContainer> makeGroup(const std::u16string& name) {
        return GuiContainer::create(name, parent);
    }

    FakeMetaData settings{nullptr};
    HWND parent = CreateWindowExW(0, WC_STATICW, u"", WS_POPUP | WS_VISIBLE, 0, 0, 300, 200,
                                  nullptr, nullptr, nullptr, nullptr);
    std::shared_ptr<ControlIdPool> ids = std::make_shared<ControlIdPool>();
};

TEST_F(ComponentTest, ShowsItsStateOnceItIsRealized) {
    using Steps = std::vector<std::function<void(GuiComponent&)>>;
    const auto realize = [](GuiComponent& component) { component.realize(); };
    const auto deactivate = [](GuiComponent& component) { component.deactivate(); };
    const auto hide = [](GuiComponent& component) { component.hide(); };
    const auto enable = [](GuiComponent& component) { component.enable(); };
    const auto disable = [](GuiComponent& component) { component.disable(); };
    const struct {
        const char* what;
        Steps steps;
        bool visible;
        bool enabled;
    } cases[]{
        {"realized", {realize}, true, true},
        {"disabled before", {disable, realize}, true, false},
        {"hidden before", {hide, realize}, false, false},
        {"hidden stays hidden", {realize, hide, disable}, false, false},
        {"shown again", {realize, hide, enable}, true, true},
        {"taken away", {realize, deactivate}, false, false},
        {"changed while away", {realize, deactivate, disable}, false, false},
        {"back in the new state", {realize, deactivate, disable, realize}, true, false},
    };
    for (const auto& [what, steps, visible, enabled] : cases) {
        SCOPED_TRACE(what);
        const auto button = makeButton(u"b");
        for (const auto& step : steps)
            step(*button);
        EXPECT_EQ(IsWindowVisible(button->getWindow()), visible);
        EXPECT_EQ(IsWindowEnabled(button->getWindow()), enabled);
        const RECT bounds = button->getBounds();
        EXPECT_EQ(bounds.right > bounds.left, visible);
    }
}

TEST_F(ComponentTest, TakesOnlyItsOwnCommandsAndOnlyWhileEnabled) {
    const auto button = makeButton(u"b");
    const auto click = [&](WORD id) {
        LRESULT result = 0;
        return button->handleParentMessage(parent, WM_COMMAND, MAKEWPARAM(id, BN_CLICKED), 0,
                                           result);
    };
    EXPECT_FALSE(click(button->getControlId()));
    button->realize();
    EXPECT_TRUE(click(button->getControlId()));
    EXPECT_FALSE(click(button->getControlId() + 1));
    button->disable();
    EXPECT_FALSE(click(button->getControlId()));
    EXPECT_THAT(button->notifications, ElementsAre(BN_CLICKED));
}

TEST_F(ComponentTest, MayEndWhileItsWindowHandlesAMessage) {
    auto button = makeButton(u"b");
    button->realize();
    const HWND window = button->getWindow();
    const WORD id = button->getControlId();
    int later = 0;
    const auto isProbe = [](UINT message, WPARAM, LPARAM) { return message == WM_APP; };
    const auto end = std::make_shared<Step>([&] { button.reset(); });
    const auto count = std::make_shared<Step>([&] { ++later; });
    const auto destroy = std::make_shared<Step>([&] { DestroyWindow(window); });
    button->addMessageHandler(isProbe, end);
    button->addMessageHandler(isProbe, destroy);
    button->addMessageHandler(isProbe, count);

    SendMessageW(window, WM_APP, 0, 0);
    EXPECT_FALSE(IsWindow(window));
    EXPECT_EQ(later, 0);
    EXPECT_EQ(ids->allocate(), id);
}

TEST_F(ComponentTest, AFrameShowsWhileOneOfItsGroupsDoes) {
    const auto frame =
        GuiContainer::createFramed(u"frame", {0, 0, 200, 100}, parent, ids, &settings,
                                   GuiContainer::Kind::GroupBox, u"Frame", u"");
    // A group between the two hands the news on.
    const auto between = makeGroup(u"between");
    const auto first = makeGroup(u"first");
    const auto second = makeGroup(u"second");
    first->addChild(makeButton(u"a"));
    second->addChild(makeButton(u"b", 50));
    between->addChild(first);
    between->addChild(second);
    frame->addChild(between);

    frame->realize();
    EXPECT_TRUE(IsWindowVisible(frame->getWindow()));
    first->hide();
    first->deactivate();
    EXPECT_TRUE(IsWindowVisible(frame->getWindow()));
    second->hide();
    second->deactivate();
    EXPECT_FALSE(IsWindowVisible(frame->getWindow()));
    first->enable();
    first->realize();
    EXPECT_TRUE(IsWindowVisible(frame->getWindow()));
}

TEST_F(ComponentTest, TheFocusGoesRoundTheOutermostContainer) {
    const auto outer = makeGroup(u"outer");
    const auto inner = makeGroup(u"inner");
    const auto first = makeButton(u"first");
    const auto last = makeButton(u"last");
    const auto off = makeButton(u"off");
    inner->addChild(first);
    outer->addChild(inner);
    outer->addChild(off);
    outer->addChild(last);
    outer->realize();
    off->disable();

    EXPECT_TRUE(outer->setFocus());
    EXPECT_EQ(GetFocus(), first->getWindow());
    first->focusNext(nullptr);
    EXPECT_EQ(GetFocus(), last->getWindow());
    last->focusNext(nullptr);
    EXPECT_EQ(GetFocus(), first->getWindow());
    EXPECT_EQ(outer->getNameOfWindow(last->getWindow()), u"last");
    EXPECT_EQ(outer->findComponent(u"", u"inner"), inner);
}

}  // namespace
