#include "script/native/native_module.h"

#include "script/native/native_table.h"
#include "script/utility/utility_tables.h"

namespace {

struct Table {
    const char* name;
    void (*registerIn)(lua_State* state);
};
constexpr Table tables[] = {{"Bit", registerBitModule},       {"UTF8", registerUtf8Module},
                            {"Base64", registerBase64Module}, {"Native", registerNativeTable},
                            {"File", registerFileModule},     {"ANSI", registerAnsiModule}};

std::vector<std::string> tableNames() {
    std::vector<std::string> names;
    for (const Table& table : tables)
        names.emplace_back(table.name);
    return names;
}

}  // namespace

NativeModule::NativeModule() : LuaModule(tableNames()) {}

bool NativeModule::open(lua_State* state, const std::string& name) {
    for (const Table& table : tables) {
        if (name == table.name) {
            table.registerIn(state);
            return true;
        }
    }
    return false;
}

std::shared_ptr<NativeModule> createNativeModule() {
    return std::make_shared<NativeModule>();
}
