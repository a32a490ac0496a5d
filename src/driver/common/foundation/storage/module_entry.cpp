#include "foundation/storage/module_entry.h"

#include "foundation/files/locked_files.h"
#include "foundation/printer/driver_info.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/checked_allocation.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"

bool isModuleName(std::u16string_view name) {
    constexpr std::size_t endingLength = 4;
    return name.size() >= endingLength && (name.ends_with(u"dll") || name.ends_with(u"exe")) &&
           name.substr(0, name.size() - endingLength).find(u'/') == name.npos;
}

std::u16string findModuleInPackage(HMODULE module, const std::u16string& packageKey) {
    std::u16string folder = toLowerString(packageKey);
    DateTime packageTime;
    if (folder == u"dlz" &&
        tryGetFileTimeLocked(getPackageFileName(module, PackageKind::PluginRepository),
                             packageTime))
        folder += packageTime.formatDateTimeCompact();
    return folder;
}

ModuleEntry::ModuleEntry(CriticalSection* lock, HMODULE module, PrinterHandle* printer,
                         std::u16string packagePath, std::u16string packageKey)
    : lock_(lock),
      module_(module),
      printer_(printer),
      packagePath_(std::move(packagePath)),
      packageKey_(std::move(packageKey)) {}

void ModuleEntry::prepare() {
    if (!lock_ || !printer_ || storage_)
        return;
    const std::u16string driver = printer_->getDriverName();
    dataFolder_ = makePrinterDataFolderPath(driver, u"_common", true) + packageKey_ + u"\\";
    moduleFolder_ = getDriverDataFolder(driver) + findModuleInPackage(module_, packageKey_) + u"\\";
    storage_ = makeSharedChecked(
        LocalStorage::create(driver, getPrinterDirectoryName(printer_, lock_), packagePath_,
                             ExtensionInfo(module_, printer_).names(), packageKey_));
}

std::u16string ModuleEntry::extract(const std::u16string& subFolder, const std::u16string& fileName,
                                    const std::u16string& targetName) {
    prepare();
    if (!storage_)
        return {};
    const std::u16string path = (isModuleName(fileName) ? moduleFolder_ : dataFolder_) +
                                normalizeFolderPath(subFolder) +
                                (targetName.empty() ? fileName : targetName);

    LocalStorage::ReadOnly& package = *storage_->getReadOnly();
    const DateTime packageTime = package.archive()->getFileTime(u"");
    if (fileExistsLocked(path) && getFileTimeLocked(path) == packageTime)
        return path;
    Bytes bytes;
    if (!package.readData(bytes, subFolder, fileName, u"") ||
        !writeDerivedFileLocked(path, bytes, packageTime))
        return {};
    return path;
}
