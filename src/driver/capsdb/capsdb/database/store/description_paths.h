// Where the archives of setting descriptions lie.
#pragma once

#include <windef.h>

#include <string>

// The driver's own archive, beside the module and named after it.
std::u16string getModuleSiblingPath(HMODULE module);
// What all printers of one driver share; without a closing separator.
std::u16string getCommonDataFolder(const std::u16string& driverName);
// Models that were added after the driver was installed.
std::u16string getExtensionArchivePath(const std::u16string& driverName);

// What the host keeps of the archives (models, filters, answers) is current as long as this text
// stays the same.
std::u16string getArchivesState(const std::u16string& driverArchivePath,
                                const std::u16string& extensionArchivePath);
