#include <gmock/gmock.h>
#include <platform/control.h>
#include <windows.h>

#include "foundation/text/text_conversion.h"
#include "script/di/di_container.h"
#include "script/di/di_lua_loader.h"
#include "support/platform_test.h"
#include "support/test_package.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

// Writes a component's parameters down as they reach its builder.
std::string describe(const DI::Value& value) {
    if (const auto* number = dynamic_cast<const DI::Integer*>(&value))
        return std::to_string(number->get());
    if (const auto* flag = dynamic_cast<const DI::Boolean*>(&value))
        return flag->get() ? "true" : "false";
    if (const auto* text = dynamic_cast<const DI::String*>(&value))
        return "'" + wideToUtf8(text->get()) + "'";
    if (const auto* component = dynamic_cast<const DI::Component*>(&value))
        return "->" + wideToUtf8(component->name());
    if (const auto* function = dynamic_cast<const DI::Function*>(&value))
        return wideToUtf8(function->componentName() + u"." + function->methodName() + u"()");
    std::string text;
    if (const auto* array = dynamic_cast<const DI::Set::Array*>(&value)) {
        for (const auto& element : array->elements())
            text += describe(*element) + ",";
        return "[" + text + "]";
    }
    const auto& hash = dynamic_cast<const DI::Set::Hash&>(value);
    for (const std::u16string& key : hash.keys())
        text += wideToUtf8(key) + "=" + describe(*hash.get(key)) + ",";
    return "{" + text + "}";
}

std::vector<std::string> built;

class Recorder : public ComponentBuilder {
public:
    std::shared_ptr<BuiltObject> getResult() const override { return nullptr; }
    void build(const std::u16string& name, const DI::Set::Hash& parameters) override {
        built.push_back(wideToUtf8(name) + describe(parameters));
    }
};

class LuaDescriptionTest : public PlatformTest {
protected:
    LuaDescriptionTest() {
        platform::setMessageBoxHandler([this](const platform::MessageBoxCall& call) {
            boxes_.push_back(wideToUtf8(call.caption + u": " + call.text));
            return IDOK;
        });
    }

    void open(const std::vector<TestPackageEntry>& entries) {
        std::shared_ptr<LocalStorage> storage = LocalStorage::create(
            u"Driver", u"printer:1", writeTestPackage("package.cfz", entries), {}, u"cfz");
        container_ = std::make_unique<DIContainer>(storage, u"gui/layout");
        container_->registerFactory(u"Test::Screen", buildWith<Recorder>);
        container_->registerFactory(u"Test::Button", buildWith<Recorder>);
        container_->addObject(std::make_shared<DILuaLoader>(storage, GetModuleHandleW(nullptr),
                                                            nullptr, nullptr, nullptr));
    }
    std::vector<std::string> build(const std::u16string& name) {
        built.clear();
        if (const auto screen = container_->get(name))
            screen->resolve();
        return built;
    }

    std::unique_ptr<DIContainer> container_;
    std::vector<std::string> boxes_;
};

TEST_F(LuaDescriptionTest, GivesTheGraphOfTheSameScreenInJson) {
    open({{"gui/layout/json.dij", R"({"name": "screen", "type": "Test::Screen",
            "params": {"width": 100, "title": "Größe", "shown": true, "list": [3, "b", [true]],
                       "first": "module::ok", "look": {"x": -1}},
            "modules": [{"name": "ok", "type": "Test::Button",
                         "params": {"actions": ["call::application.setValue", "a"]}},
                        {"name": "cancel", "type": "Test::Button"}]})"},
          {"gui/layout/lua.dil", R"(Tamo.require("Tamo.DIContainer")
            local function button(name, params)
                return {name = name, type = "Test::Button", params = params}
            end
            Tamo.DIContainer.setup{name = "screen", type = "Test::Screen",
                params = {width = 100.9, title = "Größe", shown = true, list = {3, "b", {true}},
                          first = "module::ok", look = {x = -1}},
                modules = {button("ok", {actions = {"call::application.setValue", "a"}}),
                           button("cancel")}})"}});
    const std::vector<std::string> expected = build(u"json");
    EXPECT_EQ(expected.size(), 3u);
    EXPECT_EQ(build(u"lua"), expected);
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(LuaDescriptionTest, SurvivesWhatScriptsHandOver) {
    open({{"gui/layout/odd.dil", R"(Tamo.require("Tamo.DIContainer")
            local endless = {type = "Test::Button", params = {}}
            endless.params.self = endless.params
            endless.modules = {endless}
            Tamo.DIContainer.setup{type = "Test::Screen", modules = {
                endless, 5, {"no", "component"}, {name = "last", type = "Test::Button",
                    params = {f = print, big = 1e300, empty = {}}}}}
            Tamo.DIContainer.setup(nil)
            Tamo.DIContainer.setup())"}});
    const std::vector<std::string> screens = build(u"odd");
    EXPECT_THAT(screens, testing::Contains(StartsWith("last{")));
    EXPECT_THAT(screens, testing::Contains(StartsWith("odd{")));
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(LuaDescriptionTest, ATableThatFailedDoesNotStopTheNext) {
    open({{"gui/layout/again.dil", R"(Tamo.require("Tamo.DIContainer")
            local broken = setmetatable({}, {__index = function() error("broken") end})
            assert(not pcall(Tamo.DIContainer.setup, {type = "Test::Screen",
                modules = {{name = "first", type = "Test::Button"},
                           {name = "second", type = "Test::Button", modules = {broken}}}}))
            Tamo.DIContainer.setup{type = "Test::Screen",
                modules = {{name = "ok", type = "Test::Button"}}})"}});
    EXPECT_THAT(build(u"again"), Contains(StartsWith("again")));
    EXPECT_THAT(boxes_, IsEmpty());
}

TEST_F(LuaDescriptionTest, WhatIsWrongIsToldWithTheFileAndTheLine) {
    open({{"gui/layout/broken.dil", "\n\nerror('oops')"},
          {"gui/layout/good.dil", R"(Tamo.require("Tamo.DIContainer")
            Tamo.DIContainer.setup{type = "Test::Screen"})"}});
    EXPECT_THAT(build(u"broken"), IsEmpty());
    EXPECT_FALSE(container_->getFrom(u"typed", "x = = 1", u"dil"));
    ASSERT_EQ(boxes_.size(), 2u);
    EXPECT_THAT(boxes_[0], StartsWith("Lua Error: "));
    EXPECT_THAT(boxes_[0], HasSubstr("broken.dil"));
    EXPECT_THAT(boxes_[0], HasSubstr("3"));
    EXPECT_THAT(boxes_[0], HasSubstr("oops"));
    EXPECT_THAT(boxes_[1], StartsWith("Lua Error: typed :\n"));
    // Too deep to be walked, and a letter that isn't allowed there: both are told.
    EXPECT_FALSE(container_->getFrom(u"deep", R"(Tamo.require("Tamo.DIContainer")
        local params = {}
        for i = 1, 10000 do params = {inner = params} end
        Tamo.DIContainer.setup{type = "Test::Screen", params = params})",
                                     u"dil"));
    EXPECT_FALSE(container_->getFrom(u"letter", "\nGröße = 1", u"dil"));
    ASSERT_EQ(boxes_.size(), 4u);
    EXPECT_THAT(boxes_[2], HasSubstr("too deep"));
    EXPECT_THAT(boxes_[3], HasSubstr("Line 2: "));
    // The next description isn't harmed.
    EXPECT_THAT(build(u"good"), ElementsAre("good{@children=[],}"));
    EXPECT_EQ(boxes_.size(), 4u);
}

}  // namespace
