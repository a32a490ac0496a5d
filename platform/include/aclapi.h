// Access lists made from entries, and the owner and access list of files.
#pragma once

#include <securitybaseapi.h>

enum ACCESS_MODE { GRANT_ACCESS = 1, SET_ACCESS = 2, DENY_ACCESS = 3 };

inline constexpr DWORD NO_INHERITANCE = 0;
inline constexpr DWORD SUB_CONTAINERS_AND_OBJECTS_INHERIT = 3;

enum MULTIPLE_TRUSTEE_OPERATION { NO_MULTIPLE_TRUSTEE };
enum TRUSTEE_FORM { TRUSTEE_IS_SID };
enum TRUSTEE_TYPE { TRUSTEE_IS_UNKNOWN };

struct TRUSTEE_W {
    TRUSTEE_W* pMultipleTrustee;
    MULTIPLE_TRUSTEE_OPERATION MultipleTrusteeOperation;
    TRUSTEE_FORM TrusteeForm;
    TRUSTEE_TYPE TrusteeType;
    // The SID, for TRUSTEE_IS_SID.
    LPWSTR ptstrName;
};

struct EXPLICIT_ACCESS_W {
    DWORD grfAccessPermissions;
    ACCESS_MODE grfAccessMode;
    DWORD grfInheritance;
    TRUSTEE_W Trustee;
};

PLATFORM_API void BuildTrusteeWithSidW(TRUSTEE_W* trustee, PSID sid);
// Denials come first. There must be no old list. LocalFree frees the new one.
PLATFORM_API DWORD SetEntriesInAclW(ULONG count, EXPLICIT_ACCESS_W* entries, PACL oldAcl,
                                    PACL* newAcl);

enum SE_OBJECT_TYPE { SE_FILE_OBJECT = 1 };
using SECURITY_INFORMATION = DWORD;

inline constexpr SECURITY_INFORMATION OWNER_SECURITY_INFORMATION = 0x00000001;
inline constexpr SECURITY_INFORMATION DACL_SECURITY_INFORMATION = 0x00000004;
inline constexpr SECURITY_INFORMATION UNPROTECTED_DACL_SECURITY_INFORMATION = 0x20000000;
inline constexpr SECURITY_INFORMATION PROTECTED_DACL_SECURITY_INFORMATION = 0x80000000;

// Both answer the error code. A file keeps what was set; the platform enforces none of it.
PLATFORM_API DWORD SetNamedSecurityInfoW(LPWSTR path, SE_OBJECT_TYPE type,
                                         SECURITY_INFORMATION information, PSID owner, PSID group,
                                         PACL dacl, PACL sacl);
// Owner and list point into the descriptor, which LocalFree frees.
PLATFORM_API DWORD GetNamedSecurityInfoW(LPCWSTR path, SE_OBJECT_TYPE type,
                                         SECURITY_INFORMATION information, PSID* owner, PSID* group,
                                         PACL* dacl, PACL* sacl, PSECURITY_DESCRIPTOR* descriptor);
