// The registry's tables, for the parts of the platform that keep their own data there (printers
// below HKEY_LOCAL_MACHINE). Everything happens inside `inTransaction`:
//
//     return registry::inTransaction(registry::Access::Write, [&]() -> DWORD {
//         registry::KeyId key = registry::findKey(registry::localMachine(), path);
//         if (!key)
//             return ERROR_FILE_NOT_FOUND;
//         registry::setValue(key, u"Port", REG_SZ, text.data(), text.size() * 2);
//         return ERROR_SUCCESS;
//     });
#pragma once

#include <windef.h>

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "text/fold_name.h"

namespace platform::registry {

enum class Access { Read, Write };

// Runs the action on one consistent state of the registry. What it wrote is kept, whole, when it
// answers ERROR_SUCCESS, and dropped when it answers another code or throws. Answers the action's
// code, or one that tells why the registry can't be used. Inside another transaction of the thread
// it takes part in that one: don't write inside one opened for reading.
DWORD inTransaction(Access access, const std::function<DWORD()>& action);

// 0 is no key. Ids are never used again.
using KeyId = std::int64_t;

KeyId localMachine();
KeyId users();
// The hive of the thread's effective user, made when it isn't there yet and the transaction writes.
KeyId currentUser();

// Paths are parted by "\"; a closing one is ignored. The empty path is the parent itself.
KeyId findKey(KeyId parent, std::u16string_view path);
KeyId createKey(KeyId parent, std::u16string_view path, bool isVolatile = false,
                bool* created = nullptr);
// With its values and everything below it.
void deleteKey(KeyId key);
bool keyExists(KeyId key);
// In the order of creation.
std::vector<std::u16string> subkeyNames(KeyId key);
// Calls the action with each subkey, in that order. No key has none.
template <class Action>
void forEachSubkey(KeyId key, Action action) {
    if (!key)
        return;
    for (const std::u16string& name : subkeyNames(key))
        action(findKey(key, name));
}

struct Value {
    std::u16string name;
    DWORD type = 0;
    std::vector<BYTE> data;
};
std::optional<Value> findValue(KeyId key, std::u16string_view name);
void setValue(KeyId key, std::u16string_view name, DWORD type, const void* data, std::size_t size);
bool deleteValue(KeyId key, std::u16string_view name);
// By its place in the order of creation; a value that is set again keeps its place.
std::optional<Value> valueAt(KeyId key, std::size_t index);

}  // namespace platform::registry
