#include "shortcut/writable_shortcut_storage.h"

#include <algorithm>

#include "foundation/files/path_lock.h"
#include "foundation/files/paths.h"
#include "foundation/json/json_text.h"

namespace {

bool contains(const Json::Value& list, const Json::Value& element) {
    return std::find(list.begin(), list.end(), element) != list.end();
}

Json::Value mergeList(const Json::Value& base, const Json::Value& changed,
                      const Json::Value& stored) {
    Json::Value merged(Json::arrayValue);
    for (const Json::Value& element : changed) {
        const bool removedByOthers = contains(base, element) && !contains(stored, element);
        if (!removedByOthers)
            merged.append(element);
    }
    for (const Json::Value& element : stored) {
        if (!contains(base, element) && !contains(merged, element))
            merged.append(element);
    }
    return merged;
}

// A second copy of the index: without one, no shortcut would be found.
const std::u16string indexCopy = u"shortcut_settings_copy";

// False for anything but an object.
bool parseDocument(const Bytes& bytes, Json::Value& document) {
    std::u16string messages;
    if (parseJsonText(textUpToZero(bytes), document, messages) && document.isObject())
        return true;
    document = Json::Value();
    return false;
}

}  // namespace

Json::Value mergeShortcutDocument(const Json::Value& base, const Json::Value& changed,
                                  const Json::Value& stored) {
    if (!stored.isObject())
        return changed;
    Json::Value merged = changed;
    const auto memberOf = [](const Json::Value& document, const std::string& name) {
        return document.isObject() ? document[name] : Json::Value();
    };
    for (const std::string& name : stored.getMemberNames()) {
        const Json::Value before = memberOf(base, name);
        const Json::Value now = memberOf(changed, name);
        if (now == before)
            merged[name] = stored[name];
        else if (now.isArray() && stored[name].isArray())
            merged[name] = mergeList(before.isArray() ? before : Json::Value(Json::arrayValue), now,
                                     stored[name]);
    }
    return merged;
}

const Json::Value& WritableShortcutStorage::document(const std::u16string& name) {
    static const Json::Value none;
    if (!rights().read || !isSafeRelativePath(name))
        return none;
    const auto [cached, isNew] = cache_.try_emplace(name);
    if (Bytes bytes; isNew && readBytes(name, bytes) && !parseDocument(bytes, cached->second))
        readIndexCopy(name, cached->second);
    return cached->second;
}

void WritableShortcutStorage::readIndexCopy(const std::u16string& name, Json::Value& document) {
    if (Bytes bytes; name == shortcutIndex && readBytes(indexCopy, bytes))
        parseDocument(bytes, document);
}

bool WritableShortcutStorage::save(const std::u16string& name, const Json::Value& document) {
    if (!isSafeRelativePath(name))
        return false;
    const PathLock lock(location());
    if (!lock)
        return false;
    const bool isStored = exists(name);
    if (isStored ? !rights().modify : !rights().create)
        return false;
    Json::Value stored;
    if (isStored) {
        Bytes bytes;
        // What can't be read now may be whole.
        if (!readBytes(name, bytes))
            return false;
        if (!parseDocument(bytes, stored)) {
            if (!keepDamaged(name, bytes))
                return false;
            readIndexCopy(name, stored);
        }
    }
    const std::string text =
        writeJsonText(mergeShortcutDocument(this->document(name), document, stored), false);
    const Bytes bytes(text.begin(), text.end());
    if (!writeBytes(name, bytes))
        return false;
    if (name == shortcutIndex)
        writeBytes(indexCopy, bytes);
    cache_[name] = document;
    return true;
}

// Somebody may still read from it what the driver can't.
bool WritableShortcutStorage::keepDamaged(const std::u16string& name, const Bytes& bytes) {
    if (bytes.empty())
        return true;
    std::u16string keptName = name + u"_damaged";
    while (exists(keptName))
        keptName += u"_";
    return writeBytes(keptName, bytes);
}

bool WritableShortcutStorage::remove(const std::u16string& name) {
    if (!isSafeRelativePath(name) || (!rights().remove && exists(name)))
        return false;
    cache_.erase(name);
    return removeBytes(name);
}
