#include "script/di/di_lua_loader.h"

#include <algorithm>

#include "foundation/system/scope_guard.h"
#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"
#include "script/di/description_text.h"
#include "script/lua/lua_table_builder.h"
#include "script/lua/lua_table_reader.h"
#include "script/lua/lua_value_list.h"

namespace {

constexpr char moduleName[] = "Tamo.DIContainer";

class TableWalk {
public:
    TableWalk(DIDefinitionSet& definitions, lua_State* state)
        : definitions_(definitions), state_(state) {}

    // Each of these takes the value on top of the stack.
    void walkRoot(const std::u16string& descriptionName) {
        const LuaStackValue component(state_, -1);
        if (!isRecord(component))
            return;
        const auto type = readText("type");
        const std::u16string name = readText("name").value_or(descriptionName);
        if (type)
            definitions_.beginComponent(name, *type);
        else
            definitions_.beginUntypedComponent();
        walkContent();
        definitions_.endComponent();
    }

private:
    static bool isRecord(const LuaStackValue& value) {
        return value.isTable() && value.asTable().length() == 0;
    }

    std::optional<std::u16string> readText(const char* field) {
        LuaTableReader fields = LuaStackValue(state_, -1).asTable();
        const char* text = fields.field(field).toString();
        return text ? std::optional(utf8ToWide(text)) : std::nullopt;
    }

    // A table that contains itself is walked once.
    template <class Walk>
    void once(Walk walk) {
        const void* table = lua_topointer(state_, -1);
        if (std::find(open_.begin(), open_.end(), table) != open_.end())
            return;
        open_.push_back(table);
        walk();
        open_.pop_back();
    }

    void walkContent() {
        once([&] {
            {
                LuaTableReader component = LuaStackValue(state_, -1).asTable();
                if (isRecord(component.field("params")))
                    enterFields();
            }
            LuaTableReader component = LuaStackValue(state_, -1).asTable();
            const LuaStackValue modules = component.field("modules");
            if (!modules.isTable())
                return;
            LuaTableReader elements = modules.asTable();
            if (elements.length() == 0)
                return;
            while (elements.next()) {
                if (elements.key().isNumber())
                    walkModule();
            }
        });
    }

    void walkModule() {
        if (!isRecord({state_, -1}))
            return;
        if (!definitions_.beginModule(readText("name").value_or(u""),
                                      readText("type").value_or(u"")))
            return;
        walkContent();
        definitions_.endModule();
    }

    void enterFields() {
        LuaTableReader fields = LuaStackValue(state_, -1).asTable();
        while (fields.next()) {
            if (const char* name = fields.key().toString())
                enter(utf8ToWide(name));
        }
    }

    void enterElements() {
        LuaTableReader elements = LuaStackValue(state_, -1).asTable();
        while (elements.next()) {
            if (elements.key().isNumber())
                enter(toWideNumber(static_cast<long long>(elements.key().toNumber())));
        }
    }

    void enter(const std::u16string& name) {
        const LuaStackValue value(state_, -1);
        switch (value.type()) {
            case LUA_TBOOLEAN:
                definitions_.addValue(std::make_shared<DI::Boolean>(value.toBoolean()), name);
                break;
            case LUA_TNUMBER:
                definitions_.addValue(std::make_shared<DI::Integer>(static_cast<std::int32_t>(
                                          luaNumberBits(value.toNumber()))),
                                      name);
                break;
            case LUA_TSTRING:
                addDescribedText(definitions_, value.toString(), name);
                break;
            case LUA_TTABLE:
                once([&] {
                    const bool isRecord = value.asTable().length() == 0;
                    definitions_.beginSet(isRecord ? u"DI::Set::Hash" : u"DI::Set::Array", name);
                    if (isRecord)
                        enterFields();
                    else
                        enterElements();
                    definitions_.endSet();
                });
                break;
            default:
                break;
        }
    }

    DIDefinitionSet& definitions_;
    lua_State* state_;
    std::vector<const void*> open_;
};

}  // namespace

class DILuaLoader::Module final : public LuaModule {
public:
    explicit Module(DILuaLoader* loader) : LuaModule({moduleName}), loader_(loader) {}

    bool open(lua_State* state, const std::string& name) override {
        if (name != moduleName)
            return false;
        LuaTableBuilder(state)
            .tableNamed("Tamo")
            .table("DIContainer", loader_)
            .function("setup",
                      [](lua_State* state) {
                          luaUpValue<DILuaLoader>(state)->setup(state);
                          return 0;
                      })
            .end()
            .end();
        return true;
    }

private:
    DILuaLoader* loader_;
};

void DILuaLoader::setup(lua_State* state) {
    if (!definitions_ || lua_gettop(state) == 0)
        return;
    // A script may go on after a table that raised an error.
    definitions_->dropOpenComponent();
    TableWalk(*definitions_, state).walkRoot(descriptionName_);
}

void DILuaLoader::prepare() {
    if (prepared_)
        return;
    prepared_ = true;
    environment_.open();
    LuaEnv::setup(environment_, module_, printer_, lock_, settings_, u"");
    environment_.addModule(std::make_shared<Module>(this));
}

template <class Run>
bool DILuaLoader::run(DIDefinitionSet& definitions, const std::u16string& descriptionName,
                      Run run) {
    prepare();
    definitions_ = &definitions;
    descriptionName_ = descriptionName;
    const ScopeGuard finished([this] {
        definitions_ = nullptr;
        descriptionName_.clear();
    });
    return run();
}

bool DILuaLoader::load(DIDefinitionSet& definitions, const std::u16string& folder,
                       const std::u16string& descriptionName) {
    const bool loaded = run(definitions, descriptionName, [&] {
        return environment_.requireModule(folder, descriptionName + u".dil");
    });
    if (!loaded)
        environment_.showErrors(nullptr);
    return loaded;
}

bool DILuaLoader::loadText(DIDefinitionSet& definitions, const std::u16string& descriptionName,
                           std::string_view text) {
    const bool loaded = run(definitions, descriptionName,
                            [&] { return environment_.runString(std::string(text)); });
    if (!loaded)
        environment_.showErrors(nullptr, descriptionName + u" :\n");
    return loaded;
}
