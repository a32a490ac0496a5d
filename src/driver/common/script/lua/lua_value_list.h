// The arguments and results of native functions that scripts call.
#pragma once

#include <luabind/lua_include.hpp>

#include <array>
#include <string>
#include <string_view>
#include <variant>

// In the order of the engine's type numbers. Whatever else a script passes arrives as nil.
using LuaValue = std::variant<std::monostate, bool, void*, double, std::string>;

class LuaValueList {
public:
    static constexpr int capacity = 20;

    explicit LuaValueList(lua_State* state) : state_(state) {}

    // Values beyond the capacity are left out.
    LuaValueList& addNil();
    LuaValueList& addBoolean(bool value);
    LuaValueList& addPointer(void* value);
    LuaValueList& addNumber(double value);
    LuaValueList& addString(std::string_view value);

    int count() const { return count_; }
    // 0 nil, 1 boolean, 2 pointer, 3 number, 4 string; 0 outside the list, too.
    int getType(int index) const;
    bool getBoolean(int index) const;
    void* getPointer(int index) const;
    // 0 for anything but a number.
    double getNumber(int index) const;
    // Null for anything but a string: numbers are never taken for one.
    const char* getString(int index) const;
    // The string, from UTF-8; empty for anything else.
    std::u16string getText(int index) const;

    void clear();
    // Answers their number, which is what a native function returns for its results.
    int push() const;

protected:
    void add(LuaValue value);
    const LuaValue* find(int index) const;

    std::array<LuaValue, capacity> values_;
    int count_ = 0;
    lua_State* state_;
};

class LuaArguments : public LuaValueList {
public:
    enum class Source { Stack, UpValues };

    explicit LuaArguments(lua_State* state, Source source = Source::Stack)
        : LuaValueList(state), source_(source) {}

    // From the stack, the last `count` arguments, which it takes away; 0 stands for all.
    LuaArguments& fetch(int count);

private:
    Source source_;
};

// The object that a function's table was registered with.
template <class Object>
Object* luaUpValue(lua_State* state) {
    return static_cast<Object*>(lua_touserdata(state, lua_upvalueindex(1)));
}

// The low 32 bits of the number, cut toward zero; 0 for what no 64-bit number holds.
std::uint32_t luaNumberBits(double number);
