/*
 * Gathers a job's settings from plug-ins and writes them as one compressed JSON object. addName
 * notes only an item's name, and its value is looked up when serialize runs, so changes made in
 * between still count. Members of fragments are copied at once. Exceptions in the operations that
 * can fail become false.
 */
#include "entry/document/global_memory_transfer.h"

#include "foundation/capabilities/feature_values.h"
#include "foundation/json/json_text.h"
#include "foundation/storage/compressed_blob.h"
#include "foundation/text/text_conversion.h"

bool GlobalMemoryTransfer::addName(const WCHAR* itemName) try {
    if (itemName)
        names_.push_back(itemName);
    return itemName != nullptr;
} catch (const std::exception&) {
    return false;
}

bool GlobalMemoryTransfer::put(const WCHAR* name, const BYTE* data, DWORD size) try {
    if (!name || !data || size == 0)
        return false;
    Bytes& entry = entries_[name];
    entry.insert(entry.end(), data, data + size);
    return true;
} catch (const std::exception&) {
    return false;
}

bool GlobalMemoryTransfer::appendFragment(const char* text) try {
    Json::Value object;
    std::u16string messages;
    if (!text || !parseJsonText(text, object, messages) || !object.isObject())
        return false;
    // A member given again is replaced as a whole, not merged: {"a":{"x":1}} followed by
    // {"a":{"y":2}} leaves {"a":{"y":2}}.
    for (const std::string& name : object.getMemberNames())
        members_[name] = object[name];
    return true;
} catch (const std::exception&) {
    return false;
}

bool GlobalMemoryTransfer::serialize(CapsDBIF* capsDB, Bytes& stream) const try {
    if (!capsDB || (names_.empty() && members_.empty()))
        return false;
    Json::Value settings(Json::objectValue);
    // Items without a current value are left out. If that is so for all of them and there are no
    // members, the stream still holds an empty object.
    for (const std::u16string& name : names_)
        if (const auto value = findItemCurrentValue(capsDB, name.c_str()))
            settings[wideToUtf8(name)] = wideToUtf8(*value);
    // Members are written after the items, so a member wins over an item of the same name.
    for (const std::string& name : members_.getMemberNames())
        settings[name] = members_[name];
    const std::string text = writeJsonText(settings, false);
    return compressBuffer({text.begin(), text.end()}, stream);
} catch (const std::exception&) {
    return false;
}

void GlobalMemoryTransfer::release() {
    names_.clear();
    entries_.clear();
    members_ = Json::Value(Json::objectValue);
}
