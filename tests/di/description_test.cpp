#include <gmock/gmock.h>
#include <platform/control.h>
#include <windows.h>

#include "foundation/text/text_conversion.h"
#include "script/di/action_list.h"
#include "script/di/di_container.h"
#include "support/platform_test.h"
#include "support/test_package.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

// Writes down what a description makes of it, and what it is told to do.
struct Box : BuiltObject {
    explicit Box(std::u16string name) : name(std::move(name)) { ++living; }
    Box(const Box&) = delete;
    ~Box() override { --living; }

    void show() { calls.push_back(name + u".show"); }
    bool refuse() {
        calls.push_back(name + u".refuse");
        return false;
    }

    std::u16string name;
    std::vector<std::shared_ptr<Box>> content;
    std::shared_ptr<Box> friendBox;
    std::shared_ptr<Action> actions;
    std::vector<std::int32_t> numbers;
    std::u16string text;
    inline static int living = 0;
    inline static WideStrings calls;
};

class BoxBuilder : public ComponentBuilder {
public:
    std::shared_ptr<BuiltObject> getResult() const override { return box_; }
    void build(const std::u16string& name, const DI::Set::Hash& parameters) override {
        if (parameters.getBoolOr(u"broken", false))
            throw std::runtime_error("broken");
        box_ = std::make_shared<Box>(name);
        box_->friendBox = parameters.getPayload<Box>(u"friend", u"Test::.*");
        if (const auto children = parameters.getArray(u"@children"))
            box_->content = children->valuesOfType<Box>(u"Test::.*");
        if (const auto numbers = parameters.getArray(u"numbers"))
            box_->numbers = numbers->valuesOfType<std::int32_t>();
        box_->text = parameters.getTextOr(u"text", u"none");
        if (const auto actions = parameters.getArray(u"actions"))
            box_->actions = buildActionList(*actions);
    }

private:
    std::shared_ptr<Box> box_;
};

template <auto member>
struct BoxMethod : MethodAdapter {
    std::shared_ptr<Action> bind(const std::shared_ptr<BuiltObject>& target) const override {
        return makeBoundActionBool(std::dynamic_pointer_cast<Box>(target), [](Box& box) {
            if constexpr (std::is_same_v<decltype((box.*member)()), bool>)
                return (box.*member)();
            else
                return (box.*member)(), true;
        });
    }
};

struct Arguments : MethodAdapter {
    std::shared_ptr<Action> bind(const std::shared_ptr<BuiltObject>&) const override {
        return std::make_shared<BoundAction>([](const ActionArguments& arguments) {
            std::u16string text = u"(";
            for (const ActionArgument& argument : arguments) {
                if (const auto* word = std::get_if<std::u16string>(&argument))
                    text += *word + u";";
                else if (const auto* number = std::get_if<std::int32_t>(&argument))
                    text += utf8ToWide(std::to_string(*number)) + u";";
                else
                    text += std::get<bool>(argument) ? u"yes;" : u"no;";
            }
            Box::calls.push_back(text + u")");
            return true;
        });
    }
};

class DescriptionTest : public PlatformTest {
protected:
    DescriptionTest() {
        Box::calls.clear();
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            boxes_.push_back(wideToUtf8(call.caption + u": " + call.text));
            return IDOK;
        });
    }
    ~DescriptionTest() override { EXPECT_EQ(Box::living, 0); }

    std::unique_ptr<DIContainer> open(const std::vector<TestPackageEntry>& entries = {}) {
        std::shared_ptr<LocalStorage> storage = LocalStorage::create(
            u"Driver", u"printer:1", writeTestPackage("package.cfz", entries), {}, u"cfz");
        auto container = std::make_unique<DIContainer>(std::move(storage), u"gui/layout");
        container->registerFactory(u"Test::Box", buildWith<BoxBuilder>);
        container->registerMethod(u"Test::.*", u"show", std::make_shared<BoxMethod<&Box::show>>());
        container->registerMethod(u"Test::Box", u"refuse",
                                  std::make_shared<BoxMethod<&Box::refuse>>());
        container->registerMethod(u"Application", u"write", std::make_shared<Arguments>());
        return container;
    }

    std::vector<std::string> boxes_;
};

TEST_F(DescriptionTest, ComponentsAreBuiltOnceAndKnowEachOther) {
    const auto container = open({{"gui/layout/main.dij", R"({
        "type": "Test::Box", "params": {"friend": "module::b"},
        "modules": [
            {"name": "a", "type": "Test::Box", "params": {"friend": "module::b"}},
            {"name": "b", "type": "Test::Box", "params": {"friend": "module::a"},
             "modules": [{"name": "c", "type": "Test::Box", "params": {"broken": true}},
                         {"name": "d", "type": "Test::Unknown"},
                         {"name": "e", "type": "Test::Box"}]}]})"}});
    const auto screen = container->get(u"main");
    ASSERT_TRUE(screen);
    EXPECT_EQ(container->get(u"main"), screen);
    screen->resolve();
    {
        const auto main = screen->property<Box>(u"main");
        const auto b = screen->property<Box>(u"b");
        ASSERT_TRUE(main && b);
        EXPECT_THAT(main->content, ElementsAre(screen->property<Box>(u"a"), b));
        EXPECT_EQ(main->friendBox, b);
        // The broken one and the one of an unknown type are missing; the rest stands.
        EXPECT_THAT(b->content, ElementsAre(screen->property<Box>(u"e")));
        EXPECT_EQ(Box::living, 4);
    }
    std::vector<std::string> names;
    for (const DIChild& child : screen->children(u"Test::.*"))
        names.push_back(wideToUtf8(child.name));
    EXPECT_THAT(names, ElementsAre("b", "a", "c", "e", "main"));
    EXPECT_EQ(screen->children({}).size(), 6u);

    screen->release();
    EXPECT_EQ(Box::living, 0);
    EXPECT_TRUE(screen->property<Box>(u"a"));
}

TEST_F(DescriptionTest, ActionsRunInOrderUntilOneRefuses) {
    const auto container = open();
    const auto screen = container->getFrom(u"main", R"({
        "name": "root", "type": "Test::Box", "params": {"actions": [
            "lost", "call::application.write", "text", 5, [true, ["deep"]], {"hash": 1},
            "call::nobody.show", "lost, too",
            "call::a.show", "call::a.nothing", "call::a.refuse", "call::a.show"]},
        "modules": [{"name": "a", "type": "Test::Box"}]})");
    ASSERT_TRUE(screen);
    screen->injectObject({u"application", u"Application", std::make_shared<Box>(u"app")});
    screen->resolve();
    auto root = screen->property<Box>(u"root");
    ASSERT_TRUE(root && root->actions);
    EXPECT_FALSE(root->actions->execute());
    EXPECT_THAT(Box::calls, ElementsAre(u"(text;5;yes;deep;)", u"a.show", u"a.refuse"));

    // Once its target is gone, an action does nothing.
    Box::calls.clear();
    const std::shared_ptr<Action> actions = root->actions;
    root.reset();
    screen->release();
    EXPECT_TRUE(actions->invoke());
    EXPECT_FALSE(actions->execute());
    EXPECT_THAT(Box::calls, ElementsAre(u"(text;5;yes;deep;)", u"(text;5;yes;deep;)"));
}

TEST_F(DescriptionTest, WhatComesFirstStays) {
    const auto container = open();
    const auto screen = container->getFrom(u"main", R"({
        "type": "Test::Box", "modules": [
            {"name": "a", "type": "Test::Unknown", "params": {"numbers": [10, 20], "text": "first"}},
            {"name": "a", "type": "Test::Box",
             "params": {"numbers": [1, 2, 2147483647, 2147483648, 1.5], "text": "second"}},
            {"name": "a", "params": {"numbers": {"x": {"y": 3}}}},
            {"modules": [{"name": "a"}, {}]}]})");
    ASSERT_TRUE(screen);
    struct Probe : BuiltObject {};
    screen->injectObject({u"context", u"ScreenContext", std::make_shared<Probe>()});
    screen->resolve();

    // A nameless component is named after the description and never within itself.
    EXPECT_THAT(screen->property<Box>(u"a")->content, IsEmpty());
    EXPECT_THAT(screen->property<Box>(u"a")->numbers, ElementsAre(10, 20, 2147483647));
    EXPECT_EQ(screen->property<Box>(u"a")->text, u"first");
    EXPECT_EQ(screen->children(u"#Undefined#").size(), 1u);
    EXPECT_TRUE(screen->property<Probe>(u"context"));
    screen->injectObject({u"context", u"ScreenContext", nullptr});
    EXPECT_FALSE(screen->property<Probe>(u"context"));
}

TEST_F(DescriptionTest, WhatIsWrongIsToldWithTheDescriptionAndTheLine) {
    const auto container = open({{"gui/layout/broken.dij", "{\n\"name\": }"}});
    EXPECT_FALSE(container->get(u"missing"));
    EXPECT_THAT(boxes_, IsEmpty());
    EXPECT_FALSE(container->get(u"broken"));
    EXPECT_FALSE(container->getFrom(u"typed", "{\"name\":\n\n]"));
    ASSERT_EQ(boxes_.size(), 2u);
    EXPECT_THAT(boxes_[0], StartsWith("JSON Syntax Error: "));
    EXPECT_THAT(boxes_[0], HasSubstr("broken.dij\n\n* Line 2"));
    EXPECT_THAT(boxes_[1], StartsWith("JSON Syntax Error: typed\n\n* Line 3"));
    EXPECT_FALSE(container->getFrom(u"typed", "{}", u"dil"));
    EXPECT_TRUE(container->getFrom(u"typed", "[]"));
    EXPECT_TRUE(container->get(u"typed"));
}

}  // namespace
