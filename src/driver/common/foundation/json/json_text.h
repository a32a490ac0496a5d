// JSON texts as files hold them: up to their first zero byte, in UTF-8.
#pragma once

#include <json/json.h>

#include <string>
#include <string_view>

#include "foundation/system/basic_types.h"

std::string_view textUpToZero(const Bytes& bytes);

// For a syntax error: false, a null document, and what the parser says about it.
bool parseJsonText(std::string_view text, Json::Value& document, std::u16string& messages);

// Indented lines, or one line; both end with a line feed.
std::string writeJsonText(const Json::Value& document, bool styled);
