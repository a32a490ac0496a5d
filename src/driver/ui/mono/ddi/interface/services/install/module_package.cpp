#include "services/install/module_package.h"

#include "foundation/files/archive_file_access.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/module_entry.h"
#include "foundation/storage/storage_names.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"

namespace {

const std::u16string packageKind = u"dlz";

class Deployment {
public:
    Deployment(HMODULE module, const std::u16string& driverName)
        : moduleFolder_(getDriverDataFolder(driverName) + findModuleInPackage(module, packageKind) +
                        u"\\"),
          commonFolder_(makePrinterDataFolderPath(driverName, u"_common", true) + packageKind +
                        u"\\") {
        const std::u16string core = readIniString(module, u"UICore_DllName", u"ui_scope");
        helpPrefix_ = core.substr(0, core.find(u'.')) + u"_";
    }

    // Help of several drivers may come to lie in one folder: the names tell them apart.
    std::u16string targetOf(const std::u16string& entry) const {
        constexpr std::u16string_view help = u"help/";
        if (isModuleName(entry))
            return moduleFolder_ + entry;
        if (entry.starts_with(help) && entry.find(u'/', help.size()) == entry.npos &&
            entry.ends_with(u".chm"))
            return commonFolder_ + u"help\\" + helpPrefix_ + entry.substr(help.size());
        return commonFolder_ + replaceChar(entry, u'/', u'\\');
    }

private:
    std::u16string moduleFolder_;
    std::u16string commonFolder_;
    std::u16string helpPrefix_;
};

}  // namespace

void deployModulePackage(HMODULE module, const std::u16string& driverName) {
    ArchiveFileAccess package;
    if (driverName.empty() ||
        !package.setArchivePath(getPackageFileName(module, PackageKind::PluginRepository)))
        return;
    const DateTime packageTime = package.getFileTime(u"");
    const Deployment deployment(module, driverName);
    for (const auto& entry : package.listEntries()) {
        const std::u16string& name = entry.first;
        if (name.ends_with(u'/') || !isSafeRelativePath(name))
            continue;
        const std::u16string target = deployment.targetOf(name);
        DateTime time;
        Bytes bytes;
        if ((!tryGetFileTimeLocked(target, time) || time != packageTime) &&
            package.readEntry(entry, bytes))
            writeDerivedFileLocked(target, bytes, packageTime);
    }
}

void removeStaleModuleCacheFolders(HMODULE module, const std::u16string& driverName) {
    if (driverName.empty())
        return;
    const std::u16string base = getDriverDataFolder(driverName);
    const std::u16string current = findModuleInPackage(module, packageKind);
    for (const std::u16string& name : listFoldersLocked(base))
        if (name != current)
            removeDirectoryTreeLocked(base + name + u"\\");
}
