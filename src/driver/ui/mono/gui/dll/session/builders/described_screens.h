// Screens that other screens offer by name.
#pragma once

#include "foundation/system/basic_types.h"

class DIContainer;

// Whether a described screen has anything to set, or to open.
bool hasSettings(DIContainer& container, const std::u16string& screenName);
WideStrings removeEmptyScreens(DIContainer& container, WideStrings screenNames);
