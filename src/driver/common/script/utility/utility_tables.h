// Small tables of functions that scripts can require.
#pragma once

#include <luabind/lua_include.hpp>

void registerBase64Module(lua_State* state);
// Operations on the low 32 bits of numbers.
void registerBitModule(lua_State* state);
// Between UTF-8 and code pages.
void registerUtf8Module(lua_State* state);
void registerFileModule(lua_State* state);
void registerAnsiModule(lua_State* state);
