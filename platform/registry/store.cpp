#include "registry/store.h"

#include <winerror.h>

#include <algorithm>

#include "registry/connection.h"
#include "security/identity.h"

namespace platform::registry {

namespace {

// Calls for each name of a path until one answers false.
template <class Action>
void forEachName(std::u16string_view path, Action action) {
    while (!path.empty()) {
        const std::size_t length = std::min(path.find(u'\\'), path.size());
        if (length && !action(path.substr(0, length)))
            return;
        path.remove_prefix(std::min(length + 1, path.size()));
    }
}

KeyId findSubkey(KeyId parent, std::u16string_view name) {
    Query query("SELECT id FROM keys WHERE parent = ? AND folded = ?");
    query.bind(parent).bind(foldName(name));
    return query.next() ? query.integer(0) : 0;
}

KeyId addSubkey(KeyId parent, std::u16string_view name, bool isVolatile) {
    if (!isVolatile) {
        // It would vanish with its parent.
        Query query("SELECT volatile FROM keys WHERE id = ?");
        if (query.bind(parent).next() && query.integer(0))
            throw StoreError{ERROR_CHILD_MUST_BE_VOLATILE};
    }
    Query query("INSERT INTO keys(parent, name, folded, volatile) VALUES(?, ?, ?, ?) RETURNING id");
    query.bind(parent).bind(name).bind(foldName(name)).bind(isVolatile);
    query.next();
    const KeyId key = query.integer(0);
    query.next();
    return key;
}

std::optional<Value> nextValue(Query& query) {
    if (!query.next())
        return std::nullopt;
    return Value{query.text(0), static_cast<DWORD>(query.integer(1)), query.bytes(2)};
}

std::u16string hiveName() {
    const Account account = effectiveAccount();
    return account.domain + u'/' + account.name;
}

}  // namespace

KeyId localMachine() {
    return 1;
}

KeyId users() {
    return 2;
}

KeyId currentUser() {
    return isWriting() ? createKey(users(), hiveName()) : findKey(users(), hiveName());
}

KeyId findKey(KeyId parent, std::u16string_view path) {
    forEachName(path, [&](std::u16string_view name) {
        parent = findSubkey(parent, name);
        return parent != 0;
    });
    return parent;
}

KeyId createKey(KeyId parent, std::u16string_view path, bool isVolatile, bool* created) {
    bool isNew = false;
    forEachName(path, [&](std::u16string_view name) {
        const KeyId found = isNew ? 0 : findSubkey(parent, name);
        isNew = !found;
        parent = found ? found : addSubkey(parent, name, isVolatile);
        return true;
    });
    if (created)
        *created = isNew;
    return parent;
}

void deleteKey(KeyId key) {
    Query("DELETE FROM keys WHERE id = ?").bind(key).next();
}

bool keyExists(KeyId key) {
    return Query("SELECT 1 FROM keys WHERE id = ?").bind(key).next();
}

std::vector<std::u16string> subkeyNames(KeyId key) {
    std::vector<std::u16string> names;
    Query query("SELECT name FROM keys WHERE parent = ? ORDER BY id");
    query.bind(key);
    while (query.next())
        names.push_back(query.text(0));
    return names;
}

std::optional<Value> findValue(KeyId key, std::u16string_view name) {
    Query query("SELECT name, type, bytes FROM data WHERE key = ? AND folded = ?");
    return nextValue(query.bind(key).bind(foldName(name)));
}

void setValue(KeyId key, std::u16string_view name, DWORD type, const void* data, std::size_t size) {
    Query query(
        "INSERT INTO data(key, name, folded, type, bytes) VALUES(?, ?, ?, ?, ?) "
        "ON CONFLICT(key, folded) DO UPDATE SET type = excluded.type, bytes = excluded.bytes");
    query.bind(key).bind(name).bind(foldName(name)).bind(type).bind(data, size).next();
}

bool deleteValue(KeyId key, std::u16string_view name) {
    return Query("DELETE FROM data WHERE key = ? AND folded = ? RETURNING 1")
        .bind(key)
        .bind(foldName(name))
        .next();
}

std::optional<Value> valueAt(KeyId key, std::size_t index) {
    Query query("SELECT name, type, bytes FROM data WHERE key = ? ORDER BY id LIMIT 1 OFFSET ?");
    return nextValue(query.bind(key).bind(static_cast<std::int64_t>(index)));
}

}  // namespace platform::registry
