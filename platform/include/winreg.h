// The registry. Its functions answer the error code and leave the thread's last error alone.
#pragma once

#include <minwinbase.h>
#include <windef.h>
#include <winnt.h>

using REGSAM = DWORD;

// Opens, reads, writes and lists registry keys. A caller starts from a predefined root or from
// RegOpenCurrentUser, opens or creates a subkey with the rights it needs, works with the values
// and closes the key with RegCloseKey. Errors come back as the result and must be checked there,
// not through the last error.
#define PREDEFINED_KEY(number) \
    (reinterpret_cast<HKEY>(static_cast<LONG_PTR>(static_cast<LONG>(number))))
// The cast through LONG extends the sign, so with 64-bit pointers this root is 0xFFFFFFFF80000001.
// Without it the upper half would be zero and the handle a different one.
#define HKEY_CURRENT_USER PREDEFINED_KEY(0x80000001)
#define HKEY_LOCAL_MACHINE PREDEFINED_KEY(0x80000002)
#define HKEY_USERS PREDEFINED_KEY(0x80000003)

inline constexpr DWORD REG_NONE = 0;
inline constexpr DWORD REG_SZ = 1;
inline constexpr DWORD REG_EXPAND_SZ = 2;
inline constexpr DWORD REG_BINARY = 3;
inline constexpr DWORD REG_DWORD = 4;
// Texts that each end with a zero, then one more zero: "a" and "b" take 5 characters, or 10 bytes.
inline constexpr DWORD REG_MULTI_SZ = 7;

inline constexpr DWORD REG_OPTION_NON_VOLATILE = 0;
inline constexpr DWORD REG_OPTION_VOLATILE = 1;
inline constexpr DWORD REG_CREATED_NEW_KEY = 1;
inline constexpr DWORD REG_OPENED_EXISTING_KEY = 2;

inline constexpr REGSAM KEY_QUERY_VALUE = 0x0001;
inline constexpr REGSAM KEY_SET_VALUE = 0x0002;
inline constexpr REGSAM KEY_ENUMERATE_SUB_KEYS = 0x0008;
// Contains READ_CONTROL, KEY_QUERY_VALUE and KEY_ENUMERATE_SUB_KEYS, but not KEY_SET_VALUE.
inline constexpr REGSAM KEY_READ = 0x20019;
inline constexpr REGSAM KEY_WRITE = 0x20006;
inline constexpr REGSAM KEY_ALL_ACCESS = 0xF003F;

PLATFORM_API LSTATUS RegCreateKeyExW(HKEY key, LPCWSTR subkey, DWORD reserved, LPWSTR keyClass,
                                     DWORD options, REGSAM access, const SECURITY_ATTRIBUTES*,
                                     HKEY* opened, DWORD* disposition);
PLATFORM_API LSTATUS RegOpenKeyExW(HKEY key, LPCWSTR subkey, DWORD options, REGSAM access,
                                   HKEY* opened);
// The hive of the user whose token the thread carries.
PLATFORM_API LSTATUS RegOpenCurrentUser(REGSAM access, HKEY* opened);
PLATFORM_API LSTATUS RegCloseKey(HKEY key);
PLATFORM_API LSTATUS RegDeleteKeyW(HKEY key, LPCWSTR subkey);

// The size is in bytes and, for texts, includes the closing zero: "A4" takes 6.
PLATFORM_API LSTATUS RegSetValueExW(HKEY key, LPCWSTR name, DWORD reserved, DWORD type,
                                    const BYTE* data, DWORD size);
PLATFORM_API LSTATUS RegQueryValueExW(HKEY key, LPCWSTR name, DWORD* reserved, DWORD* type,
                                      BYTE* data, DWORD* size);
PLATFORM_API LSTATUS RegDeleteValueW(HKEY key, LPCWSTR name);

// The times of keys aren't kept: `lastWrite` is left as it is, here and below.
// Both list in the order of creation.
PLATFORM_API LSTATUS RegEnumKeyExW(HKEY key, DWORD index, LPWSTR name, DWORD* length,
                                   DWORD* reserved, LPWSTR keyClass, DWORD* classLength,
                                   FILETIME* lastWrite);
// Going in, `length` is the capacity in characters; coming out, the name's length without its
// zero. Set it again before each call, or a longer name that follows won't fit.
PLATFORM_API LSTATUS RegEnumValueW(HKEY key, DWORD index, LPWSTR name, DWORD* length,
                                   DWORD* reserved, DWORD* type, BYTE* data, DWORD* size);
