/*
 * Reads, writes, lists and deletes registry values and keys, with no handle kept open between
 * calls. The writers meet in `writeValue`, which creates a missing key, and the typed readers in
 * `readValue`, which accepts just the expected type. `UniqueKey` closes an opened key on every way
 * out. Callers get true or false and do not learn the registry's error code.
 */
#include "foundation/storage/registry.h"

#include <winerror.h>
#include <winreg.h>

#include <cstring>
#include <memory>

#include "foundation/storage/stored_values.h"

namespace {

// HKEY is itself a pointer type; without `pointer`, std::unique_ptr would hold an HKEY* instead.
struct KeyCloser {
    using pointer = HKEY;
    void operator()(HKEY key) const { RegCloseKey(key); }
};
using UniqueKey = std::unique_ptr<HKEY, KeyCloser>;

// An empty subkey is refused because Windows would open the root itself, and `deleteRegistryTree`
// would then walk through all of it.
UniqueKey openKey(HKEY root, const std::u16string& subkey, REGSAM access) {
    HKEY key = nullptr;
    if (subkey.empty() || RegOpenKeyExW(root, subkey.c_str(), 0, access, &key) != ERROR_SUCCESS)
        return nullptr;
    return UniqueKey(key);
}

// Creates missing parents along the path as well. When setting the value fails, a key created here
// stays behind.
bool writeValue(HKEY root, const std::u16string& subkey, const std::u16string& name, DWORD type,
                const void* data, DWORD size, DWORD options) {
    HKEY key = nullptr;
    if (subkey.empty() || RegCreateKeyExW(root, subkey.c_str(), 0, nullptr, options, KEY_ALL_ACCESS,
                                          nullptr, &key, nullptr) != ERROR_SUCCESS)
        return false;
    const UniqueKey closer(key);
    return RegSetValueExW(key, name.c_str(), 0, type, static_cast<const BYTE*>(data), size) ==
           ERROR_SUCCESS;
}

bool readValue(HKEY root, const std::u16string& subkey, const std::u16string& name,
               DWORD expectedType, Bytes& bytes) {
    const UniqueKey key = openKey(root, subkey, KEY_READ);
    DWORD type = REG_NONE;
    // Filled in place of `bytes`, so the caller's data stays as it was when the read fails or the
    // type differs.
    Bytes value;
    if (!key ||
        !readWholeValue(value,
                        [&](BYTE* data, DWORD size, DWORD* needed) {
                            *needed = size;
                            // `needed` goes in as the buffer's size and comes back as the value's
                            // size, hence the assignment before the call.
                            return RegQueryValueExW(key.get(), name.c_str(), nullptr, &type, data,
                                                    needed) == ERROR_SUCCESS;
                        }) ||
        type != expectedType)
        return false;
    bytes = std::move(value);
    return true;
}

// Answers the error that ended the list. `longest` is the longest name that the registry allows.
template <class Enumerate>
LSTATUS listNames(DWORD longest, WideStrings& names, Enumerate enumerate) {
    std::u16string name(longest + 1, u'\0');
    for (DWORD index = 0;; ++index) {
        // Set anew for each name, since the call overwrites it: it goes in as the room with the
        // terminating zero, 256 for a `longest` of 255, and comes back as the length without it, 4
        // for `Blue`.
        DWORD length = longest + 1;
        if (const LSTATUS status = enumerate(index, name.data(), &length); status != ERROR_SUCCESS)
            return status;
        names.emplace_back(name, 0, length);
    }
}

}  // namespace

bool writeRegistryString(HKEY root, const std::u16string& subkey, const std::u16string& name,
                         const std::u16string& text, DWORD options) {
    return writeValue(root, subkey, name, REG_SZ, text.data(),
                      static_cast<DWORD>(text.size() * sizeof(WCHAR)), options);
}

bool writeRegistryBinary(HKEY root, const std::u16string& subkey, const std::u16string& name,
                         const BYTE* data, DWORD size, DWORD options) {
    return data && writeValue(root, subkey, name, REG_BINARY, data, size, options);
}

bool writeRegistryBytes(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        const Bytes& bytes, DWORD options) {
    return !bytes.empty() && writeRegistryBinary(root, subkey, name, bytes.data(),
                                                 static_cast<DWORD>(bytes.size()), options);
}

bool readRegistryString(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        std::u16string& text) {
    Bytes bytes;
    if (!readValue(root, subkey, name, REG_SZ, bytes))
        return false;
    text = textFromBytes(bytes);
    return true;
}

bool readRegistryBinary(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        Bytes& bytes) {
    return readValue(root, subkey, name, REG_BINARY, bytes);
}

bool writeRegistryDword(HKEY root, const std::u16string& subkey, const std::u16string& name,
                        DWORD value, DWORD options) {
    return writeValue(root, subkey, name, REG_DWORD, &value, sizeof value, options);
}

bool readRegistryDword(HKEY root, const std::u16string& subkey, const std::u16string& name,
                       DWORD* value) {
    Bytes bytes;
    // The registry does not hold REG_DWORD values to four bytes, so the length is checked before
    // copying.
    if (!value || !readValue(root, subkey, name, REG_DWORD, bytes) || bytes.size() != sizeof *value)
        return false;
    std::memcpy(value, bytes.data(), sizeof *value);
    return true;
}

bool deleteRegistryValue(HKEY root, const std::u16string& subkey, const std::u16string& name) {
    const UniqueKey key = openKey(root, subkey, KEY_WRITE);
    return key && RegDeleteValueW(key.get(), name.c_str()) == ERROR_SUCCESS;
}

bool deleteRegistryKey(HKEY root, const std::u16string& subkey) {
    return !subkey.empty() && RegDeleteKeyW(root, subkey.c_str()) == ERROR_SUCCESS;
}

// Deletes from the leaves up, because RegDeleteKeyW refuses a key that has subkeys: with `A\B\C`
// below the root, subkey `A` removes C, then B, then A. The children's results are not checked;
// one that remains makes its parent's deletion fail.
bool deleteRegistryTree(HKEY root, const std::u16string& subkey) {
    const UniqueKey key = openKey(root, subkey, KEY_ALL_ACCESS);
    if (!key)
        return false;
    WideStrings names;
    // The names are collected before anything is deleted, since deleting during the enumeration
    // would shift the indexes. Key names have at most 255 characters.
    const LSTATUS end = listNames(255, names, [&](DWORD index, WCHAR* name, DWORD* length) {
        return RegEnumKeyExW(key.get(), index, name, length, nullptr, nullptr, nullptr, nullptr);
    });
    for (const std::u16string& name : names)
        deleteRegistryTree(root, subkey + u"\\" + name);
    // After another error the list may lack some children, so the key itself is not tried.
    return end == ERROR_NO_MORE_ITEMS && deleteRegistryKey(root, subkey);
}

bool listRegistryValueNames(HKEY root, const std::u16string& subkey, WideStrings& names) {
    const UniqueKey key = openKey(root, subkey, KEY_READ);
    if (!key)
        return false;
    const std::size_t before = names.size();
    // Value names have at most 16383 characters. The error that ends the list is ignored, so names
    // found before it still count.
    listNames(16383, names, [&](DWORD index, WCHAR* name, DWORD* length) {
        return RegEnumValueW(key.get(), index, name, length, nullptr, nullptr, nullptr, nullptr);
    });
    return names.size() > before;
}
