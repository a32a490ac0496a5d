#pragma once

#include <json/json.h>

// Lays an override document over `target`. Objects merge member by member; arrays are appended,
// but an element with an "@target" selector is merged into the elements that match it, and after
// the element "@deduped" only new elements are appended.
void mergeJson(Json::Value& target, const Json::Value& source);
