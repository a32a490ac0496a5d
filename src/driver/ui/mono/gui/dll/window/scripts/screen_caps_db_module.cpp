/*
 * Gives a screen's Lua scripts a "Tamo.CapsDB" table that reads and changes features through the
 * screen's Application. Each function finds its module through the Lua upvalue, and answers
 * without a value, or with false, when the Application was already gone as the module was made.
 * Reads and single writes first pass the list of private names, which is read once in the
 * constructor. Writes that go through also tell the page that it changed, as an input by the user
 * would.
 */
#include "window/scripts/screen_caps_db_module.h"

#include "foundation/text/text_conversion.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_table_reader.h"
#include "script/lua/lua_value_list.h"
#include "script/tamo/item_detail_table.h"
#include "window/application.h"
#include "window/private_features.h"
#include "window/screen.h"
#include "window/screen_context.h"

namespace {

// The upvalue is the module that open hands to the table builder, so the module has to outlive the
// Lua state's use of these functions.
const ScreenCapsDBModule& moduleOf(lua_State* state) {
    return *luaUpValue<ScreenCapsDBModule>(state);
}

// The list comes by value, so that erasing leaves the Application's own names alone. The script
// gets an array even when all names were private.
int pushPublicNames(lua_State* state, WideStrings names) {
    std::erase_if(names,
                  [&](const std::u16string& name) { return moduleOf(state).isPrivate(name); });
    pushLuaStringArray(state, names);
    return 1;
}

int getFeatures(lua_State* state) {
    Application* application = moduleOf(state).application();
    // Returning 0 tells Lua that there are no results, which a script reads as nil; an empty array
    // would mean that there are no features.
    return application ? pushPublicNames(state, application->getFeatureNames()) : 0;
}

int getOptions(lua_State* state) {
    Application* application = moduleOf(state).application();
    return application ? pushPublicNames(state, application->getOptionNames()) : 0;
}

// The item that the call's only argument names.
const CDB_Item_S* findItem(lua_State* state) {
    LuaArguments arguments(state);
    const char* text = arguments.fetch(1).getString(0);
    const std::u16string name = text ? utf8ToWide(text) : u"";
    Application* application = moduleOf(state).application();
    // A private name ends in null just like an unknown one, so a script can't tell the two apart.
    return application && text && !moduleOf(state).isPrivate(name) ? application->getItem(name)
                                                                   : nullptr;
}

int getDetail(lua_State* state) {
    const CDB_Item_S* item = findItem(state);
    if (!item)
        return 0;
    pushItemDetail(state, *item);
    return 1;
}

int getValue(lua_State* state) {
    const CDB_Item_S* item = findItem(state);
    // An item without a current value gives nil, not an empty string.
    if (!item || !item->currentValue)
        return 0;
    return LuaValueList(state).addString(wideToUtf8(item->currentValue)).push();
}

// Answers false for a private name before anything is notified or set.
bool changeValue(const ScreenCapsDBModule& module, const std::u16string& name,
                 const std::u16string& value) {
    Application* application = module.application();
    if (!application || module.isPrivate(name))
        return false;
    const CDB_Item_S* item = application->getItem(name);
    // An unknown name gives a null item, which counts as no text here; setValue then decides about
    // it.
    const bool isText = item && isItemKind(item->kind, u"string");
    application->notifyChanged(name, isText);
    if (!application->setValue(name, value, true))
        return false;
    // Comes last, so that a refused value doesn't enable the Apply button.
    notifyPageChanged(module.window());
    return true;
}

int setValue(lua_State* state) {
    LuaArguments arguments(state);
    arguments.fetch(2);
    const char* name = arguments.getString(0);
    const char* value = arguments.getString(1);
    // Both texts must be there before they are converted; a missing one makes the call answer
    // false.
    const bool isSet =
        name && value && changeValue(moduleOf(state), utf8ToWide(name), utf8ToWide(value));
    return LuaValueList(state).addBoolean(isSet).push();
}

int setValues(lua_State* state) {
    Application* application = moduleOf(state).application();
    if (application) {
        Application::Values values;
        // Anything but a table leaves the map empty; the update and the page's notice follow all
        // the same.
        if (lua_istable(state, 1)) {
            LuaTableReader table(state, 1);
            while (table.next()) {
                const char* name = table.key().toString();
                const char* value = table.value().toString();
                if (name && value)
                    values.emplace(utf8ToWide(name), utf8ToWide(value));
            }
        }
        application->setValues(values, false);
        application->update(true, false);
        notifyPageChanged(moduleOf(state).window());
    }
    // Tells whether there was an Application, not whether each value was taken.
    return LuaValueList(state).addBoolean(application != nullptr).push();
}

int getModelName(lua_State* state) {
    Application* application = moduleOf(state).application();
    if (!application)
        return 0;
    return LuaValueList(state).addString(wideToUtf8(application->getModelName())).push();
}

}  // namespace

ScreenCapsDBModule::ScreenCapsDBModule(const ScreenContext& screen)
    : CapsDBModule(screen.getMetaData()),
      application_(screen.getApplication()),
      window_(screen.getWindow()) {
    // Without a local storage the set stays empty, and no name is private.
    if (const std::shared_ptr<LocalStorage> storage = screen.getLocalStorage()) {
        const WideStrings names = getPrivateFeatures(*storage);
        privateNames_.insert(names.begin(), names.end());
    }
}

bool ScreenCapsDBModule::open(lua_State* state, const std::string& name) {
    // Just this one name is replaced; the base class answers for the others.
    if (name != "Tamo.CapsDB")
        return CapsDBModule::open(state, name);
    LuaTableBuilder(state)
        .tableNamed("Tamo")
        .table("CapsDB", this)
        .function("features", getFeatures)
        .function("options", getOptions)
        .function("get_detail", getDetail)
        .function("get", getValue)
        .function("set", setValue)
        .function("set_multi", setValues)
        .function("model_name", getModelName)
        .end()
        .end();
    return true;
}
