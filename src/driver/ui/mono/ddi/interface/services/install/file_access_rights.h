// Owners and access lists of what the driver deploys: every user's process loads these files, and
// none but administrators may replace them.
#pragma once

#include <aclapi.h>
#include <winbase.h>

#include <memory>
#include <span>

#include "foundation/system/basic_types.h"

// What goes wrong is told in a list of messages; nothing is tried again.
using Messages = WideStrings;

struct AccessRule {
    WELL_KNOWN_SID_TYPE account;
    DWORD rights;
    ACCESS_MODE mode;
    DWORD inheritance;
};

class FileAccessList {
public:
    // Without rules, a list that grants nothing of its own.
    explicit FileAccessList(std::span<const AccessRule> rules);

    explicit operator bool() const { return acl_ != nullptr; }
    PACL get() const { return acl_.get(); }

private:
    struct AclCloser {
        void operator()(ACL* acl) const { LocalFree(acl); }
    };
    std::unique_ptr<ACL, AclCloser> acl_;
};

extern const std::span<const AccessRule> resourceFileRights;
extern const std::span<const AccessRule> resourceFolderRights;

// Held while owners are changed.
class TakeOwnershipPrivilege {
public:
    TakeOwnershipPrivilege();
    ~TakeOwnershipPrivilege();
    TakeOwnershipPrivilege(const TakeOwnershipPrivilege&) = delete;
    TakeOwnershipPrivilege& operator=(const TakeOwnershipPrivilege&) = delete;

private:
    bool set(DWORD attributes);

    HANDLE token_ = nullptr;
    bool enabled_ = false;
};

// Gives the file to the administrators, with this list.
void applyAclToResourceFile(Messages& messages, const std::u16string& path,
                            const FileAccessList& access);
// The folders of these drivers below the common application-data folder.
void secureDriverFolders(Messages& messages, const WideStrings& driverFolders);
