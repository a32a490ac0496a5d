// Which values belong to the user and stay out of the logs.
#pragma once

#include <string_view>

// Names, paths, addresses and other texts: a log shows their length.
bool isTextValuedFeature(std::u16string_view name);
// The same for parameters of print-schema documents, whatever their prefix.
bool isTextValuedPrintSchemaParameter(std::string_view name);
