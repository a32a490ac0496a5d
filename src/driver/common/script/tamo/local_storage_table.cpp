#include "foundation/storage/resource_uri.h"
#include "foundation/storage/uri_store.h"
#include "foundation/text/text_conversion.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"
#include "script/tamo/driver_tables.h"

namespace {

// Scripts write a path without its first dot.
std::u16string makeUri(const LuaArguments& arguments, bool hasPath) {
    const std::u16string target = arguments.getText(0);
    return hasPath ? target + u"?path=." + arguments.getText(1) : target;
}

// Null for scripts of plain files.
const std::shared_ptr<LocalStorage>& storageOf(lua_State* state) {
    return *luaUpValue<const std::shared_ptr<LocalStorage>>(state);
}

int getValue(lua_State* state) {
    const std::shared_ptr<LocalStorage>& storage = storageOf(state);
    LuaArguments arguments(state);
    arguments.fetch(0);
    if (!storage || arguments.count() == 0)
        return 0;
    const std::u16string uri = makeUri(arguments, arguments.count() > 1);
    const UriStore store(storage);
    LuaValueList results(state);
    switch (getResourceValueKind(*storage, uri)) {
        case JsonValueKind::Number:
            return results.addNumber(store.getInt(uri)).push();
        case JsonValueKind::String:
            return results.addString(wideToUtf8(store.getString(uri))).push();
        case JsonValueKind::Boolean:
            return results.addBoolean(store.getBool(uri)).push();
        default:
            return 0;
    }
}

bool storeValue(UriStore store, const std::u16string& uri, const LuaArguments& arguments,
                int index) {
    if (!isResourceUri(uri))
        return false;
    switch (arguments.getType(index)) {
        case LUA_TBOOLEAN:
            store.setBool(uri, arguments.getBoolean(index));
            return true;
        case LUA_TNUMBER:
            store.setInt(uri, static_cast<std::int32_t>(luaNumberBits(arguments.getNumber(index))));
            return true;
        case LUA_TSTRING:
            store.setString(uri, arguments.getText(index));
            return true;
        default:
            return false;
    }
}

int setValue(lua_State* state) {
    LuaArguments arguments(state);
    arguments.fetch(0);
    const bool hasPath = arguments.count() > 2;
    const bool stored = storageOf(state) && arguments.count() > 1 &&
                        storeValue(UriStore(storageOf(state)), makeUri(arguments, hasPath),
                                   arguments, hasPath ? 2 : 1);
    return LuaValueList(state).addBoolean(stored).push();
}

int serialize(lua_State* state) {
    const std::shared_ptr<LocalStorage>& storage = storageOf(state);
    LuaArguments arguments(state);
    arguments.fetch(1);
    const ResourceLocation location = getResourceLocation(arguments.getText(0));
    const bool isSaved = storage && !location.scope.empty() && !location.name.empty() &&
                         storage->saveDocument(location.scope, location.name, false);
    return LuaValueList(state).addBoolean(isSaved).push();
}

}  // namespace

void registerLocalStorageTable(lua_State* state, const std::shared_ptr<LocalStorage>& storage) {
    LuaTableBuilder(state)
        .tableNamed("Tamo")
        .table("LocalStorage", const_cast<std::shared_ptr<LocalStorage>*>(&storage))
        .function("get", getValue)
        .function("set", setValue)
        .function("serialize", serialize)
        .end()
        .end();
}
