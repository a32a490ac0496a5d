#include "script/tamo/caps_db_module.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/lang_db_if.h"
#include "foundation/capabilities/paper_db_if.h"
#include "foundation/system/checked_allocation.h"
#include "foundation/text/text_conversion.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_value_list.h"
#include "script/tamo/item_detail_table.h"

namespace {

// The last arguments of a call, as wide texts.
class TextArguments {
public:
    TextArguments(lua_State* state, int count) {
        LuaArguments arguments(state);
        arguments.fetch(count);
        for (int index = 0; index < count; ++index) {
            isComplete_ = isComplete_ && arguments.getString(index);
            texts_.push_back(arguments.getText(index));
        }
    }
    // Whether all are there, and texts.
    explicit operator bool() const { return isComplete_; }
    const std::u16string& operator[](int index) const { return texts_[index]; }

private:
    WideStrings texts_;
    bool isComplete_ = true;
};

int pushText(lua_State* state, const WCHAR* text) {
    return text ? LuaValueList(state).addString(wideToUtf8(text)).push() : 0;
}

int pushTexts(lua_State* state, const WideStrings& texts) {
    pushLuaStringArray(state, texts);
    return 1;
}

int pushNames(lua_State* state, const CDB_Name_S* name) {
    WideStrings names;
    for (; name; name = name->next)
        names.emplace_back(name->name ? name->name : u"");
    return pushTexts(state, names);
}

int getFeatures(lua_State* state) {
    return pushNames(state, luaUpValue<CapsDBIF>(state)->GetFeatureNameList());
}

int getOptions(lua_State* state) {
    return pushNames(state, luaUpValue<CapsDBIF>(state)->GetOptionNameList());
}

int getDetail(lua_State* state) {
    const TextArguments arguments(state, 1);
    const CapsItem item =
        arguments ? getCapsItem(luaUpValue<CapsDBIF>(state), arguments[0].c_str()) : nullptr;
    if (!item)
        return 0;
    pushItemDetail(state, *item);
    return 1;
}

int getValue(lua_State* state) {
    const TextArguments arguments(state, 1);
    if (!arguments)
        return 0;
    const auto value = findItemCurrentValue(luaUpValue<CapsDBIF>(state), arguments[0].c_str());
    return value ? pushText(state, value->c_str()) : 0;
}

int setValue(lua_State* state) {
    const TextArguments arguments(state, 2);
    const bool isSet = arguments && luaUpValue<CapsDBIF>(state)->SetItemCurrentValue(
                                        arguments[0].c_str(), arguments[1].c_str(), 0);
    return LuaValueList(state).addBoolean(isSet).push();
}

int setValues(lua_State* state) {
    const TextArguments arguments(state, 1);
    if (arguments)
        luaUpValue<CapsDBIF>(state)->SetMultiItemCurrentValue(arguments[0].c_str());
    return LuaValueList(state).addBoolean(bool(arguments)).push();
}

int getModelName(lua_State* state) {
    return pushText(state, luaUpValue<CapsDBIF>(state)->GetModelName());
}

int getDataItems(lua_State* state) {
    const TextArguments arguments(state, 1);
    auto* capsDB = luaUpValue<CapsDBIF>(state);
    const std::unique_ptr<CDB_DataItem_S, CapsRelease> items(
        arguments ? capsDB->GetDataItemList(arguments[0].c_str()) : nullptr, CapsRelease{capsDB});
    WideStrings values;
    for (const CDB_DataItem_S* item = items.get(); item; item = item->next)
        values.emplace_back(item->value ? item->value : u"");
    return pushTexts(state, values);
}

int getElements(lua_State* state) {
    const TextArguments arguments(state, 1);
    const CapsItem item =
        arguments ? getCapsItem(luaUpValue<CapsDBIF>(state), arguments[0].c_str()) : nullptr;
    return pushTexts(state, getPickOneElementNames(item.get(), false));
}

int getLanguage(lua_State* state) {
    const WCHAR* language = luaUpValue<LangDBIF>(state)->getLanguage();
    return pushText(state, language ? language : u"");
}

int getWording(lua_State* state) {
    const TextArguments arguments(state, 1);
    if (!arguments)
        return 0;
    const WCHAR* wording = luaUpValue<LangDBIF>(state)->getWording(arguments[0].c_str(), 0);
    return pushText(state, wording ? wording : u"");
}

int getElementWording(lua_State* state) {
    const TextArguments arguments(state, 2);
    if (!arguments)
        return 0;
    const WCHAR* wording = luaUpValue<LangDBIF>(state)->getElementWording(arguments[0].c_str(),
                                                                          arguments[1].c_str(), 0);
    return pushText(state, wording ? wording : u"");
}

int getSelector(lua_State* state) {
    return pushText(state, luaUpValue<PaperDB>(state)->getSelector());
}

PaperUnit paperUnit(std::string_view name) {
    return name == "inch"    ? PaperUnit::Inch
           : name == "point" ? PaperUnit::Point
           : name == "pixel" ? PaperUnit::Pixel
                             : PaperUnit::Millimetre;
}

WORD getResolution(const LuaArguments& arguments, int index) {
    return index < arguments.count() ? static_cast<WORD>(luaNumberBits(arguments.getNumber(index)))
                                     : sameResolution;
}

int getPaper(lua_State* state) {
    LuaArguments arguments(state);
    arguments.fetch(0);
    const char* table = arguments.getString(0);
    const char* paper = arguments.getString(1);
    const char* unitName = arguments.getString(2);
    if (!table || !paper || !unitName)
        return 0;

    const std::u16string wideTable = utf8ToWide(table);
    const std::u16string widePaper = utf8ToWide(paper);
    const auto ask = [&](auto operation, PaperExtent& extent) {
        return (luaUpValue<PaperDB>(state)->*operation)(
            extent, wideTable.c_str(), widePaper.c_str(), paperUnit(unitName),
            getResolution(arguments, 3), getResolution(arguments, 4));
    };
    PaperExtent size;
    PaperExtent area;
    PaperExtent margins;
    if (!ask(&PaperDB::getPaperSize, size) || !ask(&PaperDB::getPrintableArea, area) ||
        !ask(&PaperDB::getMargins, margins))
        return 0;
    LuaTableBuilder(state)
        .tableNamed(nullptr)
        .number("width", size.width)
        .number("height", size.length)
        .number("page_width", area.width)
        .number("page_height", area.length)
        .number("offset_x", margins.width)
        .number("offset_y", margins.length)
        .end();
    return 1;
}

}  // namespace

CapsDBModule::CapsDBModule(MetaDataIF* settings)
    : LuaModule({"Tamo.CapsDB", "Tamo.LangDB", "Tamo.PaperDB"}), settings_(settings) {}

std::shared_ptr<CapsDBModule> CapsDBModule::create(MetaDataIF* settings) {
    return makeSharedChecked(makeUniqueChecked<CapsDBModule>("", settings));
}

bool CapsDBModule::open(lua_State* state, const std::string& name) {
    LuaTableBuilder builder(state);
    if (name == "Tamo.CapsDB") {
        CapsDBIF* capsDB = settings_->getCapsDB();
        if (!capsDB)
            return false;
        builder.tableNamed("Tamo")
            .table("CapsDB", capsDB)
            .function("features", getFeatures)
            .function("options", getOptions)
            .function("get_detail", getDetail)
            .function("get", getValue)
            .function("set", setValue)
            .function("set_multi", setValues)
            .function("model_name", getModelName)
            .function("get_data_item_list", getDataItems)
            .function("get_pickone_element_list", getElements)
            .end()
            .end();
    } else if (name == "Tamo.LangDB") {
        LangDBIF* langDB = settings_->getLangDB();
        if (!langDB)
            return false;
        builder.tableNamed("Tamo")
            .table("LangDB", langDB)
            .function("language", getLanguage)
            .function("get", getWording)
            .function("get_elementwording", getElementWording)
            .end()
            .end();
    } else if (name == "Tamo.PaperDB") {
        PaperDB* paperDB = settings_->getPaperDB();
        if (!paperDB)
            return false;
        builder.tableNamed("Tamo")
            .table("PaperDB", paperDB)
            .function("selector", getSelector)
            .function("get", getPaper)
            .end()
            .end();
    } else {
        return false;
    }
    return true;
}
