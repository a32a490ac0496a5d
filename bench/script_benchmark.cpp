#include <benchmark/benchmark.h>
#include <lualib.h>
#include <windows.h>

#include "script/lua/lua_env.h"
#include "script/native/native_module.h"

namespace {

constexpr char smallScript[] =
    "local t = {}; for i = 1, 10 do t[i] = 'item' .. i end; answer = table.concat(t, ',')";

void BareLuaState(benchmark::State& state) {
    for (auto _ : state) {
        lua_State* lua = luaL_newstate();
        luaL_openlibs(lua);
        if (luaL_dostring(lua, smallScript) != 0)
            state.SkipWithError("script");
        lua_close(lua);
    }
}
BENCHMARK(BareLuaState);

// As each script of a screen does.
void ScriptEnvironment(benchmark::State& state) {
    const std::string script = "Tamo.require('Native'); " + std::string(smallScript);
    for (auto _ : state) {
        LuaEnv environment(nullptr);
        environment.open();
        LuaEnv::setup(environment, GetModuleHandleW(nullptr), nullptr, nullptr, nullptr, u"");
        if (!environment.runString(state.range(0) ? script : smallScript))
            state.SkipWithError("script");
    }
}
BENCHMARK(ScriptEnvironment)->ArgName("native")->Arg(0)->Arg(1);

}  // namespace

BENCHMARK_MAIN();
