#include "services/install/driver_files.h"

#include <shlobj.h>
#include <shlwapi.h>
#include <windows.h>
#include <winspool.h>

#include <algorithm>

#include "foundation/files/archive_file_access.h"
#include "foundation/files/locked_files.h"
#include "foundation/files/paths.h"
#include "foundation/storage/stored_values.h"
#include "foundation/system/environment.h"
#include "foundation/text/strings.h"
#include "services/install/folder_entries.h"
#include "services/program.h"

namespace {

// The one driver that comes with several packages; its ini file tells which one is meant.
constexpr std::u16string_view driverOfManyPackages = u"PS Driver for Corvane Print";

struct DeployFileRecord {
    std::u16string driverFolder;  // may be empty
    std::u16string repository;
};

std::u16string findDriverFolder(const std::u16string& driverName) {
    for (const auto* const maker : {u"\\MORVA_DRV\\", u"\\MORVA\\"}) {
        const std::u16string folder = getCommonAppDataFolder() + maker + escapeFileName(driverName);
        if (directoryExistsLocked(folder))
            return folder;
    }
    return {};
}

std::u16string readRepositoryName(const std::u16string& iniPath, const WideStrings& repositories) {
    WCHAR name[MAX_PATH]{};
    if (iniPath.empty() || GetPrivateProfileStringW(u"common_scope", u"Plugin_Repository_Filename",
                                                    u"", name, MAX_PATH, iniPath.c_str()) == 0)
        return {};
    const auto found = std::find_if(
        repositories.rbegin(), repositories.rend(), [&](const std::u16string& repository) {
            return splitPathAtLastSeparator(repository, u'\\').second == name;
        });
    return found == repositories.rend() ? std::u16string() : *found;
}

std::u16string findPluginRepository(const DRIVER_INFO_3W& driver) {
    WideStrings repositories;
    std::u16string iniPath;
    for (const WCHAR* file = driver.pDependentFiles; file && *file;
         file += std::u16string_view(file).size() + 1) {
        const std::u16string path = file;
        const std::u16string name = toLowerString(splitPathAtLastSeparator(path, u'\\').second);
        if (name.ends_with(u".dlz"))
            repositories.push_back(path);
        else if (name == u"morvaps.ini")
            iniPath = path;
    }
    if (repositories.size() == 1)
        return repositories.front();
    return driver.pName == driverOfManyPackages ? readRepositoryName(iniPath, repositories)
                                                : std::u16string();
}

bool collectPluginRepositories(std::vector<DeployFileRecord>& records) {
    Bytes block;
    DWORD count = 0;
    bool listed = false;
    readWholeValue(block, [&](BYTE* data, DWORD size, DWORD* needed) {
        return listed = EnumPrinterDriversW(nullptr, nullptr, 3, data, size, needed, &count);
    });
    if (!listed)
        return false;
    const auto* const drivers = reinterpret_cast<const DRIVER_INFO_3W*>(block.data());
    for (const DRIVER_INFO_3W& driver : std::span(drivers, count)) {
        std::u16string repository = driver.pName ? findPluginRepository(driver) : u"";
        if (repository.empty())
            continue;
        if (!fileExistsLocked(repository))
            repository = getPrinterDriverDirectory() + u"\\" + repository;
        if (fileExistsLocked(repository))
            records.push_back({findDriverFolder(driver.pName), repository});
    }
    return true;
}

void deployPluginRepository(const DeployFileRecord& record) {
    ArchiveFileAccess repository;
    repository.setArchivePath(record.repository);
    const DateTime repositoryTime = repository.getFileTime(u"");
    for (const auto& entry : repository.listEntries()) {
        if (!entry.first.ends_with(u".dll") || !isSafeRelativePath(entry.first))
            continue;
        const std::u16string target =
            record.driverFolder + u"\\_common\\dlz\\" + replaceChar(entry.first, u'/', u'\\');
        DateTime time;
        Bytes bytes;
        if ((!tryGetFileTimeLocked(target, time) || time != repositoryTime) &&
            repository.readEntry(entry, bytes))
            writeDerivedFileLocked(target, bytes, repositoryTime);
    }
}

std::u16string getResourceFolder() {
    PWSTR system = nullptr;
    WCHAR root[MAX_PATH] = u"C:\\";
    if (SHGetKnownFolderPath(FOLDERID_System, 0, nullptr, &system) == S_OK) {
        std::u16string_view(system).substr(0, 3).copy(root, 3);
        PathStripToRootW(root);
    }
    CoTaskMemFree(system);
    return std::u16string(root) + u"_vxpl";
}

}  // namespace

void deployPluginFiles(Messages& messages) {
    std::vector<DeployFileRecord> records;
    if (!collectPluginRepositories(records)) {
        messages.push_back(u"driverinfo failed.");
        return;
    }
    WideStrings folders;
    for (const DeployFileRecord& record : records)
        if (!record.driverFolder.empty())
            folders.push_back(record.driverFolder);
    secureDriverFolders(messages, folders);
    for (const DeployFileRecord& record : records)
        if (!record.driverFolder.empty())
            deployPluginRepository(record);
    // The new files get their rights, too.
    secureDriverFolders(messages, folders);
}

void deployResourceFiles(Messages& messages) {
    constexpr int resourceSets = 20;
    const std::u16string folder = getResourceFolder();
    if (!directoryExistsLocked(folder))
        return;
    const FileAccessList fileAccess(resourceFileRights);
    const FileAccessList folderAccess(resourceFolderRights);
    if (!fileAccess || !folderAccess) {
        messages.push_back(!fileAccess ? u"files DACL failed." : u"_vxpl DACL failed.");
        return;
    }
    for (const FolderEntry& program :
         listFolderEntries(getPrinterDriverDirectory() + u"\\VQ??K7D0.exe"))
        for (int set = 0; set < resourceSets; ++set)
            if (const UniqueHandle process = startProgram(program.path, u" /L" + toWideNumber(set)))
                WaitForSingleObject(process.get(), INFINITE);

    const TakeOwnershipPrivilege privilege;
    for (const FolderEntry& library : listFolderEntries(folder + u"\\VQ*.dll"))
        applyAclToResourceFile(messages, library.path, fileAccess);
    applyAclToResourceFile(messages, folder, folderAccess);
}
