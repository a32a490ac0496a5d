#include "database/store/description_paths.h"

#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/storage_names.h"
#include "model/platform_helpers.h"

std::u16string getModuleSiblingPath(HMODULE module) {
    constexpr std::u16string_view moduleExtension = u".dll";
    std::u16string path = getModulePath(module);
    if (const auto position = path.rfind(moduleExtension); position != std::u16string::npos)
        path.replace(position, moduleExtension.size(), u".psz");
    return path;
}

std::u16string getCommonDataFolder(const std::u16string& driverName) {
    return makePrinterDataFolderPath(driverName, {}, true) + u"_common";
}

std::u16string getExtensionArchivePath(const std::u16string& driverName) {
    return getCommonDataFolder(driverName) + u"\\extbin.psz";
}

std::u16string getArchivesState(const std::u16string& driverArchivePath,
                                const std::u16string& extensionArchivePath) {
    std::u16string driverTime;
    std::u16string extensionTime;
    fileTimeText(driverArchivePath.c_str(), driverTime);
    fileTimeText(extensionArchivePath.c_str(), extensionTime);
    return driverTime + u' ' + extensionTime;
}
