#include "services/json_members.h"

#include "foundation/json/json_path.h"
#include "foundation/json/json_text.h"
#include "foundation/text/text_conversion.h"

LONG getJsonMemberInt(const Json::Value& object, std::u16string_view name) {
    const Json::Value* member = jsonFindMember(object, name);
    if (!member)
        return 0;
    if (member->type() == Json::intValue)
        return static_cast<LONG>(member->asLargestInt());
    // A number above the signed ones keeps its bits.
    return member->type() == Json::uintValue ? static_cast<LONG>(member->asLargestUInt()) : 0;
}

std::u16string getJsonMemberStringOrEmpty(const Json::Value& object, std::u16string_view name) {
    const Json::Value* member = jsonFindMember(object, name);
    return member && member->isString() ? utf8ToWide(member->asString()) : std::u16string();
}

std::u16string readJsonStringMember(std::string_view text, std::u16string_view name) {
    Json::Value root;
    std::u16string messages;
    return parseJsonText(text, root, messages) ? getJsonMemberStringOrEmpty(root, name)
                                               : std::u16string();
}
