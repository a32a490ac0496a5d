#include "foundation/system/security_descriptor.h"

#include <synchapi.h>

#include <array>
#include <memory>
#include <optional>

#include "foundation/system/basic_types.h"

namespace {

using SidBuffer = std::array<BYTE, SECURITY_MAX_SID_SIZE>;

std::optional<WELL_KNOWN_SID_TYPE> wellKnownType(Account kind) {
    switch (kind) {
        case Account::Administrators:
            return WinBuiltinAdministratorsSid;
        case Account::LocalSystem:
            return WinLocalSystemSid;
        case Account::CreatorOwner:
            return WinCreatorOwnerSid;
        case Account::Everyone:
            return WinWorldSid;
        default:
            return std::nullopt;
    }
}

bool findSid(const AccessEntry& entry, SidBuffer& sid) {
    DWORD size = static_cast<DWORD>(sid.size());
    if (entry.kind == Account::Named) {
        WCHAR domain[MAX_PATH];
        DWORD domainSize = MAX_PATH;
        SID_NAME_USE use;
        return LookupAccountNameW(nullptr, entry.account.c_str(), sid.data(), &size, domain,
                                  &domainSize, &use);
    }
    const auto type = wellKnownType(entry.kind);
    return type && CreateWellKnownSid(*type, nullptr, sid.data(), &size);
}

bool appendAce(Bytes& aces, const AccessEntry& entry) {
    SidBuffer sid;
    if (!findSid(entry, sid))
        return false;
    const DWORD sidSize = GetLengthSid(sid.data());
    ACCESS_ALLOWED_ACE ace{};
    constexpr DWORD headerSize = offsetof(ACCESS_ALLOWED_ACE, SidStart);
    ace.Header.AceType = entry.allow ? ACCESS_ALLOWED_ACE_TYPE : ACCESS_DENIED_ACE_TYPE;
    ace.Header.AceFlags = OBJECT_INHERIT_ACE | CONTAINER_INHERIT_ACE;
    ace.Header.AceSize = static_cast<WORD>(headerSize + sidSize);
    ace.Mask = entry.mask;
    const BYTE* header = reinterpret_cast<const BYTE*>(&ace);
    aces.insert(aces.end(), header, header + headerSize);
    aces.insert(aces.end(), sid.data(), sid.data() + sidSize);
    return true;
}

}  // namespace

PSECURITY_DESCRIPTOR buildSecurityDescriptor(const AccessList& entries) try {
    Bytes aces;
    for (const bool allow : {false, true})
        for (const AccessEntry& entry : entries)
            if (entry.allow == allow && !appendAce(aces, entry))
                return nullptr;

    const std::size_t aclSize = sizeof(ACL) + aces.size();
    if (aclSize > 0xFFFF)
        return nullptr;
    // The list lies behind the descriptor, in the same block.
    auto block = std::make_unique<BYTE[]>(sizeof(SECURITY_DESCRIPTOR) + aclSize);
    const auto acl = reinterpret_cast<PACL>(block.get() + sizeof(SECURITY_DESCRIPTOR));
    if (!InitializeAcl(acl, static_cast<DWORD>(aclSize), ACL_REVISION) ||
        (!aces.empty() &&
         !AddAce(acl, ACL_REVISION, MAXDWORD, aces.data(), static_cast<DWORD>(aces.size()))) ||
        !InitializeSecurityDescriptor(block.get(), SECURITY_DESCRIPTOR_REVISION) ||
        !SetSecurityDescriptorDacl(block.get(), TRUE, acl, FALSE))
        return nullptr;
    return block.release();
} catch (const std::exception&) {
    return nullptr;
}

void freeSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor) {
    delete[] static_cast<BYTE*>(descriptor);
}

SharedAttributes::SharedAttributes(const AccessList* entries)
    : attributes_{sizeof(attributes_), entries ? buildSecurityDescriptor(*entries) : nullptr,
                  TRUE} {}

SharedAttributes::~SharedAttributes() {
    freeSecurityDescriptor(attributes_.lpSecurityDescriptor);
}

HANDLE createGlobalMutex(const std::u16string& name) {
    const AccessList everyone{{Account::Everyone, true, GENERIC_ALL, u""}};
    SharedAttributes attributes(&everyone);
    return CreateMutexW(attributes.get(), FALSE, (u"Global\\" + name).c_str());
}
