#pragma once

#include <luabind/lua_include.hpp>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/system/basic_types.h"

// Registers the nested tables of a module, and makes those that functions return, in one chain:
//
//     LuaTableBuilder(state).tableNamed("Tamo").table("CapsDB", database)
//         .function("get", getValue).end().end();
//
// An existing table of a name is added to. A null name stands for the next array element, and for
// an outermost table that stays on the stack.
class LuaTableBuilder {
public:
    explicit LuaTableBuilder(lua_State* state) : state_(state) {}
    LuaTableBuilder(const LuaTableBuilder&) = delete;
    LuaTableBuilder& operator=(const LuaTableBuilder&) = delete;

    // `object` becomes the up-value of the table's functions; see luaUpValue.
    LuaTableBuilder& table(const char* name, void* object);
    LuaTableBuilder& tableNamed(const char* name) { return table(name, nullptr); }
    LuaTableBuilder& function(const char* name, lua_CFunction function);
    LuaTableBuilder& plainFunction(const char* name, lua_CFunction function);
    LuaTableBuilder& value(const char* name, std::string_view text);
    LuaTableBuilder& boolean(const char* name, bool value);
    LuaTableBuilder& number(const char* name, std::int32_t value);
    LuaTableBuilder& unsignedNumber(const char* name, std::uint32_t value);
    // Closes the table and answers the one around it.
    LuaTableBuilder& end();

private:
    void setEntry(const char* name);

    lua_State* state_;
    std::optional<std::string> name_;
    void* object_ = nullptr;
    bool isOpen_ = false;
    std::unique_ptr<LuaTableBuilder> child_;
    LuaTableBuilder* parent_ = nullptr;
    int arrayCounter_ = 0;
};

// Leave the array on the stack. Wide texts become UTF-8.
void pushLuaStringArray(lua_State* state, const std::vector<std::string>& texts);
void pushLuaStringArray(lua_State* state, const WideStrings& texts);
