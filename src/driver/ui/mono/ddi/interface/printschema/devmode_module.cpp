#include "printschema/script_texts.h"
#include "printschema/ticket_modules.h"

namespace {

DevmodeFields& fieldsOf(lua_State* state) {
    return *luaUpValue<DevmodeFields>(state);
}

int getDevmode(lua_State* state) {
    return pushFieldTable(state, fieldsOf(state).currentFields());
}

int getField(lua_State* state) {
    const ScriptTexts texts(state);
    return LuaValueList(state).addString(fieldsOf(state).getField(texts[0])).push();
}

// Scripts are told false in any case.
int setField(lua_State* state) {
    const ScriptTexts texts(state);
    if (texts.count() >= 2)
        fieldsOf(state).setField(texts[0], texts[1]);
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
