#include "script/lua/lua_table_builder.h"

#include <algorithm>
#include <exception>

#include "foundation/text/text_conversion.h"

namespace {

// Runs the function that is the second up-value. Its exceptions become script errors; those of the
// engine itself pass.
int callFunction(lua_State* state) {
    const auto function =
        reinterpret_cast<lua_CFunction>(lua_touserdata(state, lua_upvalueindex(2)));
    try {
        return function(state);
    } catch (const std::exception& exception) {
        lua_settop(state, 0);
        lua_pushstring(state, exception.what());
    }
    return lua_error(state);
}

}  // namespace

LuaTableBuilder& LuaTableBuilder::table(const char* name, void* object) {
    child_.reset();
    if (isOpen_) {
        child_ = std::make_unique<LuaTableBuilder>(state_);
        child_->parent_ = this;
        return child_->table(name, object);
    }

    luaL_checkstack(state_, 4, "tables are nested too deep");
    if (name && parent_)
        lua_getfield(state_, -1, name);
    else if (name)
        lua_getglobal(state_, name);
    if (!name || !lua_istable(state_, -1)) {
        if (name)
            lua_pop(state_, 1);
        lua_newtable(state_);
    }
    if (name)
        name_ = name;
    object_ = object;
    isOpen_ = true;
    return *this;
}

// The value is on top of the stack, the table below it.
void LuaTableBuilder::setEntry(const char* name) {
    ++arrayCounter_;
    if (name)
        lua_setfield(state_, -2, name);
    else
        lua_rawseti(state_, -2, arrayCounter_);
}

LuaTableBuilder& LuaTableBuilder::function(const char* name, lua_CFunction function) {
    child_.reset();
    if (function) {
        lua_pushlightuserdata(state_, object_);
        lua_pushlightuserdata(state_, reinterpret_cast<void*>(function));
        lua_pushcclosure(state_, callFunction, 2);
        setEntry(name);
    }
    return *this;
}

LuaTableBuilder& LuaTableBuilder::plainFunction(const char* name, lua_CFunction function) {
    child_.reset();
    if (function) {
        lua_pushcfunction(state_, function);
        setEntry(name);
    }
    return *this;
}

LuaTableBuilder& LuaTableBuilder::value(const char* name, std::string_view text) {
    child_.reset();
    lua_pushlstring(state_, text.data(), text.size());
    setEntry(name);
    return *this;
}

LuaTableBuilder& LuaTableBuilder::boolean(const char* name, bool value) {
    child_.reset();
    lua_pushboolean(state_, value);
    setEntry(name);
    return *this;
}

LuaTableBuilder& LuaTableBuilder::number(const char* name, std::int32_t value) {
    child_.reset();
    lua_pushnumber(state_, value);
    setEntry(name);
    return *this;
}

LuaTableBuilder& LuaTableBuilder::unsignedNumber(const char* name, std::uint32_t value) {
    child_.reset();
    lua_pushnumber(state_, value);
    setEntry(name);
    return *this;
}

LuaTableBuilder& LuaTableBuilder::end() {
    child_.reset();
    const char* name = name_ ? name_->c_str() : nullptr;
    if (parent_)
        parent_->setEntry(name);
    else if (name)
        lua_setglobal(state_, name);
    name_.reset();
    arrayCounter_ = 0;
    return parent_ ? *parent_ : *this;
}

void pushLuaStringArray(lua_State* state, const std::vector<std::string>& texts) {
    lua_createtable(state, static_cast<int>(texts.size()), 0);
    int index = 0;
    for (const std::string& text : texts) {
        lua_pushlstring(state, text.data(), text.size());
        lua_rawseti(state, -2, ++index);
    }
}

void pushLuaStringArray(lua_State* state, const WideStrings& texts) {
    std::vector<std::string> narrow;
    std::ranges::transform(texts, std::back_inserter(narrow), wideToUtf8);
    pushLuaStringArray(state, narrow);
}
