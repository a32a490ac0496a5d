/*
 * Offers scripts message boxes and the handle of the window they run for. The window is kept per
 * thread: an Owner sets it around a script's run, and both functions read it when called.
 */
#include "window/scripts/script_window_module.h"

#include <luabind/luabind.hpp>

#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"
#include "script/native/memory.h"

// luabind's names would otherwise be taken for those of the system's headers.
#include <windows.h>

#include "window/thread_value.h"

namespace {

ThreadValue<HWND> scriptWindow;

// Window handles are small numbers.
Native::Pointer getScriptWindow() {
    return {static_cast<std::uint32_t>(reinterpret_cast<ULONG_PTR>(HWND{scriptWindow})), 0};
}

// Takes text, title and MessageBox flags, and answers the button's number: with flags 4
// (MB_YESNO), Yes gives 6 and No gives 7.
int alert(lua_State* state) {
    LuaArguments arguments(state);
    arguments.fetch(0);
    const int answer =
        MessageBoxW(scriptWindow, arguments.getText(0).c_str(), arguments.getText(1).c_str(),
                    luaNumberBits(arguments.getNumber(2)));
    return LuaValueList(state).addNumber(answer).push();
}

}  // namespace

// Remembers the former window, so owners nest: when screen A's script starts B's, B's end makes A
// the owner again.
ScriptWindowModule::Owner::Owner(HWND window) : previous_(scriptWindow.exchange(window)) {}

ScriptWindowModule::Owner::~Owner() {
    scriptWindow = previous_;
}

bool ScriptWindowModule::open(lua_State* state, const std::string& name) {
    if (name != names().front())
        return false;
    // luabind converts the returned Native::Pointer for "get"; alert works on the Lua stack itself
    // and is added below.
    luabind::module(state,
                    "Tamo")[luabind::namespace_("Window")[luabind::def("get", getScriptWindow)]];
    LuaTableBuilder(state)
        .tableNamed("Tamo")
        .tableNamed("Window")
        .plainFunction("alert", alert)
        .end()
        .end();
    return true;
}
