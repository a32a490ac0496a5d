#include "script/lua/lua_value_list.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/text_conversion.h"

namespace {

LuaValue readValue(lua_State* state, int index) {
    switch (lua_type(state, index)) {
        case LUA_TBOOLEAN:
            return lua_toboolean(state, index) != 0;
        case LUA_TLIGHTUSERDATA:
            return lua_touserdata(state, index);
        case LUA_TNUMBER:
            return lua_tonumber(state, index);
        case LUA_TSTRING: {
            std::size_t length = 0;
            const char* text = lua_tolstring(state, index, &length);
            return std::string(text, length);
        }
        default:
            return {};
    }
}

void pushValue(lua_State* state, const LuaValue& value) {
    if (const auto* boolean = std::get_if<bool>(&value))
        lua_pushboolean(state, *boolean);
    else if (const auto* pointer = std::get_if<void*>(&value))
        lua_pushlightuserdata(state, *pointer);
    else if (const auto* number = std::get_if<double>(&value))
        lua_pushnumber(state, *number);
    else if (const auto* text = std::get_if<std::string>(&value))
        lua_pushlstring(state, text->data(), text->size());
    else
        lua_pushnil(state);
}

}  // namespace

void LuaValueList::add(LuaValue value) {
    if (count_ < capacity)
        values_[count_++] = std::move(value);
}

LuaValueList& LuaValueList::addNil() {
    add({});
    return *this;
}

LuaValueList& LuaValueList::addBoolean(bool value) {
    add(value);
    return *this;
}

LuaValueList& LuaValueList::addPointer(void* value) {
    add(value);
    return *this;
}

LuaValueList& LuaValueList::addNumber(double value) {
    add(value);
    return *this;
}

LuaValueList& LuaValueList::addString(std::string_view value) {
    add(std::string(value));
    return *this;
}

const LuaValue* LuaValueList::find(int index) const {
    return index >= 0 && index < count_ ? &values_[index] : nullptr;
}

int LuaValueList::getType(int index) const {
    const LuaValue* value = find(index);
    return value ? static_cast<int>(value->index()) : LUA_TNIL;
}

bool LuaValueList::getBoolean(int index) const {
    const auto* value = std::get_if<bool>(find(index));
    return value && *value;
}

void* LuaValueList::getPointer(int index) const {
    auto* const* value = std::get_if<void*>(find(index));
    return value ? *value : nullptr;
}

double LuaValueList::getNumber(int index) const {
    const auto* value = std::get_if<double>(find(index));
    return value ? *value : 0;
}

const char* LuaValueList::getString(int index) const {
    const auto* value = std::get_if<std::string>(find(index));
    return value ? value->c_str() : nullptr;
}

std::u16string LuaValueList::getText(int index) const {
    const auto* value = std::get_if<std::string>(find(index));
    return value ? utf8ToWide(value->c_str()) : std::u16string();
}

void LuaValueList::clear() {
    std::fill_n(values_.begin(), count_, LuaValue());
    count_ = 0;
}

int LuaValueList::push() const {
    luaL_checkstack(state_, count_, "too many results");
    for (int index = 0; index < count_; ++index)
        pushValue(state_, values_[index]);
    return count_;
}

LuaArguments& LuaArguments::fetch(int count) {
    if (source_ == Source::UpValues) {
        for (int index = 1; index <= count; ++index)
            add(readValue(state_, lua_upvalueindex(index)));
        return *this;
    }
    const int available = lua_gettop(state_);
    if (count == 0 || count > available)
        count = available;
    for (int index = -count; index < 0; ++index)
        add(readValue(state_, index));
    lua_pop(state_, count);
    return *this;
}

std::uint32_t luaNumberBits(double number) {
    const double whole = std::trunc(number);
    if (!(std::abs(whole) < 0x1p63))
        return 0;
    return static_cast<std::uint32_t>(static_cast<std::int64_t>(whole));
}
