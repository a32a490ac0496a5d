#pragma once

#include <memory>

#include "devmode/databases/string_hash.h"

struct WildcardTable;

// Remembers which pattern each key of a model matches, or that none does. All wording databases of
// the model in this process share one table; the last one stores what is new in it.
class WildcardIndex {
public:
    // `fileName` lies below the driver's "_common"; without one nothing is remembered.
    WildcardIndex(const PrinterEnvironment& environment, const std::u16string& fileName,
                  const DateTime& archiveTime);
    ~WildcardIndex();
    WildcardIndex(const WildcardIndex&) = delete;
    WildcardIndex& operator=(const WildcardIndex&) = delete;

    // Empty for none.
    std::u16string findPattern(const std::u16string& key, const StringHash& patterns);
    // The patterns have changed: what is remembered is neither stored nor shared any more.
    void discard();

private:
    CriticalSection* lock_;
    StringHashCacheFile file_;
    DateTime archiveTime_;
    std::u16string sharedName_;
    std::shared_ptr<WildcardTable> table_;
};
