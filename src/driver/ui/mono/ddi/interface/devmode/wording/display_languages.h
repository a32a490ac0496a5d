#pragma once

#include <json/json.h>

#include <string>

#include "foundation/capabilities/caps_db_if.h"

struct DisplayLanguages {
    std::u16string display;
    // Documents that the display language lacks are taken from this one.
    std::u16string fallback;
};

// `selection` tells which language a user gets; the item "displaylanguage" overrules it.
DisplayLanguages chooseDisplayLanguages(const Json::Value& selection, CapsDBIF* capsDB);
