/*
 * Parses JSON text into a list of names or of name and value pairs. A failed parse becomes a null
 * JSON value, which both functions treat like JSON of the wrong shape and answer with an empty
 * list.
 */
#include "model/json_lists.h"

#include "foundation/json/json_text.h"
#include "foundation/text/text_conversion.h"

namespace {

Json::Value parseList(const std::u16string& text) {
    Json::Value value;
    std::u16string messages;
    return parseJsonText(wideToUtf8(text), value, messages) ? value : Json::Value();
}

}  // namespace

WideStrings nameListToVector(const std::u16string& json) {
    const Json::Value list = parseList(json);
    WideStrings names;
    // An object passes too and gives its members' values, not their names: {"a":"x"} yields "x".
    if (!list.isArray() && !list.isObject())
        return names;
    for (const Json::Value& element : list) {
        if (element.isString())
            names.push_back(utf8ToWide(element.asString()));
    }
    return names;
}

std::vector<std::pair<std::u16string, std::u16string>> nameValueListToPairs(
    const std::u16string& json) {
    const Json::Value object = parseList(json);
    std::vector<std::pair<std::u16string, std::u16string>> pairs;
    // An array gives no pairs, as its elements have no names. From {"a":"x","b":1} only the pair
    // "a", "x" remains.
    if (!object.isObject())
        return pairs;
    for (auto member = object.begin(); member != object.end(); ++member) {
        if (member->isString())
            pairs.emplace_back(utf8ToWide(member.name()), utf8ToWide(member->asString()));
    }
    return pairs;
}
