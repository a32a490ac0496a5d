// The module of the driver package that encodes job codes, user codes, passwords and stored values.
// It is made apart: these are its contracts. Its functions answer 0 for success.
#pragma once

#include <windef.h>

#include <optional>

#include "foundation/system/basic_types.h"

// A translator is made for one kind of translation. Without an output, `translate` tells its size.
struct JobCodeTranslator {
    INT(WINAPI* create)(DWORD kind, HANDLE* translator);
    INT(WINAPI* dispose)(HANDLE translator);
    INT(WINAPI* setInfo)(HANDLE translator, DWORD infoType, const void* block, DWORD blockSize);
    INT(WINAPI* translate)
    (HANDLE translator, const BYTE* input, DWORD inputSize, BYTE* output, DWORD outputSize,
     DWORD* resultSize);
};

// An interface of the module is a table of functions; a translator's four come first in theirs.
using GetJobCodeInterface = INT(WINAPI*)(DWORD id, const void** functions);
using DisposeJobCodeInterface = INT(WINAPI*)(const void* functions);

// What the module knows of a printer's user, by kind. Without a buffer, `get` tells the size.
inline constexpr DWORD jobCodeValuesId = 0x106;
struct JobCodeValues {
    const void* reserved[3];
    INT(WINAPI* open)(const WCHAR* printerName, HANDLE* context);
    INT(WINAPI* close)(HANDLE context);
    const void* reserved5;
    // Form 1 is wide text, 3 bytes.
    INT(WINAPI* get)
    (HANDLE context, DWORD kind, DWORD form, void* buffer, DWORD bufferSize, DWORD* size);
};

struct JC_DES04A_PARAMW {
    const WCHAR* lpszUserName;
    const WCHAR* lpszNetworkKey;
};
struct DDT_DES04A_PARAMW {
    const WCHAR* p_user_name;
    const WCHAR* p_driver_encryption_key;
};
struct JC_AES11A_PARAMW {
    const WCHAR* lpszUserName;
    const WCHAR* lpszNetworkKey;
};
struct JC_AES11A_PARAM {
    const BYTE* userName;
    DWORD userNameLength;
    const BYTE* networkKey;
    DWORD networkKeyLength;
};

std::u16string findJobCodeModule(HMODULE module);

// The key of what the driver itself keeps encoded.
struct JobCodeKey {
    BYTE part1[8];
    BYTE part2[7];
};
// None when the package has no valid one.
std::optional<JobCodeKey> readStorageKey(HMODULE module);
