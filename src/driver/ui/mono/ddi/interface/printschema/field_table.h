#pragma once

#include "devmode/record/devmode_field_set.h"
#include "script/lua/lua_table_builder.h"

// The result of a native function: a table of the fields' texts.
inline int pushFieldTable(lua_State* state, const DevmodeFieldSet& fields) {
    LuaTableBuilder builder(state);
    LuaTableBuilder& table = builder.tableNamed(nullptr);
    for (const auto& [name, value] : fields)
        table.value(name.c_str(), value);
    table.end();
    return 1;
}
