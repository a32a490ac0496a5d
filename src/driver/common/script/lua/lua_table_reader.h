// Values and tables that scripts hand back.
#pragma once

#include <luabind/lua_include.hpp>

#include <exception>
#include <string>
#include <vector>

class LuaTableReader;

// A value on the stack; good until the stack changes below it.
class LuaStackValue {
public:
    LuaStackValue(lua_State* state, int index) : state_(state), index_(index) {}

    int type() const;
    bool isString() const { return type() == LUA_TSTRING; }
    bool isNumber() const { return type() == LUA_TNUMBER; }
    bool isTable() const { return type() == LUA_TTABLE; }
    // Null for anything but a string: numbers are never taken for one.
    const char* toString() const;
    double toNumber() const;
    // True only for the boolean.
    bool toBoolean() const;
    // Only for the value on top of the stack; any other than a table reads as an empty one.
    LuaTableReader asTable() const;

private:
    lua_State* state_;
    int index_;
};

// Walks a table, or looks up its fields; one reader does one of the two. What it keeps on the stack
// goes with it, so readers end in the reverse order of their making.
class LuaTableReader {
public:
    LuaTableReader() = default;
    LuaTableReader(lua_State* state, int index);
    ~LuaTableReader();
    LuaTableReader(const LuaTableReader&) = delete;
    LuaTableReader& operator=(const LuaTableReader&) = delete;

    bool next();
    LuaStackValue key() const { return {state_, -2}; }
    LuaStackValue value() const { return {state_, -1}; }
    // During a walk, the current value.
    LuaStackValue field(const char* name);
    int length() const;

private:
    lua_State* state_ = nullptr;
    int table_ = 0;
    int top_ = 0;
    int exceptions_ = std::uncaught_exceptions();
    enum class State { Fresh, Walking, Looking, Done } position_ = State::Fresh;
};

// A global function of a script, on the stack for the caller to push its arguments and call it in
// protected mode.
struct LuaGlobalFunction {
    LuaGlobalFunction(lua_State* state, const char* name);

    lua_State* state;
    bool isValid;
    int argumentCount = 0;
};

// Appends the strings of the table on top of the stack; it stays there.
void luaTableToStringList(lua_State* state, std::vector<std::string>& list);
