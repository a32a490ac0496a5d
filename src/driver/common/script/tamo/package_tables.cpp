#include "foundation/text/text_conversion.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"
#include "script/tamo/driver_tables.h"
#include "script/tamo/packaged_path.h"

namespace {

int getExtensionNames(lua_State* state) {
    pushLuaStringArray(state, luaUpValue<ExtensionInfo>(state)->names());
    return 1;
}

int getExtension(lua_State* state) {
    LuaArguments arguments(state);
    const char* name = arguments.fetch(1).getString(0);
    if (!name)
        return 0;
    LuaTableBuilder builder(state);
    LuaTableBuilder& table = builder.tableNamed(nullptr);
    for (const auto& [key, value] : luaUpValue<ExtensionInfo>(state)->properties(utf8ToWide(name)))
        table.value(wideToUtf8(key).c_str(), wideToUtf8(value));
    table.end();
    return 1;
}

int extractFile(lua_State* state) {
    LuaArguments arguments(state);
    arguments.fetch(1);
    const std::u16string path = unifyPathSeparators(arguments.getText(0), u'\\');
    if (path.empty() || !isSafeRelativePath(path))
        return 0;
    const PackagedPath packaged(path);
    const std::u16string extracted =
        luaUpValue<ModuleEntry>(state)->extract(packaged.folder, packaged.fileName, {});
    return extracted.empty() ? 0 : LuaValueList(state).addString(wideToUtf8(extracted)).push();
}

}  // namespace

void registerExtensionInfoTable(lua_State* state, ExtensionInfo& extensions) {
    LuaTableBuilder(state)
        .tableNamed("Tamo")
        .table("ExtensionInfo", &extensions)
        .function("names", getExtensionNames)
        .function("get", getExtension)
        .end()
        .end();
}

void registerModuleArchiveTable(lua_State* state, ModuleEntry& package) {
    LuaTableBuilder(state)
        .tableNamed("Tamo")
        .table("ModuleArchive", &package)
        .function("extract", extractFile)
        .end()
        .end();
}
