/*
 * Times one small Lua script in two surroundings: a bare state with the standard libraries, and
 * the program's own environment, with or without loading its modules. Both are built and torn down
 * in every round, so the ratio that main states covers setting up as well as running.
 */
#include <benchmark/benchmark.h>
#include <lualib.h>
#include <windows.h>

#include "script/lua/lua_env.h"
#include "script/native/native_module.h"
#include "timing_reporter.h"

namespace {

// Leaves its result in a global, the text from item1 to item10 joined by commas.
constexpr char smallScript[] =
    "local t = {}; for i = 1, 10 do t[i] = 'item' .. i end; answer = table.concat(t, ',')";

void BareLuaState(benchmark::State& state) {
    for (auto _ : state) {
        lua_State* lua = luaL_newstate();
        luaL_openlibs(lua);
        // Not zero if the script fails to compile or to run.
        if (luaL_dostring(lua, smallScript) != 0)
            state.SkipWithError("script");
        lua_close(lua);
    }
}
BENCHMARK(BareLuaState);

// As each script of a screen does. The argument tells whether the script uses every module.
void ScriptEnvironment(benchmark::State& state) {
    const std::string requireAll =
        "for _, name in ipairs{'Native', 'Base64', 'Bit', 'UTF8', 'File', 'ANSI', "
        "'Tamo.LocalStorage', 'Tamo.ExtensionInfo', 'Tamo.ModuleArchive'} do "
        "Tamo.require(name) end ";
    // With 0 the small script runs alone. The space that ends the other part keeps its last word
    // apart from the first word here.
    const std::string script = (state.range(0) ? requireAll : "") + smallScript;
    for (auto _ : state) {
        LuaEnv environment(nullptr);
        environment.open();
        // Comes after open and before the script, which can rely on Tamo.require from here on.
        LuaEnv::setup(environment, GetModuleHandleW(nullptr), nullptr, nullptr, nullptr, u"");
        if (!environment.runString(script))
            state.SkipWithError("script");
    }
}
// The argument's name becomes part of the benchmark's name, and main looks for uses_all:1.
BENCHMARK(ScriptEnvironment)->ArgName("uses_all")->Arg(0)->Arg(1);

}  // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    TimingReporter times;
    benchmark::RunSpecifiedBenchmarks(&times);
    times.compare("a script in an environment with all modules / in a bare Lua state",
                  "ScriptEnvironment/uses_all:1", "BareLuaState", 10);
    return times.exitStatus();
}
