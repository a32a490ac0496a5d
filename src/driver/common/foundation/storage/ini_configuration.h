// The file names of sibling modules and packages, from the ini file beside a module. Every read
// opens the file anew.
#pragma once

#include <windef.h>

#include <string>

std::u16string getModulePath(HMODULE module);
// With its closing backslash.
std::u16string getModuleFolder(HMODULE module);
std::u16string getModuleNameWithExtension(HMODULE module);
std::u16string getModuleBaseName(HMODULE module);
// The file beside a module whose name differs in its last `cut` characters, the extension among
// them: "lumbexui.dll" with 6 cut has the sibling "lumbexcd.dll" of stem "cd". Throws for a missing
// argument; empty for a module whose path is too short.
std::u16string makeSiblingModulePath(HMODULE module, std::size_t cut, std::u16string_view stem,
                                     std::u16string_view extension);
std::u16string getModuleIniPath(HMODULE module);
std::u16string readIniString(HMODULE module, const WCHAR* key, const WCHAR* section);
// The value taken relative to the module's folder; the bare folder when the key is missing.
std::u16string readConfigFilePath(HMODULE module, const WCHAR* key, const WCHAR* section);

enum class PackageKind : int { Archive = 0, PluginRepository = 1, MachineImage = 2 };
std::u16string getPackageFileName(HMODULE module, PackageKind kind);
