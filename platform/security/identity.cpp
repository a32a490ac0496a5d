#include "security/identity.h"

#include <errhandlingapi.h>
#include <platform/control.h>
#include <processthreadsapi.h>
#include <pwd.h>
#include <securitybaseapi.h>
#include <unistd.h>
#include <winerror.h>

#include <cstring>
#include <mutex>
#include <optional>
#include <vector>

#include "security/accounts.h"
#include "system/kernel_object.h"
#include "system/last_error.h"
#include "text/utf.h"

namespace platform {
namespace {

constexpr char16_t defaultDomain[] = u"WORKGROUP";

Account hostAccount() {
    passwd entry;
    passwd* found = nullptr;
    char buffer[4096];
    getpwuid_r(geteuid(), &entry, buffer, sizeof buffer, &found);
    return {found ? toWide(found->pw_name) : u"user", defaultDomain};
}

std::mutex accountLock;
std::optional<Account> ownAccount;
thread_local std::optional<Account> clientAccount;

class Token : public KernelObject {
public:
    Token(Account account, TOKEN_TYPE type) : account(std::move(account)), type(type) {}
    const Account account;
    const TOKEN_TYPE type;
};

// Copies what the caller has room for, and tells how much that takes.
bool copyInformation(const void* source, DWORD length, LPVOID target, DWORD size, LPDWORD needed) {
    *needed = length;
    if (!target || size < length)
        return failWith(ERROR_INSUFFICIENT_BUFFER);
    std::memcpy(target, source, length);
    return true;
}

bool copyUser(const Account& account, LPVOID target, DWORD size, LPDWORD needed) {
    std::vector<BYTE> sid = sidOfAccount(account);
    std::vector<BYTE> block(sizeof(TOKEN_USER));
    block.insert(block.end(), sid.begin(), sid.end());
    if (!copyInformation(block.data(), static_cast<DWORD>(block.size()), target, size, needed))
        return false;
    *static_cast<TOKEN_USER*>(target) = {{static_cast<BYTE*>(target) + sizeof(TOKEN_USER), 0}};
    return true;
}

}  // namespace

Account processAccount() {
    std::lock_guard lock(accountLock);
    if (!ownAccount)
        ownAccount = hostAccount();
    return *ownAccount;
}

Account effectiveAccount() {
    return clientAccount ? *clientAccount : processAccount();
}

void setProcessUser(const std::u16string& name, const std::u16string& domain) {
    rememberAccount({name, domain});
    std::lock_guard lock(accountLock);
    ownAccount = {name, domain};
}

void setThreadUser(const std::u16string& name) {
    clientAccount.reset();
    if (name.empty())
        return;
    clientAccount = {name, processAccount().domain};
    rememberAccount(*clientAccount);
}

}  // namespace platform

using platform::Token;

BOOL OpenProcessToken(HANDLE process, DWORD, HANDLE* token) {
    if (process != GetCurrentProcess())
        return platform::failWith(ERROR_ACCESS_DENIED);
    *token =
        platform::openHandle(std::make_shared<Token>(platform::processAccount(), TokenPrimary));
    return TRUE;
}

BOOL OpenThreadToken(HANDLE thread, DWORD, BOOL, HANDLE* token) {
    if (thread != GetCurrentThread())
        return platform::failWith(ERROR_ACCESS_DENIED);
    if (!platform::clientAccount)
        return platform::failWith(ERROR_NO_TOKEN);
    *token =
        platform::openHandle(std::make_shared<Token>(*platform::clientAccount, TokenImpersonation));
    return TRUE;
}

BOOL GetTokenInformation(HANDLE handle, TOKEN_INFORMATION_CLASS kind, LPVOID information,
                         DWORD size, LPDWORD needed) {
    auto token = platform::findObject<Token>(handle);
    if (!token)
        return FALSE;
    switch (kind) {
        case TokenUser:
            return platform::copyUser(token->account, information, size, needed);
        case TokenType:
            return platform::copyInformation(&token->type, sizeof token->type, information, size,
                                             needed);
    }
    return platform::failWith(ERROR_INVALID_PARAMETER);
}

BOOL GetUserNameW(LPWSTR name, LPDWORD size) {
    std::u16string text = platform::effectiveAccount().name;
    const auto needed = static_cast<DWORD>(text.size() + 1);
    const bool fits = name && *size >= needed;
    *size = needed;
    if (!fits)
        return platform::failWith(ERROR_INSUFFICIENT_BUFFER);
    name[text.copy(name, text.size())] = 0;
    return TRUE;
}

BOOL LookupPrivilegeValueW(LPCWSTR, LPCWSTR name, PLUID value) {
    constexpr DWORD takeOwnership = 9;
    if (std::u16string_view(name) != SE_TAKE_OWNERSHIP_NAME)
        return platform::failWith(ERROR_NO_SUCH_PRIVILEGE);
    *value = {takeOwnership, 0};
    return TRUE;
}

// Administrators hold every privilege, others none.
BOOL AdjustTokenPrivileges(HANDLE handle, BOOL, PTOKEN_PRIVILEGES, DWORD, PTOKEN_PRIVILEGES,
                           LPDWORD) {
    auto token = platform::findObject<Token>(handle);
    if (!token)
        return FALSE;
    SetLastError(platform::isAdministrator(token->account) ? ERROR_SUCCESS
                                                           : ERROR_NOT_ALL_ASSIGNED);
    return TRUE;
}
