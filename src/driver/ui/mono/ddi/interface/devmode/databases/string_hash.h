#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "foundation/text/date_time.h"
#include "services/printer_environment.h"

// Texts by their keys, enumerated from the newest key to the oldest.
class StringHash {
public:
    using Element = std::pair<const std::u16string, std::u16string>;
    using Iterator = std::vector<const Element*>::const_reverse_iterator;

    StringHash() = default;
    StringHash(const StringHash&) = delete;
    StringHash& operator=(const StringHash&) = delete;

    // A known key keeps its place.
    void set(const std::u16string& key, std::u16string_view value);
    // Null for an unknown key; good until the key gets another value.
    const std::u16string* get(const std::u16string& key) const;
    std::size_t count() const { return elements_.size(); }
    Iterator begin() const { return order_.rbegin(); }
    Iterator end() const { return order_.rend(); }

private:
    std::unordered_map<std::u16string, std::u16string> elements_;
    std::vector<const Element*> order_;
};

// Keeps a table that was built from a source file, for all printers of the driver. `name` may hold
// folders below the driver's "_common".
class StringHashCacheFile {
public:
    StringHashCacheFile(std::u16string name, PrinterHandle* printer)
        : name_(std::move(name)), printer_(printer) {}

    // Fills the table only when the file was made from the source of that time and, where it was
    // saved with a check of its identity, with that identity.
    bool load(StringHash& table, const DateTime& sourceTime,
              const std::u16string& identity = {}) const;
    bool save(const StringHash& table, DWORD initialCapacity, const DateTime& sourceTime,
              bool checkIdentity = false, const std::u16string& identity = {}) const;

private:
    std::u16string name_;
    PrinterHandle* printer_;
};
