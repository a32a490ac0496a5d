// What the script modules take from scripts and give them back.
#pragma once

#include "devmode/record/devmode_field_set.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"

// Arguments count whatever they are; one that is no text is read as the empty one.
class ScriptTexts {
public:
    explicit ScriptTexts(lua_State* state) : arguments_(state) { arguments_.fetch(0); }
    int count() const { return arguments_.count(); }
    std::string operator[](int index) const {
        const char* text = arguments_.getString(index);
        return text ? text : "";
    }
    bool isText(int index) const { return arguments_.getString(index) != nullptr; }

private:
    LuaArguments arguments_;
};

// The result of a native function: a table of the fields' texts.
inline int pushFieldTable(lua_State* state, const DevmodeFieldSet& fields) {
    LuaTableBuilder builder(state);
    LuaTableBuilder& table = builder.tableNamed(nullptr);
    for (const auto& [name, value] : fields)
        table.value(name.c_str(), value);
    table.end();
    return 1;
}
