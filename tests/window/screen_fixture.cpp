#include "window/screen_fixture.h"

#include <commctrl.h>

#include "window/application.h"
#include "window/controls/buttons/push_button_component.h"
#include "window/gui_container.h"
#include "window/page_apply_checker.h"
#include "window/screen_context.h"
#include "window/sub_screens/sub_screen.h"
#include "window/sub_screens/sub_screen_coordinator.h"
#include "window/sub_screens/sub_screen_msg_interceptor.h"

class Field : public GuiComponent {
public:
    template <class... Arguments>
    explicit Field(Arguments&&... arguments) : GuiComponent(std::forward<Arguments>(arguments)...) {
        ++ScreenTest::livingFields;
    }
    ~Field() override { --ScreenTest::livingFields; }

    std::u16string typed() const {
        std::u16string text(GetWindowTextLengthW(getWindow()), 0);
        GetWindowTextW(getWindow(), text.data(), static_cast<int>(text.size()) + 1);
        return text;
    }
    std::u16string getClassName() const override { return u"Field"; }
    void onCommand(WORD notification) override {
        if (notification == EN_CHANGE)
            updateCoordinator();
    }
    EntryVerdict validate() override {
        return typed() == u"wrong" ? EntryVerdict::Invalid : EntryVerdict::Acceptable;
    }

protected:
    HWND createWindow() override { return createChildWindow(WC_EDITW, u"", WS_CHILD | WS_TABSTOP); }
};

namespace {

class FieldCoordinator : public Coordinator {
public:
    using Coordinator::Coordinator;
    std::u16string getClassName() const override { return u"FieldCoordinator"; }
    std::weak_ptr<Field> field;

protected:
    void onInitialize() override {}
    void onUpdate() override {
        const std::shared_ptr<Field> field = this->field.lock();
        if (field->typed() == application()->getValue(getName()).text())
            return;
        application()->setValue(getName(), field->typed(), true);
        notifyPageChanged(window());
    }
    void onRefresh() override {
        const std::shared_ptr<Field> field = this->field.lock();
        const std::u16string value = application()->getValue(getName()).text();
        if (field && field->typed() != value)
            field->setText(value);
    }
};

class PressCoordinator : public Coordinator {
public:
    PressCoordinator(const std::u16string& name, std::weak_ptr<Screen> screen)
        : Coordinator(name, nullptr, nullptr, nullptr), screen_(std::move(screen)) {}
    std::u16string getClassName() const override { return u"PressCoordinator"; }

protected:
    void onInitialize() override {}
    void onUpdate() override { ScreenTest::presses[getName()](*screen_.lock()); }
    void onRefresh() override {}

private:
    std::weak_ptr<Screen> screen_;
};

class TestBuilder : public ComponentBuilder {
public:
    std::shared_ptr<BuiltObject> getResult() const override { return result_; }
    void build(const std::u16string& name, const DI::Set::Hash& parameters) override {
        context = parameters.getPayload<ScreenContext>(u"context", u"ScreenContext");
        screen = parameters.getPayload<Screen>(u"screen", u"Screen::.*");
        area = {parameters.getIntOr(u"x", 10), parameters.getIntOr(u"y", 10),
                parameters.getIntOr(u"width", 80), parameters.getIntOr(u"height", 20)};
        if (const std::int32_t colour = parameters.getIntOr(u"background", 0))
            area.background = colour;
        result_ = make(name, parameters);
    }

protected:
    virtual std::shared_ptr<GuiComponent> make(const std::u16string& name,
                                               const DI::Set::Hash& parameters) = 0;

    std::shared_ptr<ScreenContext> context;
    std::shared_ptr<Screen> screen;
    ComponentPlacement area;

private:
    std::shared_ptr<GuiComponent> result_;
};

struct ScreenBuilder : TestBuilder {
    std::shared_ptr<GuiComponent> make(const std::u16string& name,
                                       const DI::Set::Hash& parameters) override {
        const auto root = GuiContainer::create(name, context->getWindow());
        if (const auto children = parameters.getArray(u"@children")) {
            for (const auto& child : children->valuesOfType<GuiComponent>())
                root->addChild(child);
        }
        return root;
    }
};

struct FieldBuilder : TestBuilder {
    std::shared_ptr<GuiComponent> make(const std::u16string& name, const DI::Set::Hash&) override {
        const std::shared_ptr<Application> application = context->getApplication();
        const auto coordinator = retain(
            std::make_shared<FieldCoordinator>(name, application, context->getWindow(), nullptr));
        const auto ids = context->getControlIdPool();
        const auto field =
            std::make_shared<Field>(name, area, ids->allocate(), context->getWindow(), coordinator,
                                    ids, context->getMetaData());
        coordinator->field = field;
        coordinator->registerObserver();
        application->notifyChanged(name, false);
        context->getPageApplyChecker()->addComponent(field);
        return field;
    }
};

struct ButtonBuilder : TestBuilder {
    std::shared_ptr<GuiComponent> make(const std::u16string& name, const DI::Set::Hash&) override {
        return PushButtonComponent::create(name, area, context->getWindow(),
                                           retain(std::make_shared<PressCoordinator>(name, screen)),
                                           context->getControlIdPool(), context->getMetaData(),
                                           noControlId);
    }
};

// The device's options, with "extra" below.
struct OptionsBuilder : TestBuilder {
    std::shared_ptr<GuiComponent> make(const std::u16string& name, const DI::Set::Hash&) override {
        const auto subScreen = std::make_shared<SubScreen>(*context, area, screen,
                                                           context->getControlIdPool(), u"extra");
        screen->setChildScreen(subScreen);
        retain(SubScreenCoordinator::create(name, context->getApplication(), context->getWindow(),
                                            subScreen, {name}, name));
        return SubScreenMsgInterceptor::create(name, context->getWindow(), subScreen);
    }
};

struct FrameBuilder : TestBuilder {
    std::shared_ptr<GuiComponent> make(const std::u16string& name,
                                       const DI::Set::Hash& parameters) override {
        const auto subScreen =
            std::make_shared<SubScreenBase>(*context, area, screen, context->getControlIdPool(),
                                            subScreenFrameEdge | subScreenTitleBar);
        screen->setChildScreen(subScreen);
        const auto coordinator = retain(SubScreenCoordinator::create(
            name, context->getApplication(), context->getWindow(), subScreen,
            parameters.getArray(u"names")->valuesOfType<std::u16string>(), u""));
        coordinator->attachAccessor(ScreenTest::menu);
        ScreenTest::menu->coordinator = coordinator;
        return SubScreenMsgInterceptor::create(name, context->getWindow(), subScreen);
    }
};

}  // namespace

ScreenTest::ScreenTest(const std::vector<TestPackageEntry>& package)
    : storage(LocalStorage::create(u"Driver", u"printer:1",
                                   writeTestPackage("package.cfz", package), {}, u"cfz")),
      container(std::make_shared<DIContainer>(storage, u"gui/layout")) {
    container->registerFactory(u"Test::Screen", buildWith<ScreenBuilder>);
    container->registerFactory(u"Test::Field", buildWith<FieldBuilder>);
    container->registerFactory(u"Test::Button", buildWith<ButtonBuilder>);
    container->registerFactory(u"Test::Frame", buildWith<FrameBuilder>);
    container->registerFactory(u"Test::Options", buildWith<OptionsBuilder>);
    // What the options' own description is made of.
    container->registerFactory(u"Screen::SubScreen", buildWith<ScreenBuilder>);
    container->registerFactory(u"Gui::GroupBox", buildWith<ScreenBuilder>);
    container->registerFactory(u"Gui::CheckBox::Feature", buildWith<ButtonBuilder>);
    container->registerFactory(u"Gui::ComboBox::Feature", buildWith<ButtonBuilder>);
    menu = std::make_shared<Menu>();
}

ScreenTest::~ScreenTest() {
    menu.reset();
    presses.clear();
    container.reset();
    EXPECT_EQ(livingFields, 0);
}

void ScreenTest::describe(const std::u16string& name, const std::string& modules) {
    container->getFrom(name, R"({"type": "Test::Screen", "modules": [)" + modules + "]}");
}

GuiEnvironment ScreenTest::environment() const {
    return {nullptr,   const_cast<FakeMetaData*>(&settings),
            nullptr,   driverInfo,
            container, nullptr,
            sheet,     storage,
            nullptr,   false};
}
