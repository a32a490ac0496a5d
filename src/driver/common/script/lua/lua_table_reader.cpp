#include "script/lua/lua_table_reader.h"

int LuaStackValue::type() const {
    return state_ ? lua_type(state_, index_) : LUA_TNIL;
}

const char* LuaStackValue::toString() const {
    return isString() ? lua_tostring(state_, index_) : nullptr;
}

double LuaStackValue::toNumber() const {
    return isNumber() ? lua_tonumber(state_, index_) : 0;
}

bool LuaStackValue::toBoolean() const {
    return type() == LUA_TBOOLEAN && lua_toboolean(state_, index_);
}

LuaTableReader LuaStackValue::asTable() const {
    if (!isTable())
        return {};
    return {state_, index_};
}

LuaTableReader::LuaTableReader(lua_State* state, int index)
    : state_(state),
      table_(index < 0 && index > LUA_REGISTRYINDEX ? lua_gettop(state) + index + 1 : index),
      top_(lua_gettop(state)) {}

LuaTableReader::~LuaTableReader() {
    // A script error on its way out is the top of the stack.
    if (state_ && std::uncaught_exceptions() == exceptions_)
        lua_settop(state_, top_);
}

bool LuaTableReader::next() {
    if (!state_ || position_ == State::Looking || position_ == State::Done)
        return false;
    luaL_checkstack(state_, 4, "tables are nested too deep");
    if (position_ == State::Fresh)
        lua_pushnil(state_);
    else
        lua_settop(state_, top_ + 1);
    position_ = State::Walking;
    if (lua_next(state_, table_) != 0)
        return true;
    position_ = State::Done;
    return false;
}

LuaStackValue LuaTableReader::field(const char* name) {
    if (!state_)
        return {nullptr, 0};
    if (position_ != State::Walking) {
        lua_settop(state_, top_);
        luaL_checkstack(state_, 4, "tables are nested too deep");
        lua_getfield(state_, table_, name);
        position_ = State::Looking;
    }
    return value();
}

int LuaTableReader::length() const {
    return state_ ? static_cast<int>(lua_objlen(state_, table_)) : 0;
}

LuaGlobalFunction::LuaGlobalFunction(lua_State* state, const char* name) : state(state) {
    // A script may have made reading an unknown global an error, which nothing would catch here.
    lua_pushstring(state, name);
    lua_rawget(state, LUA_GLOBALSINDEX);
    isValid = lua_isfunction(state, -1);
}

void luaTableToStringList(lua_State* state, std::vector<std::string>& list) {
    LuaTableReader reader = LuaStackValue(state, -1).asTable();
    while (reader.next()) {
        if (const char* text = reader.value().toString())
            list.emplace_back(text);
    }
}
