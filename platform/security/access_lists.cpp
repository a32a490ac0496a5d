#include <aclapi.h>
#include <errhandlingapi.h>
#include <winbase.h>
#include <winerror.h>

#include <cstdlib>
#include <cstring>
#include <vector>

#include "system/last_error.h"

namespace {

using platform::failWith;

// Passes over entries up to `count` and `end`; null when one's size leads out of the range.
BYTE* skipEntries(BYTE* entry, const BYTE* end, DWORD count) {
    for (; count > 0; --count) {
        ACE_HEADER header;
        if (end - entry < static_cast<std::ptrdiff_t>(sizeof header))
            return nullptr;
        std::memcpy(&header, entry, sizeof header);
        if (header.AceSize < sizeof header || end - entry < header.AceSize)
            return nullptr;
        entry += header.AceSize;
    }
    return entry;
}

BYTE* findEntry(PACL acl, DWORD index) {
    BYTE* start = reinterpret_cast<BYTE*>(acl);
    return skipEntries(start + sizeof(ACL), start + acl->AclSize, index);
}

struct Entry {
    BYTE type;
    BYTE flags;
    DWORD mask;
    PSID sid;

    DWORD size() const { return offsetof(ACCESS_ALLOWED_ACE, SidStart) + GetLengthSid(sid); }
    void writeTo(BYTE* target) const {
        ACE_HEADER header{type, flags, static_cast<WORD>(size())};
        std::memcpy(target, &header, sizeof header);
        std::memcpy(target + offsetof(ACCESS_ALLOWED_ACE, Mask), &mask, sizeof mask);
        std::memcpy(target + offsetof(ACCESS_ALLOWED_ACE, SidStart), sid, GetLengthSid(sid));
    }
};

}  // namespace

DWORD GetLengthSid(PSID sid) {
    return offsetof(SID, SubAuthority) + static_cast<const BYTE*>(sid)[1] * sizeof(DWORD);
}

BOOL EqualSid(PSID first, PSID second) {
    return GetLengthSid(first) == GetLengthSid(second) &&
           std::memcmp(first, second, GetLengthSid(first)) == 0;
}

BOOL InitializeAcl(PACL acl, DWORD size, DWORD revision) {
    if (size < sizeof(ACL))
        return failWith(ERROR_INSUFFICIENT_BUFFER);
    if (size > 0xFFFF || revision != ACL_REVISION)
        return failWith(ERROR_INVALID_PARAMETER);
    *acl = {static_cast<BYTE>(revision), 0, static_cast<WORD>(size), 0, 0};
    return TRUE;
}

BOOL AddAce(PACL acl, DWORD, DWORD position, LPVOID entries, DWORD size) {
    BYTE* run = static_cast<BYTE*>(entries);
    WORD count = 0;
    for (BYTE* entry = run; entry != run + size; ++count) {
        entry = skipEntries(entry, run + size, 1);
        if (!entry)
            return failWith(ERROR_INVALID_PARAMETER);
    }
    BYTE* end = findEntry(acl, acl->AceCount);
    if (!end)
        return failWith(ERROR_INVALID_ACL);
    if (size > static_cast<DWORD>(reinterpret_cast<BYTE*>(acl) + acl->AclSize - end))
        return failWith(ERROR_ALLOTTED_SPACE_EXCEEDED);
    BYTE* place = position < acl->AceCount ? findEntry(acl, position) : end;
    std::memmove(place + size, place, static_cast<std::size_t>(end - place));
    std::memcpy(place, run, size);
    acl->AceCount = static_cast<WORD>(acl->AceCount + count);
    return TRUE;
}

BOOL GetAce(PACL acl, DWORD index, LPVOID* entry) {
    if (index >= acl->AceCount)
        return failWith(ERROR_INVALID_PARAMETER);
    *entry = findEntry(acl, index);
    return *entry ? TRUE : failWith(ERROR_INVALID_ACL);
}

BOOL InitializeSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor, DWORD revision) {
    if (revision != SECURITY_DESCRIPTOR_REVISION)
        return failWith(ERROR_UNKNOWN_REVISION);
    *static_cast<SECURITY_DESCRIPTOR*>(descriptor) = {
        SECURITY_DESCRIPTOR_REVISION, 0, 0, nullptr, nullptr, nullptr, nullptr};
    return TRUE;
}

BOOL SetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, BOOL present, PACL dacl,
                               BOOL defaulted) {
    auto& target = *static_cast<SECURITY_DESCRIPTOR*>(descriptor);
    target.Control &= static_cast<WORD>(~(SE_DACL_PRESENT | SE_DACL_DEFAULTED));
    target.Dacl = nullptr;
    if (present) {
        target.Control |= defaulted ? SE_DACL_PRESENT | SE_DACL_DEFAULTED : SE_DACL_PRESENT;
        target.Dacl = dacl;
    }
    return TRUE;
}

BOOL GetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, LPBOOL present, PACL* dacl,
                               LPBOOL defaulted) {
    const auto& source = *static_cast<const SECURITY_DESCRIPTOR*>(descriptor);
    *present = (source.Control & SE_DACL_PRESENT) != 0;
    if (*present) {
        *dacl = source.Dacl;
        *defaulted = (source.Control & SE_DACL_DEFAULTED) != 0;
    }
    return TRUE;
}

void BuildTrusteeWithSidW(TRUSTEE_W* trustee, PSID sid) {
    *trustee = {nullptr, NO_MULTIPLE_TRUSTEE, TRUSTEE_IS_SID, TRUSTEE_IS_UNKNOWN,
                static_cast<LPWSTR>(sid)};
}

DWORD SetEntriesInAclW(ULONG count, EXPLICIT_ACCESS_W* entries, PACL oldAcl, PACL* newAcl) {
    if (oldAcl)
        return ERROR_NOT_SUPPORTED;
    std::vector<Entry> denials;
    std::vector<Entry> grants;
    for (ULONG i = 0; i < count; ++i) {
        const EXPLICIT_ACCESS_W& source = entries[i];
        const bool denies = source.grfAccessMode == DENY_ACCESS;
        Entry entry{denies ? ACCESS_DENIED_ACE_TYPE : ACCESS_ALLOWED_ACE_TYPE,
                    static_cast<BYTE>(source.grfInheritance), source.grfAccessPermissions,
                    source.Trustee.ptstrName};
        // Setting replaces what the list holds of the account.
        if (source.grfAccessMode == SET_ACCESS) {
            auto isSame = [&](const Entry& other) { return EqualSid(other.sid, entry.sid); };
            std::erase_if(denials, isSame);
            std::erase_if(grants, isSame);
        }
        (denies ? denials : grants).push_back(entry);
    }
    denials.insert(denials.end(), grants.begin(), grants.end());
    DWORD size = sizeof(ACL);
    for (const Entry& entry : denials)
        size += entry.size();
    auto* acl = static_cast<PACL>(LocalAlloc(LPTR, size));
    if (!acl)
        return ERROR_NOT_ENOUGH_MEMORY;
    if (!InitializeAcl(acl, size, ACL_REVISION)) {
        LocalFree(acl);
        return GetLastError();
    }
    BYTE* target = reinterpret_cast<BYTE*>(acl) + sizeof(ACL);
    for (const Entry& entry : denials) {
        entry.writeTo(target);
        target += entry.size();
    }
    acl->AceCount = static_cast<WORD>(denials.size());
    *newAcl = acl;
    return ERROR_SUCCESS;
}
