/*
 * Tests a Lua environment: when its modules attach, open and detach, what error text failing
 * scripts leave, and how C++ functions and scripts exchange values. Scripts come from a storage
 * or, without one, from plain files. An environment must be opened before it runs anything;
 * results are then read from return values, from errorText() or straight from the Lua state.
 * Several tests also check the height of the Lua stack, since leftovers there would pile up over
 * many runs.
 */
#include <libloaderapi.h>

#include "script/lua/lua_env.h"

#include "foundation/files/locked_files.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_table_reader.h"
#include "script/lua/lua_value_list.h"
#include "script_fixture.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// Offers some names, and writes down what it is asked.
class TestModule : public LuaModule {
public:
    // The list is held by reference, so it must outlive the module, which the environment shares.
    TestModule(std::vector<std::string> names, std::vector<std::string>& calls)
        : LuaModule(std::move(names)), calls_(calls) {}
    void attach(lua_State*) override { calls_.push_back("attach " + names()[0]); }
    bool open(lua_State*, const std::string& name) override {
        calls_.push_back(names()[0] + " opens " + name);
        // Stands for a module that offers a name but fails to open it.
        return name != "refused";
    }
    void detach() override { calls_.push_back("detach " + names()[0]); }

private:
    std::vector<std::string>& calls_;
};

using LuaEnvTest = ScriptTest;

TEST_F(LuaEnvTest, ModulesAreOpenedByNameAndOutliveTheState) {
    std::vector<std::string> calls;
    {
        LuaEnv environment(nullptr);
        // Added before there is a state, this module isn't taken: it is never attached, and its
        // name can't be opened.
        environment.addModule(
            std::make_shared<TestModule>(std::vector<std::string>{"early"}, calls));
        EXPECT_FALSE(environment.runString("x = 1"));
        ASSERT_TRUE(environment.open());
        EXPECT_FALSE(environment.openModule("early"));
        environment.addModule(
            std::make_shared<TestModule>(std::vector<std::string>{"a", "b", "refused"}, calls));
        // Both modules offer "b"; the one added first is asked, hence "a opens b".
        environment.addModule(
            std::make_shared<TestModule>(std::vector<std::string>{"c", "b"}, calls));
        EXPECT_TRUE(environment.openModule("b"));
        EXPECT_TRUE(environment.openModule("c"));
        EXPECT_FALSE(environment.openModule("refused"));
        // Opening an open environment succeeds without attaching the modules again.
        EXPECT_TRUE(environment.open());
        environment.close();
        EXPECT_FALSE(environment.openModule("b"));
        // A new state doesn't bring the modules back: there is no second attach, and "b" stays
        // unknown.
        EXPECT_TRUE(environment.open());
        EXPECT_FALSE(environment.openModule("b"));
    }
    EXPECT_THAT(calls, ElementsAre("attach a", "attach c", "a opens b", "c opens c",
                                   "a opens refused", "detach a", "detach c"));
}

TEST_F(LuaEnvTest, ErrorsTellTheScriptAndTheLine) {
    LuaEnv environment(makeStorage({{"gui/layout/main.dil", "\n\nmissing()"},
                                    {"gui/layout/name.dil", "error(_MODULE, 0)"},
                                    {"gui/layout/broken.dil", "x = = 1"},
                                    {"gui/layout/table.dil", "error({})"},
                                    {"gui/layout/fine.dil", "answer = _MODULE"}}));
    environment.open();
    const auto errorOf = [&](const std::u16string& folder, const std::u16string& name) {
        EXPECT_FALSE(environment.requireModule(folder, name));
        return wideToUtf8(environment.errorText());
    };
    EXPECT_EQ(errorOf(u"gui\\layout", u"main.dil"),
              "gui/layout/main.dil :\nLine 3: attempt to call global 'missing' (a nil value)\n\n");
    // _MODULE is the path with dots and without its extension. Level 0 keeps Lua from putting a
    // position before the text.
    EXPECT_EQ(errorOf(u"gui/layout/", u"name.dil"), "gui/layout/name.dil :\ngui.layout.name\n\n");
    EXPECT_THAT(errorOf(u"gui/layout", u"broken.dil"),
                StartsWith("gui/layout/broken.dil :\nLine 1: unexpected symbol"));
    EXPECT_EQ(errorOf(u"gui\\layout", u"other.dil"), "File is not found : gui/layout/other.dil\n");
    // The error value is a table, which has no text to show, so the run fails with an empty
    // message.
    EXPECT_EQ(errorOf(u"gui/layout", u"table.dil"), "");

    // An unread error is gone with the next run; those of the caller's own stay.
    EXPECT_FALSE(environment.runString("error('a')"));
    EXPECT_TRUE(environment.requireModule(u"gui/layout", u"fine.dil"));
    EXPECT_EQ(environment.errorText(), u"");
    for (const char16_t* text : {u"a", u"b", u"c"})
        environment.addError(text);
    // Drops the newest error, "c". The other two can still be read after the environment is
    // closed.
    environment.dropErrors(1);
    environment.close();
    EXPECT_EQ(environment.errorText(), u"a\nb\n");
}

TEST_F(LuaEnvTest, WithoutAStorageScriptsArePlainFiles) {
    constexpr std::string_view script = "\nerror('here')";
    ASSERT_TRUE(writeFileLocked(u"C:\\lua\\a.lua", {script.begin(), script.end()}));
    LuaEnv environment(nullptr);
    environment.open();
    EXPECT_FALSE(environment.requireModule(u"C:\\lua", u"a.lua"));
    // Here Lua's own position is expected, with the error on the second line after an empty first
    // one.
    EXPECT_THAT(wideToUtf8(environment.errorText()), HasSubstr(":2: here"));
    EXPECT_FALSE(environment.requireModule(u"C:\\lua", u"b.lua"));
    EXPECT_EQ(environment.errorText(), u"File is not found : C:/lua/b.lua\n");
}

TEST_F(LuaEnvTest, AThousandRunsLeaveNothing) {
    // One script returns three values and the other fails while running, so both ways out must
    // clean up the stack.
    LuaEnv environment(makeStorage({{"a.lua",
                                     "local t = {}; for i = 1, 100 do t[i] = {} end\n"
                                     "return 1, 2, t"},
                                    {"b.lua", "return nil + 1"}}));
    environment.open();
    LuaEnv::setup(environment, GetModuleHandleW(nullptr), nullptr, nullptr, nullptr, u"");
    const auto runAll = [&] {
        EXPECT_TRUE(environment.requireModule(u"", u"a.lua"));
        EXPECT_FALSE(environment.requireModule(u"", u"b.lua"));
        EXPECT_TRUE(environment.runString("Tamo.require('Native'); Native.Memory(4096)"));
        EXPECT_EQ(lua_gettop(environment.state()), 0);
        // A full collection leaves only what is still reachable, so that the counts can be
        // compared.
        lua_gc(environment.state(), LUA_GCCOLLECT, 0);
    };
    // The first run comes before the measurement, so that what is loaded just once isn't taken for
    // a leak.
    runAll();
    const int before = lua_gc(environment.state(), LUA_GCCOUNT, 0);
    for (int count = 0; count < 1000; ++count)
        runAll();
    // The count is in kilobytes: a leak of 16 bytes in each run would add about 15 and be noticed.
    EXPECT_LE(lua_gc(environment.state(), LUA_GCCOUNT, 0), before + 1);
}

// Answers more values than the list holds. With 30 arguments, 20 are counted and 20 results come
// back, each of them 20; "2020" in the test joins the number of results with the first of them.
int countArguments(lua_State* state) {
    LuaArguments arguments(state);
    const int count = arguments.fetch(0).count();
    LuaValueList results(state);
    for (int index = 0; index < 25; ++index)
        results.addNumber(count);
    return results.push();
}

// Tells type, stack height and text. For 1, 2, 'three' that is 4 (a string), 2 and "three", so one
// of the three arguments has left the stack. A lone table gives 0 (nil), 0 and "no text".
int lastArgument(lua_State* state) {
    LuaArguments arguments(state);
    LuaArguments upValues(state, LuaArguments::Source::UpValues);
    const int type = arguments.fetch(1).getType(0);
    // Both ways of reading the pointer bound to the function must agree.
    EXPECT_EQ(upValues.fetch(1).getPointer(0), luaUpValue<void>(state));
    return LuaValueList(state)
        .addNumber(type)
        .addNumber(lua_gettop(state))
        .addString(arguments.getString(0) ? arguments.getString(0) : "no text")
        .push();
}

// The exception must reach the script as a Lua error that pcall can catch, with what() as its
// text.
int throwException(lua_State*) {
    throw std::runtime_error("no memory");
}

TEST_F(LuaEnvTest, NativeFunctionsReadAndAnswerValues) {
    LuaEnv environment(nullptr);
    environment.open();
    lua_State* state = environment.state();
    int object = 0;
    const auto registerTables = [&] {
        LuaTableBuilder(state)
            .tableNamed("T")
            .table("Inner", &object)
            .function("count", countArguments)
            .function("last", lastArgument)
            .function("throws", throwException)
            .end()
            .number("signed", -1)
            .unsignedNumber("unsigned", 0xFFFFFFFF)
            .end();
    };
    registerTables();
    environment.runString("T.kept = 'kept'; T.Inner.kept = ' too'");
    // Building the same tables again must add to them rather than replace them, or the values kept
    // by the script would be lost.
    registerTables();
    // "-14294967295" is -1 followed by 4294967295, which shows that the unsigned number doesn't
    // turn negative.
    check(environment,
          {{"T.kept .. T.Inner.kept", "kept too"},
           {"T.signed .. T.unsigned", "-14294967295"},
           {"table.concat({T.Inner.last(1, 2, 'three')}, ' ')", "4 2 three"},
           {"table.concat({T.Inner.last({})}, ' ')", "0 0 no text"},
           {"T.Inner.count()", "0"},
           // Beyond the capacity, values are left out.
           {"#{T.Inner.count(unpack({}, 1, 30))} .. T.Inner.count(unpack({}, 1, 30))", "2020"},
           {"select(2, pcall(T.Inner.throws))", "no memory"}});
}

TEST_F(LuaEnvTest, TablesOfScriptsAreRead) {
    LuaEnv environment(nullptr);
    environment.open();
    lua_State* state = environment.state();
    environment.runString("list = {'a', 5, 'b', {}, 'c'}; fields = {name = 'n', inner = {x = 1}}");

    lua_getglobal(state, "list");
    std::vector<std::string> texts;
    // Elements that aren't strings are passed over, even the number 5, which Lua could convert.
    // The table stays on the stack, and its length still counts all five.
    luaTableToStringList(state, texts);
    EXPECT_THAT(texts, ElementsAre("a", "b", "c"));
    EXPECT_EQ(lua_gettop(state), 1);
    EXPECT_EQ(LuaStackValue(state, -1).asTable().length(), 5);

    lua_getglobal(state, "fields");
    {
        LuaTableReader reader = LuaStackValue(state, -1).asTable();
        EXPECT_STREQ(reader.field("name").toString(), "n");
        EXPECT_FALSE(reader.field("missing").isString());
        {
            LuaTableReader inner = reader.field("inner").asTable();
            ASSERT_TRUE(inner.next());
            EXPECT_STREQ(inner.key().toString(), "x");
            EXPECT_EQ(inner.value().toNumber(), 1);
            // A number isn't turned into text; converting it in place could confuse the walk if it
            // happened to a key.
            EXPECT_EQ(inner.value().toString(), nullptr);
            EXPECT_FALSE(inner.next());
            // Asking again after the end must stay false instead of starting over.
            EXPECT_FALSE(inner.next());
        }
        EXPECT_STREQ(reader.field("name").toString(), "n");
    }
    // Just the two globals remain; the readers have taken away whatever they put on the stack.
    EXPECT_EQ(lua_gettop(state), 2);
    // No value stands at this index, and the reader made from it acts like an empty table.
    LuaTableReader none = LuaStackValue(state, 99).asTable();
    EXPECT_FALSE(none.next());
    EXPECT_EQ(none.length(), 0);
    const LuaGlobalFunction function(state, "print");
    // The global exists but is a table, so it isn't valid as a function.
    const LuaGlobalFunction missing(state, "list");
    EXPECT_TRUE(function.isValid && !missing.isValid);
    // From here on, looking up an unknown global raises an error. The lookup below runs outside a
    // script, where an uncaught Lua error would end the program, so it must catch the error and
    // report the function as not valid.
    ASSERT_TRUE(environment.runString("setmetatable(_G, {__index = error})"));
    EXPECT_FALSE(LuaGlobalFunction(state, "unknown").isValid);
}

}  // namespace
