// Members of a JSON object. A missing member and one of another type read as 0 or the empty text.
#pragma once

#include <json/json.h>
#include <windef.h>

#include <string>
#include <string_view>

LONG getJsonMemberInt(const Json::Value& object, std::u16string_view name);
std::u16string getJsonMemberStringOrEmpty(const Json::Value& object, std::u16string_view name);
// The same for a text that is parsed first; empty when it is no JSON.
std::u16string readJsonStringMember(std::string_view text, std::u16string_view name);
