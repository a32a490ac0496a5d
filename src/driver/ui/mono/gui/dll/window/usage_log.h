#pragma once

#include <memory>
#include <string>

class LocalStorage;
class MetaDataIF;

// Counts, for each model, how often each option and each shortcut was in force when settings were
// applied.
class UsageLog {
public:
    // Items whose whole name matches the pattern `excluded` aren't counted.
    UsageLog(MetaDataIF* settings, std::shared_ptr<LocalStorage> storage, std::u16string scope,
             std::u16string key, std::u16string excluded);

    // Throws for a pattern that is none.
    void collect();

private:
    MetaDataIF* settings_;
    std::shared_ptr<LocalStorage> storage_;
    std::u16string scope_;
    std::u16string key_;
    std::u16string excluded_;
};
