#include "security/accounts.h"

#include <platform/control.h>
#include <winerror.h>

#include <algorithm>
#include <cstring>
#include <mutex>
#include <optional>
#include <string_view>

#include "system/last_error.h"
#include "text/fold_name.h"

namespace platform {
namespace {

struct WellKnownAccount {
    WELL_KNOWN_SID_TYPE type;
    SID_NAME_USE use;
    const char16_t* name;
    const char16_t* domain;
    SID_IDENTIFIER_AUTHORITY authority;
    std::vector<DWORD> subAuthorities;
};

const std::vector<WellKnownAccount>& wellKnownAccounts() {
    static const std::vector<WellKnownAccount> accounts = {
        {WinWorldSid, SidTypeWellKnownGroup, u"Everyone", u"", SECURITY_WORLD_SID_AUTHORITY, {0}},
        {WinCreatorOwnerSid,
         SidTypeWellKnownGroup,
         u"CREATOR OWNER",
         u"",
         SECURITY_CREATOR_SID_AUTHORITY,
         {0}},
        {WinAuthenticatedUserSid,
         SidTypeWellKnownGroup,
         u"Authenticated Users",
         u"NT AUTHORITY",
         SECURITY_NT_AUTHORITY,
         {11}},
        {WinLocalSystemSid,
         SidTypeWellKnownGroup,
         u"SYSTEM",
         u"NT AUTHORITY",
         SECURITY_NT_AUTHORITY,
         {SECURITY_LOCAL_SYSTEM_RID}},
        {WinBuiltinAdministratorsSid,
         SidTypeAlias,
         u"Administrators",
         u"BUILTIN",
         SECURITY_NT_AUTHORITY,
         {SECURITY_BUILTIN_DOMAIN_RID, DOMAIN_ALIAS_RID_ADMINS}},
        {WinBuiltinUsersSid,
         SidTypeAlias,
         u"Users",
         u"BUILTIN",
         SECURITY_NT_AUTHORITY,
         {SECURITY_BUILTIN_DOMAIN_RID, 545}},
    };
    return accounts;
}

std::mutex usersLock;
std::vector<Account> users;
std::vector<std::u16string> limitedUsers;

std::vector<BYTE> makeSid(const SID_IDENTIFIER_AUTHORITY& authority,
                          const std::vector<DWORD>& subAuthorities) {
    std::vector<BYTE> sid(offsetof(SID, SubAuthority) + subAuthorities.size() * sizeof(DWORD));
    sid[0] = 1;
    sid[1] = static_cast<BYTE>(subAuthorities.size());
    std::memcpy(&sid[offsetof(SID, IdentifierAuthority)], &authority, sizeof authority);
    std::memcpy(&sid[offsetof(SID, SubAuthority)], subAuthorities.data(),
                subAuthorities.size() * sizeof(DWORD));
    return sid;
}

// The same for every process and however the name is spelled.
DWORD hashName(std::u16string_view name) {
    DWORD hash = 2166136261;
    for (char16_t unit : foldName(name))
        hash = (hash ^ unit) * 16777619;
    return hash;
}

std::vector<BYTE> sidOfUser(const Account& account) {
    constexpr DWORD localAccounts = 21;
    constexpr DWORD firstUser = 1000;
    DWORD domain = hashName(account.domain);
    return makeSid(SECURITY_NT_AUTHORITY,
                   {localAccounts, domain, ~domain, domain ^ 0x5A5A5A5A,
                    firstUser + hashName(account.name) % (0xFFFFFFFF - firstUser)});
}

struct Found {
    Account account;
    SID_NAME_USE use;
    std::vector<BYTE> sid;
};

template <class Matches>
std::optional<Found> findAccount(Matches matches) {
    for (const WellKnownAccount& known : wellKnownAccounts()) {
        Found found{
            {known.name, known.domain}, known.use, makeSid(known.authority, known.subAuthorities)};
        if (matches(found))
            return found;
    }
    std::lock_guard lock(usersLock);
    for (const Account& user : users) {
        Found found{user, SidTypeUser, sidOfUser(user)};
        if (matches(found))
            return found;
    }
    return std::nullopt;
}

// "name" or "domain\name".
std::optional<Found> findAccountNamed(std::u16string_view text) {
    rememberAccount(processAccount());
    std::size_t separator = text.find(u'\\');
    std::u16string_view name = separator == text.npos ? text : text.substr(separator + 1);
    return findAccount([&](const Found& found) {
        return sameName(found.account.name, name) &&
               (separator == text.npos ||
                sameName(found.account.domain, text.substr(0, separator)));
    });
}

// The size is in characters: with the final zero when the text doesn't fit, without it when it
// does.
bool copyText(const std::u16string& text, LPWSTR target, LPDWORD size) {
    if (!target || *size <= text.size()) {
        *size = static_cast<DWORD>(text.size() + 1);
        return false;
    }
    target[text.copy(target, text.size())] = 0;
    *size = static_cast<DWORD>(text.size());
    return true;
}

bool copySid(const std::vector<BYTE>& sid, PSID target, LPDWORD size) {
    bool fits = target && *size >= sid.size();
    *size = static_cast<DWORD>(sid.size());
    if (fits)
        std::memcpy(target, sid.data(), sid.size());
    return fits;
}

}  // namespace

std::vector<BYTE> sidOfAccount(const Account& account) {
    auto found = findAccountNamed(account.name);
    return found && found->use != SidTypeUser ? found->sid : sidOfUser(account);
}

void rememberAccount(const Account& account) {
    std::lock_guard lock(usersLock);
    bool isKnown = std::any_of(users.begin(), users.end(), [&](const Account& user) {
        return sameName(user.name, account.name) && sameName(user.domain, account.domain);
    });
    if (!isKnown)
        users.push_back(account);
}

void setLimitedUsers(const std::vector<std::u16string>& names) {
    std::lock_guard lock(usersLock);
    limitedUsers = names;
}

bool isAdministrator(const Account& account) {
    std::lock_guard lock(usersLock);
    return std::none_of(limitedUsers.begin(), limitedUsers.end(),
                        [&](const std::u16string& name) { return sameName(name, account.name); });
}

}  // namespace platform

BOOL CreateWellKnownSid(WELL_KNOWN_SID_TYPE type, PSID, PSID sid, LPDWORD size) {
    for (const auto& known : platform::wellKnownAccounts())
        if (known.type == type) {
            if (platform::copySid(platform::makeSid(known.authority, known.subAuthorities), sid,
                                  size))
                return TRUE;
            return platform::failWith(ERROR_INSUFFICIENT_BUFFER);
        }
    return platform::failWith(ERROR_INVALID_PARAMETER);
}

BOOL LookupAccountSidW(LPCWSTR, PSID sid, LPWSTR name, LPDWORD nameSize, LPWSTR domain,
                       LPDWORD domainSize, PSID_NAME_USE use) {
    platform::rememberAccount(platform::processAccount());
    auto found = platform::findAccount([&](const platform::Found& candidate) {
        return candidate.sid.size() == GetLengthSid(sid) &&
               std::memcmp(candidate.sid.data(), sid, candidate.sid.size()) == 0;
    });
    if (!found)
        return platform::failWith(ERROR_NONE_MAPPED);
    bool nameFits = platform::copyText(found->account.name, name, nameSize);
    bool domainFits = platform::copyText(found->account.domain, domain, domainSize);
    if (!nameFits || !domainFits)
        return platform::failWith(ERROR_INSUFFICIENT_BUFFER);
    *use = found->use;
    return TRUE;
}

BOOL LookupAccountNameW(LPCWSTR, LPCWSTR account, PSID sid, LPDWORD sidSize, LPWSTR domain,
                        LPDWORD domainSize, PSID_NAME_USE use) {
    auto found = platform::findAccountNamed(account);
    if (!found)
        return platform::failWith(ERROR_NONE_MAPPED);
    bool sidFits = platform::copySid(found->sid, sid, sidSize);
    bool domainFits = platform::copyText(found->account.domain, domain, domainSize);
    if (!sidFits || !domainFits)
        return platform::failWith(ERROR_INSUFFICIENT_BUFFER);
    *use = found->use;
    return TRUE;
}
