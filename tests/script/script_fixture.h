#pragma once

#include <gmock/gmock.h>

#include "foundation/text/text_conversion.h"
#include "script/lua/lua_env.h"
#include "support/platform_test.h"
#include "support/test_package.h"

// An expression and what it comes to, as text.
struct ScriptCase {
    std::string expression;
    std::string answer;
};

class ScriptTest : public PlatformTest {
protected:
    static std::shared_ptr<LocalStorage> makeStorage(const std::vector<TestPackageEntry>& entries) {
        return LocalStorage::create(u"Driver", u"printer:1",
                                    writeTestPackage("package.cfz", entries), {}, u"cfz");
    }

    // Nothing of a run may stay on the script's stack.
    static std::string run(LuaEnv& environment, const std::string& script) {
        lua_State* state = environment.state();
        if (!environment.runString(script))
            return wideToUtf8(environment.errorText());
        lua_getglobal(state, "answer");
        const std::string answer = lua_isnil(state, -1) ? "nil" : lua_tostring(state, -1);
        lua_pop(state, 1);
        lua_pushnil(state);
        lua_setglobal(state, "answer");
        EXPECT_EQ(lua_gettop(state), 0);
        return answer;
    }
    static std::string evaluate(LuaEnv& environment, const std::string& expression) {
        return run(environment, "answer = tostring((" + expression + "))");
    }
    static void check(LuaEnv& environment, const std::vector<ScriptCase>& cases) {
        for (const ScriptCase& each : cases)
            EXPECT_EQ(evaluate(environment, each.expression), each.answer) << each.expression;
    }
};
