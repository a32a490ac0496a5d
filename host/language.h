// The user's language. This program also gives the wordings that the driver's user interface
// has, so that the capabilities database can name what it offers.
#pragma once

#include <windef.h>

#include <string>

// "en", "de" ...; throws a UsageError for another. English at first.
void setLanguage(const std::u16string& code);

// The wording of an item's option; null when there is none.
const WCHAR* wording(std::u16string_view item, std::u16string_view option);
