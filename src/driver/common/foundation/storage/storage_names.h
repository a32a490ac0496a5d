// Where the stored values of a printer lie, and how an item is named in them.
#pragma once

#include <string>

// Below the common application-data folder: the driver, then a printer or "_common", then, unless
// shared, the user.
std::u16string makePrinterDataFolderPath(const std::u16string& name, const std::u16string& scope,
                                         bool shared);
std::u16string appendJsonExtension(const std::u16string& name);
std::u16string normalizeFolderPath(const std::u16string& folder);
std::u16string joinKeyPath(const std::u16string& scope, const std::u16string& name);
void reportJsonSyntaxError(const std::u16string& path, const std::u16string& messages);
