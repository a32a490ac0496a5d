#include "services/install/file_access_rights.h"

#include <errhandlingapi.h>
#include <processthreadsapi.h>
#include <winerror.h>

#include <algorithm>

#include "foundation/files/locked_files.h"
#include "foundation/system/environment.h"
#include "services/install/folder_entries.h"

namespace {

constexpr DWORD readAndRun = GENERIC_READ | GENERIC_EXECUTE;
constexpr DWORD modify = 0x1301BF;         // all but changing owner and rights
constexpr DWORD readAndLoad = 0x100021;    // read data, execute, synchronize
constexpr DWORD removeOrSecure = 0x70040;  // delete it or a child, read and change the rights
constexpr DWORD below = SUB_CONTAINERS_AND_OBJECTS_INHERIT;
constexpr DWORD here = NO_INHERITANCE;

constexpr AccessRule moduleFolderRules[] = {
    {WinLocalSystemSid, GENERIC_ALL, SET_ACCESS, below},
    {WinBuiltinAdministratorsSid, GENERIC_ALL, SET_ACCESS, below},
    {WinAuthenticatedUserSid, readAndRun, SET_ACCESS, below},
    {WinBuiltinUsersSid, readAndRun, SET_ACCESS, below},
};
// Users write below, but never remove the folder itself.
constexpr AccessRule dataFolderRules[] = {
    {WinLocalSystemSid, GENERIC_ALL, SET_ACCESS, below},
    {WinBuiltinAdministratorsSid, GENERIC_ALL, SET_ACCESS, below},
    {WinAuthenticatedUserSid, modify, SET_ACCESS, below},
    {WinBuiltinUsersSid, modify, SET_ACCESS, below},
    {WinBuiltinUsersSid, DELETE, DENY_ACCESS, here},
    {WinAuthenticatedUserSid, DELETE, DENY_ACCESS, here},
};
constexpr AccessRule resourceFileRules[] = {
    {WinWorldSid, readAndLoad, SET_ACCESS, below},
    {WinBuiltinUsersSid, readAndLoad, SET_ACCESS, below},
    {WinAuthenticatedUserSid, readAndLoad, SET_ACCESS, below},
    {WinBuiltinAdministratorsSid, GENERIC_ALL, GRANT_ACCESS, below},
    {WinLocalSystemSid, GENERIC_ALL, GRANT_ACCESS, below},
};
constexpr AccessRule resourceFolderRules[] = {
    {WinWorldSid, GENERIC_ALL, SET_ACCESS, below},
    {WinBuiltinUsersSid, GENERIC_ALL, SET_ACCESS, below},
    {WinAuthenticatedUserSid, GENERIC_ALL, SET_ACCESS, below},
    {WinBuiltinAdministratorsSid, GENERIC_ALL, SET_ACCESS, below},
    {WinLocalSystemSid, GENERIC_ALL, SET_ACCESS, below},
    {WinWorldSid, removeOrSecure, DENY_ACCESS, here},
    {WinBuiltinUsersSid, removeOrSecure, DENY_ACCESS, here},
    {WinAuthenticatedUserSid, removeOrSecure, DENY_ACCESS, here},
};

struct SidBuffer {
    alignas(DWORD) BYTE bytes[SECURITY_MAX_SID_SIZE];
    bool create(WELL_KNOWN_SID_TYPE account) {
        DWORD size = sizeof bytes;
        return CreateWellKnownSid(account, nullptr, bytes, &size);
    }
};

bool takeOwnership(const std::u16string& path) {
    SidBuffer administrators;
    return !administrators.create(WinBuiltinAdministratorsSid) ||
           SetNamedSecurityInfoW(const_cast<WCHAR*>(path.c_str()), SE_FILE_OBJECT,
                                 OWNER_SECURITY_INFORMATION, administrators.bytes, nullptr, nullptr,
                                 nullptr) == ERROR_SUCCESS;
}

bool setAccessList(const std::u16string& path, const FileAccessList& access, bool inherit) {
    const DWORD protection =
        inherit ? UNPROTECTED_DACL_SECURITY_INFORMATION : PROTECTED_DACL_SECURITY_INFORMATION;
    return SetNamedSecurityInfoW(const_cast<WCHAR*>(path.c_str()), SE_FILE_OBJECT,
                                 DACL_SECURITY_INFORMATION | protection, nullptr, nullptr,
                                 access.get(), nullptr) == ERROR_SUCCESS;
}

void applyAcl(Messages& messages, const std::u16string& path, const FileAccessList& access,
              bool inherit) {
    if (!takeOwnership(path))
        messages.push_back(u"change Owner faild: " + path);
    if (!setAccessList(path, access, inherit))
        messages.push_back(u"change ACL faild: " + path);
}

void applyAclRecursive(Messages& messages, const std::u16string& folder,
                       const FileAccessList& access) {
    for (const FolderEntry& entry : listFolderEntries(folder + u"\\*")) {
        applyAcl(messages, entry.path, access, true);
        if (entry.isFolder)
            applyAclRecursive(messages, entry.path, access);
    }
}

void secureDriverFolder(Messages& messages, const std::u16string& driverFolder,
                        const FileAccessList& modules, const FileAccessList& inherited,
                        const FileAccessList& data) {
    const std::u16string common = driverFolder + u"\\_common";
    if (!directoryExistsLocked(common))
        return;
    for (const auto* const name : {u"\\dlz", u"\\script", u"\\gui\\layout", u"\\plugin"}) {
        const std::u16string folder = common + name;
        createDirectoryLocked(folder + u"\\");
        applyAcl(messages, folder, modules, false);
        applyAclRecursive(messages, folder, inherited);
    }
    for (const std::u16string& folder : {common + u"\\gui", common, driverFolder})
        applyAcl(messages, folder, data, false);
}

}  // namespace

const std::span<const AccessRule> resourceFileRights = resourceFileRules;
const std::span<const AccessRule> resourceFolderRights = resourceFolderRules;

FileAccessList::FileAccessList(std::span<const AccessRule> rules) {
    if (rules.empty()) {
        acl_.reset(static_cast<ACL*>(LocalAlloc(LPTR, sizeof(ACL))));
        if (acl_ && !InitializeAcl(acl_.get(), sizeof(ACL), ACL_REVISION))
            acl_.reset();
        return;
    }
    std::vector<SidBuffer> accounts(rules.size());
    std::vector<EXPLICIT_ACCESS_W> entries;
    for (std::size_t i = 0; i < rules.size(); ++i) {
        if (!accounts[i].create(rules[i].account))
            continue;
        EXPLICIT_ACCESS_W entry{rules[i].rights, rules[i].mode, rules[i].inheritance, {}};
        BuildTrusteeWithSidW(&entry.Trustee, accounts[i].bytes);
        entries.push_back(entry);
    }
    PACL acl = nullptr;
    if (SetEntriesInAclW(static_cast<ULONG>(entries.size()), entries.data(), nullptr, &acl) ==
        ERROR_SUCCESS)
        acl_.reset(acl);
}

TakeOwnershipPrivilege::TakeOwnershipPrivilege() {
    if (OpenProcessToken(GetCurrentProcess(), TOKEN_ADJUST_PRIVILEGES, &token_))
        enabled_ = set(SE_PRIVILEGE_ENABLED) && GetLastError() != ERROR_NOT_ALL_ASSIGNED;
    else
        token_ = nullptr;
}

TakeOwnershipPrivilege::~TakeOwnershipPrivilege() {
    if (enabled_)
        set(0);
    if (token_)
        CloseHandle(token_);
}

bool TakeOwnershipPrivilege::set(DWORD attributes) {
    TOKEN_PRIVILEGES privileges{1, {{{}, attributes}}};
    return LookupPrivilegeValueW(nullptr, SE_TAKE_OWNERSHIP_NAME, &privileges.Privileges[0].Luid) &&
           AdjustTokenPrivileges(token_, FALSE, &privileges, 0, nullptr, nullptr);
}

void applyAclToResourceFile(Messages& messages, const std::u16string& path,
                            const FileAccessList& access) {
    const bool owned = takeOwnership(path);
    if (!setAccessList(path, access, false) || !owned)
        messages.push_back(path);
}

void secureDriverFolders(Messages& messages, const WideStrings& driverFolders) {
    const FileAccessList modules(moduleFolderRules);
    const FileAccessList inherited({});
    const FileAccessList data(dataFolderRules);
    if (!modules || !inherited || !data) {
        messages.push_back(!modules     ? u"new yDACL failed."
                           : !inherited ? u"new child yDACL failed."
                                        : u"new near root yDACL failed.");
        return;
    }
    const TakeOwnershipPrivilege privilege;
    for (const std::u16string& folder : driverFolders)
        secureDriverFolder(messages, folder, modules, inherited, data);

    for (const auto* const maker : {u"\\MORVA_DRV", u"\\MORVA"}) {
        const std::u16string folder = getCommonAppDataFolder() + maker;
        if (std::ranges::any_of(driverFolders, [&](const std::u16string& driverFolder) {
                return driverFolder.starts_with(folder + u"\\");
            }))
            applyAcl(messages, folder, data, false);
    }
}
