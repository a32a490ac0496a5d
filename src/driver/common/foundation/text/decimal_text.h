// Decimal numbers as the user's locale writes them, kept as scaled integers.
#pragma once

#include <windef.h>

#include <string>

WCHAR getDecimalSeparator();
// "1,25" with two decimals is 125.
LONG parseDouble(const std::u16string& text, unsigned decimals);
std::u16string formatDouble(LONG value, unsigned decimals);
