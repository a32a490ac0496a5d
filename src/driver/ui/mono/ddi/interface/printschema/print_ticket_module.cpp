#include <cstring>

#include "foundation/text/base64.h"
#include "printschema/script_texts.h"
#include "printschema/ticket_modules.h"

namespace {

TicketHandler& ticketOf(lua_State* state) {
    return *luaUpValue<TicketHandler>(state);
}

int answer(lua_State* state, bool value) {
    return LuaValueList(state).addBoolean(value).push();
}

int answer(lua_State* state, const std::string& text) {
    return LuaValueList(state).addString(text).push();
}

int answer(lua_State* state, const std::vector<std::string>& list) {
    pushLuaStringArray(state, list);
    return 1;
}

int answerNil(lua_State* state) {
    return LuaValueList(state).addNil().push();
}

// One operation of the handler with texts, given exactly as many as it takes. Otherwise the answer
// is nil, false or an empty table.
template <auto Operation>
struct Bridge;
template <class Result, class... Arguments, Result (TicketHandler::*Operation)(Arguments...) const>
struct Bridge<Operation> {
    static int call(lua_State* state) {
        const ScriptTexts texts(state);
        if (texts.count() == sizeof...(Arguments))
            return invoke(state, texts, std::index_sequence_for<Arguments...>());
        if constexpr (std::is_same_v<Result, std::string>)
            return answerNil(state);
        else
            return answer(state, Result());
    }

private:
    template <std::size_t... Index>
    static int invoke(lua_State* state, const ScriptTexts& texts, std::index_sequence<Index...>) {
        return answer(state, (ticketOf(state).*Operation)(texts[Index]...));
    }
};
template <class... Arguments, bool (TicketHandler::*Operation)(Arguments...)>
struct Bridge<Operation> {
    static int call(lua_State* state) {
        const ScriptTexts texts(state);
        return answer(state, texts.count() == sizeof...(Arguments) &&
                                 invoke(state, texts, std::index_sequence_for<Arguments...>()));
    }

private:
    template <std::size_t... Index>
    static bool invoke(lua_State* state, const ScriptTexts& texts, std::index_sequence<Index...>) {
        return (ticketOf(state).*Operation)(texts[Index]...);
    }
};
template <auto Operation>
constexpr lua_CFunction bridge = &Bridge<Operation>::call;

// A list that takes no argument, and ignores any.
template <std::vector<std::string> (TicketHandler::*List)() const>
int enumerate(lua_State* state) {
    return answer(state, (ticketOf(state).*List)());
}

int enumerateOptions(lua_State* state) {
    const ScriptTexts texts(state);
    const TicketHandler& ticket = ticketOf(state);
    return answer(state, texts.count() == 1 ? ticket.optionNames(texts[0]) : ticket.optionNames());
}

int getValue(lua_State* state) {
    const ScriptTexts texts(state);
    if (texts.count() == 1)
        return answer(state, ticketOf(state).parameterInitValue(texts[0]));
    if (texts.count() == 3)
        return answer(state, ticketOf(state).scoredPropertyValue(texts[0], texts[1], texts[2]));
    return answer(state, std::string());
}

// The public fields of a DEVMODE that the ticket carries as Base64 text.
int getDevmodeSnapshot(lua_State* state) {
    const ScriptTexts texts(state);
    Bytes bytes;
    DevmodeFieldSet fields;
    if (texts.count() == 1 && texts.isText(0) && base64Decode(texts[0], bytes) &&
        bytes.size() >= sizeof(DEVMODEW)) {
        DEVMODEW devmode;
        std::memcpy(&devmode, bytes.data(), sizeof devmode);
        getPublicDevmodeFields(&devmode, fields);
    }
    return pushFieldTable(state, fields);
}

int setProcessingInstruction(lua_State* state) {
    const ScriptTexts texts(state);
    const bool isGiven = texts.count() == 1 && texts.isText(0);
    return answer(state, ticketOf(state).setProcessingInstruction(
                             isGiven ? texts[0] : "version=\"1.0\" encoding=\"UTF-8\""));
}

int setElement(lua_State* state) {
    const ScriptTexts texts(state);
    TicketHandler& ticket = ticketOf(state);
    if (texts.count() == 3)
        return answer(state, ticket.appendElement(texts[0], texts[1], texts[2]));
    return answer(state, texts.count() == 5 && ticket.appendElement(texts[0], texts[1], texts[2],
                                                                    texts[3], texts[4]));
}

// The third argument tells nothing, but has to be there.
int setText(lua_State* state) {
    const ScriptTexts texts(state);
    return answer(state, texts.count() == 3 && ticketOf(state).setText(texts[0], texts[1]));
}

int setChangeJobcode(lua_State* state) {
    ticketOf(state).markJobCodeChanged();
    return answerNil(state);
}

// What both documents offer.
void addDocumentFunctions(LuaTableBuilder& table) {
    table.function("set_namespace", bridge<&TicketHandler::setNamespace>)
        .function("enum_features", enumerate<&TicketHandler::featureNames>)
        .function("enum_options", enumerateOptions)
        .function("set_processiong_instruction", setProcessingInstruction)
        .function("set_element", setElement)
        .function("set_attribute", bridge<&TicketHandler::setAttribute>)
        .function("set_text", setText)
        .function("delete_node", bridge<&TicketHandler::deleteNodes>)
        .function("save_xml", bridge<&TicketHandler::saveXml>)
        .function("get_prefix", bridge<&TicketHandler::prefixOfUri>)
        .function("get_uri", bridge<&TicketHandler::uriOfPrefix>);
}

void addTicketFunctions(LuaTableBuilder& table) {
    table.function("enum_parameterinit", enumerate<&TicketHandler::parameterInitNames>)
        .function("enum_properties", enumerate<&TicketHandler::propertyNames>)
        .function("enum_scored_properties", bridge<&TicketHandler::scoredPropertyNames>)
        .function("get_text", bridge<&TicketHandler::selectedText>)
        .function("is_exist_text", bridge<&TicketHandler::hasSelection>)
        .function("get_attribute", bridge<&TicketHandler::attributeValues>)
        .function("get_value", getValue)
        .function("get_devmode_snapshot", getDevmodeSnapshot)
        .function("set_change_jobcode", setChangeJobcode);
}

}  // namespace

bool PrintTicketModule::open(lua_State* state, const std::string& name) {
    const bool isTicket = name == "Tamo.PrintTicket";
    TicketHandler* const document = isTicket ? documents_.printTicket()
                                    : name == "Tamo.PrintCapabilities"
                                        ? documents_.printCapabilities()
                                        : nullptr;
    if (!document)
        return false;
    LuaTableBuilder builder(state);
    LuaTableBuilder& table =
        builder.tableNamed("Tamo").table(isTicket ? "PrintTicket" : "PrintCapabilities", document);
    addDocumentFunctions(table);
    if (isTicket)
        addTicketFunctions(table);
    table.end().end();
    return true;
}
