#include "script/tamo/item_detail_table.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/secret_features.h"
#include "foundation/capabilities/table_values.h"
#include "foundation/text/text_conversion.h"
#include "script/lua/lua_table_builder.h"

namespace {

std::string narrow(const WCHAR* text) {
    return text ? wideToUtf8(text) : std::string();
}

void addOptions(LuaTableBuilder& detail, const CDB_PickOneElement_S* option) {
    LuaTableBuilder& elements = detail.tableNamed("elements");
    for (; option && option->name; option = option->next) {
        elements.tableNamed(narrow(option->name).c_str())
            .boolean("enabled", !option->constrained)
            .boolean("locked", option->locked)
            .end();
    }
    elements.end();
}

void addColumns(LuaTableBuilder& detail, const WCHAR* text) {
    LuaTableBuilder& columns = detail.tableNamed("columns");
    for (const std::u16string& column : parseTableRow(text ? text : u""))
        columns.value(nullptr, wideToUtf8(column));
    columns.end();
}

void addKindData(LuaTableBuilder& detail, const CDB_Item_S& item) {
    if (isItemKind(item.kind, u"pickone"))
        return addOptions(detail, static_cast<const CDB_PickOneElement_S*>(item.kindData));
    if (!item.kindData)
        return;
    if (isItemKind(item.kind, u"range")) {
        const auto& range = *static_cast<const CDB_RangeInfo_S*>(item.kindData);
        detail.number("min", range.minimum)
            .number("max", range.maximum)
            .unsignedNumber("decimalnum", static_cast<DWORD>(range.magnification));
    } else if (isItemKind(item.kind, u"string")) {
        const auto& string = *static_cast<const CDB_StringInfo_S*>(item.kindData);
        detail.unsignedNumber("min", static_cast<DWORD>(string.minimumLength))
            .unsignedNumber("max", static_cast<DWORD>(string.maximumLength))
            .value("chartype", narrow(string.characterType));
    } else if (isItemKind(item.kind, u"table")) {
        const auto& table = *static_cast<const CDB_TableInfo_S*>(item.kindData);
        detail.unsignedNumber("min", table.minimumRows).unsignedNumber("max", table.maximumRows);
        addColumns(detail, table.columns);
    }
}

}  // namespace

void pushItemDetail(lua_State* state, const CDB_Item_S& item) {
    const Secrecy secrecy = secrecyOf(item.name ? item.name : u"");
    LuaTableBuilder builder(state);
    LuaTableBuilder& detail = builder.tableNamed(nullptr);
    detail.value("current", narrow(item.currentValue))
        .value("default", narrow(item.resetValue))
        .value("type", narrow(item.kind))
        .boolean("enabled", !item.constrained)
        .boolean("visible", !item.hidden)
        .boolean("locked", item.fixed)
        .boolean("secret", secrecy >= Secrecy::Code)
        .boolean("masked", secrecy == Secrecy::Password);
    addKindData(detail, item);
    detail.end();
}
