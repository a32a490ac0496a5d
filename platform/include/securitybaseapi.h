// Tokens, identities, access lists and security descriptors.
#pragma once

#include <windef.h>
#include <winnt.h>

inline constexpr DWORD TOKEN_DUPLICATE = 0x0002;
inline constexpr DWORD TOKEN_IMPERSONATE = 0x0004;
inline constexpr DWORD TOKEN_QUERY = 0x0008;
inline constexpr DWORD TOKEN_ADJUST_PRIVILEGES = 0x0020;

struct SID_IDENTIFIER_AUTHORITY {
    BYTE Value[6];
};

inline constexpr SID_IDENTIFIER_AUTHORITY SECURITY_WORLD_SID_AUTHORITY{{0, 0, 0, 0, 0, 1}};
inline constexpr SID_IDENTIFIER_AUTHORITY SECURITY_CREATOR_SID_AUTHORITY{{0, 0, 0, 0, 0, 3}};
inline constexpr SID_IDENTIFIER_AUTHORITY SECURITY_NT_AUTHORITY{{0, 0, 0, 0, 0, 5}};

inline constexpr DWORD SECURITY_LOCAL_SYSTEM_RID = 18;
inline constexpr DWORD SECURITY_BUILTIN_DOMAIN_RID = 32;
inline constexpr DWORD DOMAIN_ALIAS_RID_ADMINS = 544;

struct SID {
    BYTE Revision;
    BYTE SubAuthorityCount;
    SID_IDENTIFIER_AUTHORITY IdentifierAuthority;
    DWORD SubAuthority[1];
};
using PSID = void*;

inline constexpr DWORD SECURITY_MAX_SID_SIZE = 68;

enum SID_NAME_USE { SidTypeUser = 1, SidTypeAlias = 4, SidTypeWellKnownGroup = 5 };
using PSID_NAME_USE = SID_NAME_USE*;

enum WELL_KNOWN_SID_TYPE {
    WinWorldSid = 1,
    WinCreatorOwnerSid = 3,
    WinAuthenticatedUserSid = 17,
    WinLocalSystemSid = 22,
    WinBuiltinAdministratorsSid = 26,
    WinBuiltinUsersSid = 27
};

PLATFORM_API BOOL EqualSid(PSID first, PSID second);
PLATFORM_API DWORD GetLengthSid(PSID sid);
PLATFORM_API BOOL CreateWellKnownSid(WELL_KNOWN_SID_TYPE type, PSID domain, PSID sid, LPDWORD size);
PLATFORM_API BOOL LookupAccountSidW(LPCWSTR system, PSID sid, LPWSTR name, LPDWORD nameSize,
                                    LPWSTR domain, LPDWORD domainSize, PSID_NAME_USE use);
PLATFORM_API BOOL LookupAccountNameW(LPCWSTR system, LPCWSTR account, PSID sid, LPDWORD sidSize,
                                     LPWSTR domain, LPDWORD domainSize, PSID_NAME_USE use);

inline constexpr DWORD ACL_REVISION = 2;
inline constexpr BYTE ACCESS_ALLOWED_ACE_TYPE = 0;
inline constexpr BYTE ACCESS_DENIED_ACE_TYPE = 1;
inline constexpr BYTE OBJECT_INHERIT_ACE = 1;
inline constexpr BYTE CONTAINER_INHERIT_ACE = 2;

struct ACL {
    BYTE AclRevision;
    BYTE Sbz1;
    WORD AclSize;
    WORD AceCount;
    WORD Sbz2;
};
using PACL = ACL*;

struct ACE_HEADER {
    BYTE AceType;
    BYTE AceFlags;
    WORD AceSize;
};

// The entry's SID begins at SidStart.
struct ACCESS_ALLOWED_ACE {
    ACE_HEADER Header;
    DWORD Mask;
    DWORD SidStart;
};

PLATFORM_API BOOL InitializeAcl(PACL acl, DWORD size, DWORD revision);
// Inserts a run of entries before the one at `position`; MAXDWORD appends it.
PLATFORM_API BOOL AddAce(PACL acl, DWORD revision, DWORD position, LPVOID entries, DWORD size);
PLATFORM_API BOOL GetAce(PACL acl, DWORD index, LPVOID* entry);

inline constexpr DWORD SECURITY_DESCRIPTOR_REVISION = 1;
inline constexpr WORD SE_DACL_PRESENT = 0x0004;
inline constexpr WORD SE_DACL_DEFAULTED = 0x0008;
// Nothing is inherited from the folder above.
inline constexpr WORD SE_DACL_PROTECTED = 0x1000;

struct SECURITY_DESCRIPTOR {
    BYTE Revision;
    BYTE Sbz1;
    WORD Control;
    PSID Owner;
    PSID Group;
    PACL Sacl;
    PACL Dacl;
};
using PSECURITY_DESCRIPTOR = void*;

PLATFORM_API BOOL InitializeSecurityDescriptor(PSECURITY_DESCRIPTOR descriptor, DWORD revision);
PLATFORM_API BOOL SetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, BOOL present,
                                            PACL dacl, BOOL defaulted);
PLATFORM_API BOOL GetSecurityDescriptorDacl(PSECURITY_DESCRIPTOR descriptor, LPBOOL present,
                                            PACL* dacl, LPBOOL defaulted);

enum TOKEN_INFORMATION_CLASS { TokenUser = 1, TokenType = 8 };
enum TOKEN_TYPE { TokenPrimary = 1, TokenImpersonation = 2 };

struct SID_AND_ATTRIBUTES {
    PSID Sid;
    DWORD Attributes;
};
struct TOKEN_USER {
    SID_AND_ATTRIBUTES User;
};

PLATFORM_API BOOL GetTokenInformation(HANDLE token, TOKEN_INFORMATION_CLASS kind,
                                      LPVOID information, DWORD size, LPDWORD needed);
// The user for whom the calling thread works. The size counts characters with the final zero.
PLATFORM_API BOOL GetUserNameW(LPWSTR name, LPDWORD size);

struct LUID {
    DWORD LowPart;
    LONG HighPart;
};
using PLUID = LUID*;

struct LUID_AND_ATTRIBUTES {
    LUID Luid;
    DWORD Attributes;
};
struct TOKEN_PRIVILEGES {
    DWORD PrivilegeCount;
    LUID_AND_ATTRIBUTES Privileges[1];
};
using PTOKEN_PRIVILEGES = TOKEN_PRIVILEGES*;

inline constexpr DWORD SE_PRIVILEGE_ENABLED = 2;
#define SE_TAKE_OWNERSHIP_NAME u"SeTakeOwnershipPrivilege"

PLATFORM_API BOOL LookupPrivilegeValueW(LPCWSTR system, LPCWSTR name, PLUID value);
// Succeeds with the last error ERROR_NOT_ALL_ASSIGNED when the account lacks a privilege.
PLATFORM_API BOOL AdjustTokenPrivileges(HANDLE token, BOOL disableAll, PTOKEN_PRIVILEGES state,
                                        DWORD size, PTOKEN_PRIVILEGES previous, LPDWORD needed);
