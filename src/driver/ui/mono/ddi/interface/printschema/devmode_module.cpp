#include "printschema/field_table.h"
#include "printschema/ticket_modules.h"
#include "script/lua/lua_value_list.h"

namespace {

DevmodeFields& fieldsOf(lua_State* state) {
    return *luaUpValue<DevmodeFields>(state);
}

std::string textAt(const LuaArguments& arguments, int index) {
    const char* text = arguments.getString(index);
    return text ? text : "";
}

int getDevmode(lua_State* state) {
    return pushFieldTable(state, fieldsOf(state).currentFields());
}

int getField(lua_State* state) {
    LuaArguments arguments(state);
    arguments.fetch(0);
    return LuaValueList(state).addString(fieldsOf(state).getField(textAt(arguments, 0))).push();
}

// Scripts are told false in any case.
int setField(lua_State* state) {
    LuaArguments arguments(state);
    if (arguments.fetch(0).count() >= 2)
        fieldsOf(state).setField(textAt(arguments, 0), textAt(arguments, 1));
    return LuaValueList(state).addBoolean(false).push();
}

}  // namespace

bool DevmodeModule::open(lua_State* state, const std::string& name) {
    if (name != "Tamo.Devmode")
        return false;
    LuaTableBuilder(state)
        .tableNamed("Tamo")
        .table("Devmode", &fields_)
        .function("get_devmode", getDevmode)
        .function("get", getField)
        .function("set", setField)
        .end()
        .end();
    return true;
}
