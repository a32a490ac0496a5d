#include <windef.h>

#include <functional>

#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"
#include "script/lua/luabind_table.h"
#include "script/utility/utility_tables.h"

namespace {

// What is no number counts as 0.
template <class Operation>
int foldArguments(lua_State* state, Operation operation) {
    const int count = lua_gettop(state);
    std::uint32_t result = 0;
    for (int index = 1; index <= count; ++index) {
        const bool isNumber = lua_type(state, index) == LUA_TNUMBER;
        const std::uint32_t bits = isNumber ? luaNumberBits(lua_tonumber(state, index)) : 0;
        result = index == 1 ? bits : operation(result, bits);
    }
    lua_pushnumber(state, result);
    return 1;
}

int bitAnd(lua_State* state) {
    return foldArguments(state, std::bit_and<std::uint32_t>());
}

int bitOr(lua_State* state) {
    return foldArguments(state, std::bit_or<std::uint32_t>());
}

std::uint32_t bitXor(std::uint32_t left, std::uint32_t right) {
    return left ^ right;
}

std::uint32_t bitNot(std::uint32_t value) {
    return ~value;
}

std::uint32_t shiftLeft(std::uint32_t value, WORD count) {
    return value << (count % 32);
}

std::uint32_t shiftRight(std::uint32_t value, WORD count) {
    return value >> (count % 32);
}

}  // namespace

void registerBitModule(lua_State* state) {
    LuaTableBuilder(state)
        .tableNamed("Bit")
        .plainFunction("AND", bitAnd)
        .plainFunction("OR", bitOr)
        .end();
    using luabind::def;
    addToLuaTable(state, "Bit", def("XOR", &bitXor), def("NOT", &bitNot), def("LSHIFT", &shiftLeft),
                  def("RSHIFT", &shiftRight));
}
