#pragma once

#include <luabind/luabind.hpp>

// Adds functions and classes, as luabind describes them, to a global table, which is made when it
// isn't there.
template <class... Entries>
void addToLuaTable(lua_State* state, const char* table, Entries... entries) {
    luabind::module(state, table)[(entries, ...)];
}
