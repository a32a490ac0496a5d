#include "foundation/storage/ini_configuration.h"

#include <libloaderapi.h>
#include <winbase.h>

#include <stdexcept>

std::u16string getModulePath(HMODULE module) {
    WCHAR path[MAX_PATH]{};
    return {path, GetModuleFileNameW(module, path, MAX_PATH)};
}

std::u16string getModuleFolder(HMODULE module) {
    const std::u16string path = getModulePath(module);
    return path.substr(0, path.rfind(u'\\') + 1);
}

std::u16string getModuleNameWithExtension(HMODULE module) {
    const std::u16string path = getModulePath(module);
    return path.substr(path.rfind(u'\\') + 1);
}

std::u16string getModuleBaseName(HMODULE module) {
    const std::u16string name = getModuleNameWithExtension(module);
    return name.substr(0, name.rfind(u'.'));
}

std::u16string makeSiblingModulePath(HMODULE module, std::size_t cut, std::u16string_view stem,
                                     std::u16string_view extension) {
    if (!module || stem.empty() || extension.empty())
        throw std::invalid_argument("error.");
    std::u16string path = getModulePath(module);
    if (path.size() < cut)
        return {};
    path.resize(path.size() - cut);
    return path.append(stem).append(u".").append(extension);
}

std::u16string getModuleIniPath(HMODULE module) {
    if (!module)
        return {};
    const std::u16string folder = getModuleFolder(module);
    if (folder.empty())
        return {};
    // The modules of one driver differ in their last two letters and share the file.
    const std::u16string name = getModuleBaseName(module);
    return folder + (name.size() >= 3 ? name.substr(0, name.size() - 2) : u"lumbex") + u"cl.ini";
}

std::u16string readIniString(HMODULE module, const WCHAR* key, const WCHAR* section) {
    const std::u16string path = getModuleIniPath(module);
    if (!key || path.empty())
        return {};
    WCHAR value[MAX_PATH]{};
    return {value, GetPrivateProfileStringW(section, key, u"", value, MAX_PATH, path.c_str())};
}

std::u16string readConfigFilePath(HMODULE module, const WCHAR* key, const WCHAR* section) {
    if (!module || !key)
        return {};
    return getModuleFolder(module) + readIniString(module, key, section);
}

std::u16string getPackageFileName(HMODULE module, PackageKind kind) {
    switch (kind) {
        case PackageKind::Archive:
            return readConfigFilePath(module, u"Archive_FileName", u"common_scope");
        case PackageKind::PluginRepository:
            return readConfigFilePath(module, u"Plugin_Repository_Filename", u"common_scope");
        case PackageKind::MachineImage:
            return readConfigFilePath(module, u"MachineImage_FileName", u"ui_scope");
    }
    return {};
}
