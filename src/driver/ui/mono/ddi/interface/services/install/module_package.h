// The plug-in package holds modules, scripts and help. They are taken out when the driver or a
// printer of it is installed, so that nobody waits for it later.
#pragma once

#include <windef.h>

#include <string>

// Files that are as old as the package are left alone.
void deployModulePackage(HMODULE module, const std::u16string& driverName);
// Modules lie in a folder for each package; those of former packages go.
void removeStaleModuleCacheFolders(HMODULE module, const std::u16string& driverName);
