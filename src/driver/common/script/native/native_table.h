#pragma once

#include <luabind/lua_include.hpp>

// "Native": memory, structures and the functions of libraries.
void registerNativeTable(lua_State* state);
