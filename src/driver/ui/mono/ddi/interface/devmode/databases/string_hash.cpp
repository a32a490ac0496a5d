#include "devmode/databases/string_hash.h"

#include <ranges>

#include "services/driver_archive.h"

void StringHash::set(const std::u16string& key, std::u16string_view value) {
    const auto [element, added] = elements_.try_emplace(key, value);
    if (added)
        order_.push_back(&*element);
    else if (element->second != value)
        element->second = value;
}

const std::u16string* StringHash::get(const std::u16string& key) const {
    const auto element = elements_.find(key);
    return element == elements_.end() ? nullptr : &element->second;
}

bool StringHashCacheFile::load(StringHash& table, const DateTime& sourceTime,
                               const std::u16string& identity) const {
    BinaryBuffer buffer;
    if (!loadCompiledFile(getDriverCommonPath(printer_, name_), sourceTime, buffer))
        return false;
    std::uint32_t count = 0;
    const WCHAR* checkMode = nullptr;
    const WCHAR* storedIdentity = nullptr;
    if (!buffer.read(&count, 1) || !(checkMode = buffer.readString()) ||
        !(storedIdentity = buffer.readString()))
        return false;
    if (checkMode == std::u16string_view(u"enable_id_check") && storedIdentity != identity)
        return false;

    std::vector<std::pair<const WCHAR*, const WCHAR*>> pairs;
    while (pairs.size() < count) {
        const WCHAR* key = buffer.readString();
        const WCHAR* value = buffer.readString();
        if (!key || !value)
            return false;
        pairs.emplace_back(key, value);
    }
    // The file holds the newest key first; patterns are tried in that order.
    for (const auto& [key, value] : std::views::reverse(pairs))
        table.set(key, value);
    return true;
}

bool StringHashCacheFile::save(const StringHash& table, DWORD initialCapacity,
                               const DateTime& sourceTime, bool checkIdentity,
                               const std::u16string& identity) const {
    BinaryBuffer buffer;
    buffer.allocate(initialCapacity);
    const auto count = static_cast<std::uint32_t>(table.count());
    buffer.writeWords(&count, 1);
    buffer.writeString(checkIdentity ? u"enable_id_check" : u"disable_id_check");
    buffer.writeString(identity);
    for (const StringHash::Element* element : table) {
        buffer.writeString(element->first);
        buffer.writeString(element->second);
    }
    return saveCompiledFile(getDriverCommonPath(printer_, name_), sourceTime, buffer);
}
