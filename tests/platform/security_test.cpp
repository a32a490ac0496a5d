/*
 * Checks users, tokens, account lookups, file access lists and privileges through the Win32
 * security calls. Small helpers turn identifiers into names and back, so that the tests can
 * compare readable accounts instead of binary data. The platform's control functions switch the
 * user of a thread or of the whole process, and the tests then look at what the calls report for
 * that user. Many calls are made twice, first for the size and then for the data, and the last
 * error has to be read before another call can change it.
 */
#include <aclapi.h>
#include <gmock/gmock.h>
#include <platform/control.h>
#include <windows.h>

#include <fstream>
#include <thread>

#include "support/platform_test.h"

namespace {

using SecurityTest = PlatformTest;

std::u16string userName() {
    std::u16string name(257, 0);
    DWORD size = 257;
    EXPECT_TRUE(GetUserNameW(name.data(), &size));
    // The returned size counts the terminator: "tester" gives 7, of which 6 are kept.
    name.resize(size - 1);
    return name;
}

std::vector<BYTE> wellKnownSid(WELL_KNOWN_SID_TYPE type) {
    DWORD size = 0;
    // Without a buffer the call must fail and leave the needed size behind, which the second call
    // relies on.
    EXPECT_FALSE(CreateWellKnownSid(type, nullptr, nullptr, &size));
    EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
    std::vector<BYTE> sid(size);
    EXPECT_TRUE(CreateWellKnownSid(type, nullptr, sid.data(), &size));
    return sid;
}

// "domain\name", or empty for an identifier of nobody.
std::u16string accountOf(PSID sid) {
    DWORD nameSize = 0;
    DWORD domainSize = 0;
    SID_NAME_USE use;
    // Fails either way: for an unknown identifier with ERROR_NONE_MAPPED, otherwise because there
    // are no buffers, and then both sizes are set.
    EXPECT_FALSE(LookupAccountSidW(nullptr, sid, nullptr, &nameSize, nullptr, &domainSize, &use));
    if (GetLastError() == ERROR_NONE_MAPPED)
        return {};
    std::u16string name(nameSize, 0);
    std::u16string domain(domainSize, 0);
    EXPECT_TRUE(
        LookupAccountSidW(nullptr, sid, name.data(), &nameSize, domain.data(), &domainSize, &use));
    // On success the sizes no longer count the terminators, so this cuts them off. An account
    // without a domain keeps the backslash, as in "\Everyone".
    return domain.substr(0, domainSize) + u'\\' + name.substr(0, nameSize);
}

TEST_F(SecurityTest, ThreadsWorkForTheirClients) {
    HANDLE token = nullptr;
    // A thread that works for nobody has no token of its own, and the call does not fall back to
    // that of the process.
    EXPECT_FALSE(OpenThreadToken(GetCurrentThread(), TOKEN_QUERY, TRUE, &token));
    EXPECT_EQ(GetLastError(), ERROR_NO_TOKEN);

    platform::setThreadUser(u"client");
    EXPECT_EQ(userName(), u"client");
    // A new thread starts as the user of the process and does not inherit the client from its
    // creator.
    std::thread([] { EXPECT_EQ(userName(), u"tester"); }).join();
    ASSERT_TRUE(OpenThreadToken(GetCurrentThread(), TOKEN_QUERY, TRUE, &token));
    TOKEN_TYPE type;
    DWORD size = 0;
    EXPECT_TRUE(GetTokenInformation(token, TokenType, &type, sizeof type, &size));
    EXPECT_EQ(type, TokenImpersonation);
    platform::setThreadUser(u"");
    EXPECT_EQ(userName(), u"tester");

    // Asked after the thread has gone back to its own user: the open token must still name the
    // client.
    EXPECT_FALSE(GetTokenInformation(token, TokenUser, nullptr, 0, &size));
    EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
    std::vector<BYTE> user(size);
    EXPECT_TRUE(GetTokenInformation(token, TokenUser, user.data(), size, &size));
    // The structure points to an identifier within the same block, so user has to outlive this
    // use.
    EXPECT_EQ(accountOf(reinterpret_cast<TOKEN_USER*>(user.data())->User.Sid),
              u"WORKGROUP\\client");
    CloseHandle(token);
}

TEST_F(SecurityTest, AccountsAndIdentifiersLeadToEachOther) {
    EXPECT_EQ(accountOf(wellKnownSid(WinLocalSystemSid).data()), u"NT AUTHORITY\\SYSTEM");
    EXPECT_EQ(accountOf(wellKnownSid(WinWorldSid).data()), u"\\Everyone");

    // Goes from name to identifier and back, so the result shows the stored spelling and domain
    // whatever was typed. A failed lookup gives an empty string.
    auto lookUp = [](const WCHAR* name) {
        BYTE sid[SECURITY_MAX_SID_SIZE];
        WCHAR domain[MAX_PATH];
        DWORD sidSize = sizeof sid;
        DWORD domainSize = MAX_PATH;
        SID_NAME_USE use;
        return LookupAccountNameW(nullptr, name, sid, &sidSize, domain, &domainSize, &use)
                   ? accountOf(sid)
                   : std::u16string();
    };
    EXPECT_EQ(lookUp(u"TESTER"), u"WORKGROUP\\tester");
    EXPECT_EQ(lookUp(u"builtin\\users"), u"BUILTIN\\Users");
    // The account exists, but a wrong domain must not be ignored.
    EXPECT_EQ(lookUp(u"elsewhere\\tester"), u"");
    EXPECT_EQ(lookUp(u"nobody at all"), u"");
}

TEST_F(SecurityTest, FilesKeepOwnerAndAccessList) {
    // Writes through the host's file system to the place that the calls below know as C:\secured.
    std::ofstream(rootFolder() + "/c/secured") << "x";
    WCHAR path[] = u"C:\\secured";
    std::vector<BYTE> users = wellKnownSid(WinBuiltinUsersSid);
    std::vector<BYTE> system = wellKnownSid(WinLocalSystemSid);
    EXPLICIT_ACCESS_W entries[] = {
        {GENERIC_ALL, SET_ACCESS, SUB_CONTAINERS_AND_OBJECTS_INHERIT, {}},
        {GENERIC_READ, SET_ACCESS, NO_INHERITANCE, {}},
        {DELETE, DENY_ACCESS, NO_INHERITANCE, {}},
    };
    // A trustee keeps just the pointer, so both identifier vectors must live until the list is
    // built.
    BuildTrusteeWithSidW(&entries[0].Trustee, system.data());
    BuildTrusteeWithSidW(&entries[1].Trustee, users.data());
    BuildTrusteeWithSidW(&entries[2].Trustee, users.data());
    PACL acl = nullptr;
    // Allocates the list, which LocalFree releases once it is stored with the file.
    ASSERT_EQ(SetEntriesInAclW(3, entries, nullptr, &acl), ERROR_SUCCESS);
    EXPECT_EQ(SetNamedSecurityInfoW(path, SE_FILE_OBJECT, OWNER_SECURITY_INFORMATION, system.data(),
                                    nullptr, nullptr, nullptr),
              ERROR_SUCCESS);
    // Sets the list separately from the owner. The check of the owner below shows that this call
    // left it alone.
    EXPECT_EQ(SetNamedSecurityInfoW(path, SE_FILE_OBJECT,
                                    DACL_SECURITY_INFORMATION | PROTECTED_DACL_SECURITY_INFORMATION,
                                    nullptr, nullptr, acl, nullptr),
              ERROR_SUCCESS);
    LocalFree(acl);

    // Both will point into the descriptor, so it is freed after the last comparison.
    PSID owner = nullptr;
    PACL stored = nullptr;
    PSECURITY_DESCRIPTOR descriptor = nullptr;
    ASSERT_EQ(GetNamedSecurityInfoW(path, SE_FILE_OBJECT,
                                    OWNER_SECURITY_INFORMATION | DACL_SECURITY_INFORMATION, &owner,
                                    nullptr, &stored, nullptr, &descriptor),
              ERROR_SUCCESS);
    EXPECT_TRUE(EqualSid(owner, system.data()));
    EXPECT_TRUE(static_cast<SECURITY_DESCRIPTOR*>(descriptor)->Control & SE_DACL_PROTECTED);
    // The order differs from the one given: the denying entry moves to the front, and the two
    // allowing ones keep their order. Flags 3 is object inheritance, 1, plus container
    // inheritance, 2. The generic rights come back unmapped.
    struct {
        BYTE type;
        BYTE flags;
        DWORD mask;
        PSID sid;
    } expected[] = {{ACCESS_DENIED_ACE_TYPE, 0, DELETE, users.data()},
                    {ACCESS_ALLOWED_ACE_TYPE, 3, GENERIC_ALL, system.data()},
                    {ACCESS_ALLOWED_ACE_TYPE, 0, GENERIC_READ, users.data()}};
    // Stops here on a mismatch, since the loop relies on having as many entries as expected.
    ASSERT_EQ(stored->AceCount, std::size(expected));
    for (DWORD i = 0; i < std::size(expected); ++i) {
        LPVOID entry = nullptr;
        ASSERT_TRUE(GetAce(stored, i, &entry));
        // Denying entries have the same layout as allowing ones, so one cast serves both. The
        // identifier begins at SidStart.
        auto& ace = *static_cast<ACCESS_ALLOWED_ACE*>(entry);
        EXPECT_EQ(ace.Header.AceType, expected[i].type);
        EXPECT_EQ(ace.Header.AceFlags, expected[i].flags);
        EXPECT_EQ(ace.Mask, expected[i].mask);
        EXPECT_TRUE(EqualSid(&ace.SidStart, expected[i].sid));
    }
    LocalFree(descriptor);
    WCHAR missing[] = u"C:\\missing";
    EXPECT_EQ(SetNamedSecurityInfoW(missing, SE_FILE_OBJECT, OWNER_SECURITY_INFORMATION,
                                    system.data(), nullptr, nullptr, nullptr),
              ERROR_FILE_NOT_FOUND);
}

TEST_F(SecurityTest, OnlyAdministratorsTakeOwnership) {
    platform::setLimitedUsers({u"guest"});
    // The same steps for an administrator and then for a limited user, who differ just in the last
    // error.
    for (const char16_t* user : {u"tester", u"guest"}) {
        platform::setProcessUser(user);
        HANDLE token = nullptr;
        ASSERT_TRUE(OpenProcessToken(GetCurrentProcess(), TOKEN_ADJUST_PRIVILEGES, &token));
        TOKEN_PRIVILEGES privileges{1, {{{}, SE_PRIVILEGE_ENABLED}}};
        ASSERT_TRUE(
            LookupPrivilegeValueW(nullptr, SE_TAKE_OWNERSHIP_NAME, &privileges.Privileges[0].Luid));
        // Succeeds even when the privilege was not granted. Only the last error tells, so nothing
        // may come between the two checks.
        EXPECT_TRUE(AdjustTokenPrivileges(token, FALSE, &privileges, 0, nullptr, nullptr));
        // Compares the text, as comparing two char16_t pointers would compare addresses.
        EXPECT_EQ(GetLastError(),
                  user == std::u16string(u"guest") ? ERROR_NOT_ALL_ASSIGNED : ERROR_SUCCESS);
        CloseHandle(token);
    }
}

}  // namespace
