/*
 * Finds the pattern that fits a key and remembers the result, in memory for all indexes of the
 * same name and in a file for later. The first index of a name loads the file, and the last one to
 * go stores the table if something was added. The driver's lock guards both the map of shared
 * tables and their contents.
 */
#include "devmode/wording/wildcard_index.h"

#include <shlwapi.h>

#include <algorithm>
#include <map>

#include "services/driver_archive.h"

struct WildcardTable {
    // An empty pattern is an answer too: the key was tried and matches none.
    StringHash patternsByKey;
    bool changed = false;
};

namespace {

constexpr DWORD initialCapacity = 0x10000;

// Only touched under the module's lock.
std::map<std::u16string, std::weak_ptr<WildcardTable>>& sharedTables() {
    // The map holds weak pointers, so it doesn't keep a table alive and the indexes alone decide
    // how long it lasts.
    static std::map<std::u16string, std::weak_ptr<WildcardTable>> tables;
    return tables;
}

std::u16string matchPattern(const std::u16string& key, const StringHash& patterns) {
    // When several patterns fit, the first in the order of the table wins.
    const auto match = std::find_if(patterns.begin(), patterns.end(), [&](const auto* pattern) {
        return PathMatchSpecW(key.c_str(), pattern->first.c_str());
    });
    return match != patterns.end() ? (*match)->first : std::u16string();
}

}  // namespace

WildcardIndex::WildcardIndex(const PrinterEnvironment& environment, const std::u16string& fileName,
                             const DateTime& archiveTime)
    : lock_(environment.lock), file_(fileName, environment.printer), archiveTime_(archiveTime) {
    if (fileName.empty())
        return;
    // Drivers stay apart, and so does an archive that was replaced while the old one is in use.
    sharedName_ =
        getDriverCommonFolder(environment.printer) + fileName + archiveTime.formatDateTimeCompact();
    const CriticalSectionGuard guard(lock_);
    std::weak_ptr<WildcardTable>& shared = sharedTables()[sharedName_];
    table_ = shared.lock();
    if (!table_) {
        table_ = std::make_shared<WildcardTable>();
        // If there is nothing to load, the table starts empty and fills with the searches.
        file_.load(table_->patternsByKey, archiveTime_);
        shared = table_;
    }
}

WildcardIndex::~WildcardIndex() try {
    const CriticalSectionGuard guard(lock_);
    // A count of 1 means that no other index uses the table, and none can join while the lock is
    // held.
    if (table_ && table_.use_count() == 1) {
        const auto shared = sharedTables().find(sharedName_);
        // A discarded table is not shared any more.
        if (shared != sharedTables().end() && shared->second.lock() == table_) {
            sharedTables().erase(shared);
            if (table_->changed)
                file_.save(table_->patternsByKey, initialCapacity, archiveTime_);
        }
    }
    // Let go while the lock is still held, so that the next destructor sees the right count.
    // Otherwise two could each take the other for the last one, and neither would store.
    table_.reset();
} catch (const std::exception&) {
    // What is remembered is only a shortcut.
}

std::u16string WildcardIndex::findPattern(const std::u16string& key, const StringHash& patterns) {
    if (!table_)
        return matchPattern(key, patterns);
    const CriticalSectionGuard guard(lock_);
    if (const std::u16string* known = table_->patternsByKey.get(key))
        return *known;
    const std::u16string pattern = matchPattern(key, patterns);
    table_->patternsByKey.set(key, pattern);
    table_->changed = true;
    return pattern;
}

void WildcardIndex::discard() {
    const CriticalSectionGuard guard(lock_);
    const auto shared = sharedTables().find(sharedName_);
    // After an earlier discard the name can already belong to a newer table, which must stay
    // shared.
    if (shared != sharedTables().end() && shared->second.lock() == table_)
        sharedTables().erase(shared);
}
