// Whole registry values in one call. A value of another type counts as missing.
#pragma once

#include <windef.h>

#include "foundation/system/basic_types.h"

// The writers create a missing key. `options` are those of RegCreateKeyExW, such as
// REG_OPTION_VOLATILE, and count only when the key is new.
bool writeRegistryString(HKEY root, const std::u16string& subkey, const std::u16string& name,
                         const std::u16string& text, DWORD options = 0);
// Null `data` answers false, even with a size of 0.
bool writeRegistryBinary(HKEY root, const std::u16string& subkey, const std::u16string& name,
                         const BYTE* data, DWORD size, DWORD options = 0);
// Empty `bytes` answer false and leave a stored value as it was.
bool writeRegistryBytes(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        const Bytes& bytes, DWORD options = 0);
bool readRegistryString(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        std::u16string& text);
bool readRegistryBinary(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        Bytes& bytes);
bool writeRegistryDword(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        DWORD value, DWORD options = 0);
// Leaves the value alone when there is none.
bool readRegistryDword(HKEY root, const std::u16string& subkey, const std::u16string& name,
                       DWORD* value);
bool deleteRegistryValue(HKEY root, const std::u16string& subkey, const std::u16string& name);
// Answers false for a key that still has subkeys; `deleteRegistryTree` removes those too.
bool deleteRegistryKey(HKEY root, const std::u16string& subkey);
bool deleteRegistryTree(HKEY root, const std::u16string& subkey);
// Appends to `names`; false when nothing was added, so also for a key without values.
bool listRegistryValueNames(HKEY root, const std::u16string& subkey, WideStrings& names);
