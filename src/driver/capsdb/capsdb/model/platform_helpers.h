// Small questions of the database to its surroundings, and tests of texts that they decide.
#pragma once

#include <windef.h>

#include "foundation/system/basic_types.h"

// Cuts the text until it fits into that many bytes of the user interface's code page; answers how
// many characters went.
std::size_t truncateToByteLength(std::u16string& text, std::size_t byteLimit);
// The time of the last write as a number of digits that only serves to be compared.
bool fileTimeText(const WCHAR* path, std::u16string& text);

// The domain of the user for whom the thread works.
std::u16string getUserDomainName();
// The country code of the system's locale; 0 when it can't be read.
int getSystemCountryCode();
// False in North America, where paper is measured in inches.
bool usesMetricPaper();
