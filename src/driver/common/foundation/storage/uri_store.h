#pragma once

#include "foundation/storage/local_storage.h"

// Single values of the user interface's documents, by resource address. Reading what isn't there
// gives the empty value, and writing to what can't be written does nothing. Writes reach the disk
// when the document is saved.
class UriStore {
public:
    explicit UriStore(std::shared_ptr<LocalStorage> storage) : storage_(std::move(storage)) {}

    std::int32_t getInt(const std::u16string& uri) const;
    std::u16string getString(const std::u16string& uri) const;
    bool getBool(const std::u16string& uri) const;
    void setInt(const std::u16string& uri, std::int32_t value);
    void setString(const std::u16string& uri, std::u16string_view value);
    void setBool(const std::u16string& uri, bool value);

private:
    std::shared_ptr<LocalStorage> storage_;
};

// The texts of a list; empty when there is none.
WideStrings resolveItemsUri(LocalStorage& storage, const std::u16string& uri);
