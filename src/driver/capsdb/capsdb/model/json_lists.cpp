#include "model/json_lists.h"

#include <json/json.h>

#include "foundation/text_conversion.h"

namespace {

Json::Value parseJsonText(const std::u16string& text) {
    Json::Value value;
    if (!Json::Reader().parse(wideToUtf8(text), value))
        return {};
    return value;
}

}  // namespace

WideStrings nameListToVector(const std::u16string& json) {
    const Json::Value list = parseJsonText(json);
    WideStrings names;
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
    const Json::Value object = parseJsonText(json);
    std::vector<std::pair<std::u16string, std::u16string>> pairs;
    if (!object.isObject())
        return pairs;
    for (auto member = object.begin(); member != object.end(); ++member) {
        if (member->isString())
            pairs.emplace_back(utf8ToWide(member.name()), utf8ToWide(member->asString()));
    }
    return pairs;
}
