// Typed access to a value at a path of a JSON document.
//
// A path is written as the JSON library takes it (".defaults.%", ".bar[%][%]"); each "%" takes
// the next argument. Reading an absent value or one of another kind gives the empty value;
// writing makes every missing step.
#pragma once

#include <json/json.h>

#include <cstdint>
#include <variant>

#include "foundation/system/basic_types.h"

using JsonPathArg = std::variant<std::u16string, std::uint32_t>;
// The first five count.
using JsonPathArgs = std::vector<JsonPathArg>;

enum class JsonValueKind : int {
    None = 0,
    Number = 1,
    String = 2,
    Boolean = 3,
    Array = 4,
    Object = 5
};

Json::Path makeJsonPath(std::u16string_view path, const JsonPathArgs& args = {});
JsonPathArgs makeJsonPathArgsOfIndex(std::uint32_t index);

JsonValueKind getJsonValueKind(const Json::Value& document, std::u16string_view path,
                               const JsonPathArgs& args = {});
std::u16string getJsonString(const Json::Value& document, std::u16string_view path,
                             const JsonPathArgs& args = {});
std::int32_t getJsonInt(const Json::Value& document, std::u16string_view path,
                        const JsonPathArgs& args = {});
bool getJsonBool(const Json::Value& document, std::u16string_view path,
                 const JsonPathArgs& args = {});
WideStrings getJsonMemberNames(const Json::Value& document, std::u16string_view path,
                               const JsonPathArgs& args = {});
std::uint32_t getJsonSize(const Json::Value& document, std::u16string_view path,
                          const JsonPathArgs& args = {});
WideStrings getJsonStringArray(const Json::Value& document, std::u16string_view path,
                               const JsonPathArgs& args = {});

void setJsonString(Json::Value& document, std::u16string_view path, std::u16string_view value,
                   const JsonPathArgs& args = {});
void setJsonInt(Json::Value& document, std::u16string_view path, std::int32_t value,
                const JsonPathArgs& args = {});
void setJsonBool(Json::Value& document, std::u16string_view path, bool value,
                 const JsonPathArgs& args = {});
void setJsonStringArray(Json::Value& document, std::u16string_view path, const WideStrings& list,
                        const JsonPathArgs& args = {});
void removeJsonMember(Json::Value& document, std::u16string_view path, std::u16string_view name,
                      const JsonPathArgs& args = {});

// Null when the value is no object or has no such member.
const Json::Value* jsonFindMember(const Json::Value& value, std::u16string_view name);

std::u16string escapeJsonText(std::u16string_view text);
