#include "window/application_context.h"

#include "window/dialog_screen.h"
#include "window/screen_context.h"
#include "window/screen_fixture.h"

namespace {

struct Command : Updatable {
    void update() override { runs.push_back(screen ? screen->getName() : u""); }

    std::shared_ptr<Screen> screen;
    inline static WideStrings runs;
    inline static std::weak_ptr<Command> last;
};

struct CommandBuilder : ComponentBuilder {
    std::shared_ptr<BuiltObject> getResult() const override { return command; }
    void build(const std::u16string&, const DI::Set::Hash& parameters) override {
        command->screen = parameters.getPayload<Screen>(u"screen", u"Screen::.*");
        Command::last = command;
    }
    std::shared_ptr<Command> command = std::make_shared<Command>();
};

using ApplicationContextTest = ScreenTest;

TEST_F(ApplicationContextTest, RunsCommandsOnceAndKeepsNoneOfThem) {
    for (const auto* type : {u"Command::Probe", u"Gui::PushButton::Ok"})
        container->registerFactory(type, buildWith<CommandBuilder>);
    const auto screen = std::make_shared<Screen::Dialog>(u"page", environment(), nullptr);
    ApplicationContext application(screen->createScreenContext(),
                                   {{u"screen", u"Screen::Dialog", screen}});
    application.invoke(u"Command::Probe");
    application.invoke(u"Gui::PushButton::Ok");
    application.invoke(u"Command::Unknown");
    EXPECT_EQ(Command::runs, WideStrings{u"page"});
    EXPECT_TRUE(Command::last.expired());
    // The screen has no Application yet.
    application.setValue(u"name", u"text");
}

}  // namespace
