#include <windows.h>

#include <algorithm>
#include <utility>

#include "registry/store.h"
#include "system/kernel_object.h"

namespace {

using namespace platform;
using registry::KeyId;

struct OpenKey : KernelObject {
    OpenKey(KeyId id, REGSAM access) : id(id), access(access) {}
    const KeyId id;
    const REGSAM access;
};

HKEY openKeyHandle(KeyId id, REGSAM access) {
    return static_cast<HKEY>(openHandle(std::make_shared<OpenKey>(id, access)));
}

bool isPredefined(HKEY key) {
    return key == HKEY_CURRENT_USER || key == HKEY_LOCAL_MACHINE || key == HKEY_USERS;
}

std::u16string_view viewOf(LPCWSTR text) {
    return text ? std::u16string_view(text) : std::u16string_view();
}

// Runs the action on the key behind a handle that was opened with the access it takes.
template <class Action>
LSTATUS withKey(HKEY handle, REGSAM needed, registry::Access access, Action action) {
    std::shared_ptr<OpenKey> open;
    if (!isPredefined(handle)) {
        open = std::dynamic_pointer_cast<OpenKey>(findObject(handle));
        if (!open)
            return ERROR_INVALID_HANDLE;
        if ((open->access & needed) != needed)
            return ERROR_ACCESS_DENIED;
    }
    return registry::inTransaction(access, [&]() -> DWORD {
        const KeyId key = open                           ? open->id
                          : handle == HKEY_LOCAL_MACHINE ? registry::localMachine()
                          : handle == HKEY_USERS         ? registry::users()
                                                         : registry::currentUser();
        if (open && !registry::keyExists(key))
            return ERROR_KEY_DELETED;
        return action(key);
    });
}

// Copies a name with its closing zero; the length counts without it afterwards.
DWORD deliverName(const std::u16string& name, LPWSTR buffer, DWORD* length) {
    if (!buffer || !length)
        return ERROR_INVALID_PARAMETER;
    if (*length <= name.size())
        return ERROR_MORE_DATA;
    std::copy_n(name.c_str(), name.size() + 1, buffer);
    *length = static_cast<DWORD>(name.size());
    return ERROR_SUCCESS;
}

// Without a buffer only type and size are asked for.
DWORD deliverValue(const registry::Value& value, DWORD* type, BYTE* data, DWORD* size) {
    if (data && !size)
        return ERROR_INVALID_PARAMETER;
    if (type)
        *type = value.type;
    if (!size)
        return ERROR_SUCCESS;
    const DWORD capacity = std::exchange(*size, static_cast<DWORD>(value.data.size()));
    if (!data)
        return ERROR_SUCCESS;
    if (capacity < value.data.size())
        return ERROR_MORE_DATA;
    std::copy(value.data.begin(), value.data.end(), data);
    return ERROR_SUCCESS;
}

}  // namespace

LSTATUS RegCreateKeyExW(HKEY key, LPCWSTR subkey, DWORD, LPWSTR, DWORD options, REGSAM access,
                        const SECURITY_ATTRIBUTES*, HKEY* opened, DWORD* disposition) {
    if (!subkey || !opened)
        return ERROR_INVALID_PARAMETER;
    KeyId id = 0;
    bool isNew = false;
    const LSTATUS result = withKey(key, 0, registry::Access::Write, [&](KeyId parent) -> DWORD {
        id = registry::createKey(parent, subkey, options & REG_OPTION_VOLATILE, &isNew);
        return ERROR_SUCCESS;
    });
    if (result == ERROR_SUCCESS) {
        if (disposition)
            *disposition = isNew ? REG_CREATED_NEW_KEY : REG_OPENED_EXISTING_KEY;
        *opened = openKeyHandle(id, access);
    }
    return result;
}

LSTATUS RegOpenKeyExW(HKEY key, LPCWSTR subkey, DWORD, REGSAM access, HKEY* opened) {
    if (!opened)
        return ERROR_INVALID_PARAMETER;
    return withKey(key, 0, registry::Access::Read, [&](KeyId parent) -> DWORD {
        const KeyId id = registry::findKey(parent, viewOf(subkey));
        if (!id)
            return ERROR_FILE_NOT_FOUND;
        *opened = openKeyHandle(id, access);
        return ERROR_SUCCESS;
    });
}

LSTATUS RegOpenCurrentUser(REGSAM access, HKEY* opened) {
    const LSTATUS result = RegOpenKeyExW(HKEY_CURRENT_USER, nullptr, 0, access, opened);
    if (result != ERROR_FILE_NOT_FOUND)
        return result;
    // The user's first visit.
    return RegCreateKeyExW(HKEY_CURRENT_USER, u"", 0, nullptr, 0, access, nullptr, opened, nullptr);
}

LSTATUS RegCloseKey(HKEY key) {
    if (isPredefined(key))
        return ERROR_SUCCESS;
    return closeHandle<OpenKey>(key) ? ERROR_SUCCESS : ERROR_INVALID_HANDLE;
}

LSTATUS RegDeleteKeyW(HKEY key, LPCWSTR subkey) {
    if (!subkey)
        return ERROR_INVALID_PARAMETER;
    return withKey(key, 0, registry::Access::Write, [&](KeyId parent) -> DWORD {
        const KeyId id = registry::findKey(parent, subkey);
        if (!id)
            return ERROR_FILE_NOT_FOUND;
        if (!registry::subkeyNames(id).empty())
            return ERROR_ACCESS_DENIED;
        registry::deleteKey(id);
        return ERROR_SUCCESS;
    });
}

LSTATUS RegSetValueExW(HKEY key, LPCWSTR name, DWORD, DWORD type, const BYTE* data, DWORD size) {
    if (!data && size)
        return ERROR_INVALID_PARAMETER;
    return withKey(key, KEY_SET_VALUE, registry::Access::Write, [&](KeyId id) -> DWORD {
        registry::setValue(id, viewOf(name), type, data, size);
        return ERROR_SUCCESS;
    });
}

LSTATUS RegQueryValueExW(HKEY key, LPCWSTR name, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
    return withKey(key, KEY_QUERY_VALUE, registry::Access::Read, [&](KeyId id) -> DWORD {
        const auto value = registry::findValue(id, viewOf(name));
        return value ? deliverValue(*value, type, data, size) : ERROR_FILE_NOT_FOUND;
    });
}

LSTATUS RegDeleteValueW(HKEY key, LPCWSTR name) {
    return withKey(key, KEY_SET_VALUE, registry::Access::Write, [&](KeyId id) -> DWORD {
        return registry::deleteValue(id, viewOf(name)) ? ERROR_SUCCESS : ERROR_FILE_NOT_FOUND;
    });
}

LSTATUS RegEnumKeyExW(HKEY key, DWORD index, LPWSTR name, DWORD* length, DWORD*, LPWSTR, DWORD*,
                      FILETIME*) {
    return withKey(key, KEY_ENUMERATE_SUB_KEYS, registry::Access::Read, [&](KeyId id) -> DWORD {
        const auto names = registry::subkeyNames(id);
        return index < names.size() ? deliverName(names[index], name, length) : ERROR_NO_MORE_ITEMS;
    });
}

LSTATUS RegEnumValueW(HKEY key, DWORD index, LPWSTR name, DWORD* length, DWORD*, DWORD* type,
                      BYTE* data, DWORD* size) {
    return withKey(key, KEY_QUERY_VALUE, registry::Access::Read, [&](KeyId id) -> DWORD {
        const auto value = registry::valueAt(id, index);
        if (!value)
            return ERROR_NO_MORE_ITEMS;
        const DWORD result = deliverName(value->name, name, length);
        return result == ERROR_SUCCESS ? deliverValue(*value, type, data, size) : result;
    });
}
