#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "foundation/system/basic_types.h"
#include "foundation/text/date_time.h"

// Where the zip library finds an entry without a search.
struct ZipEntryPosition {
    std::uint32_t directoryOffset = 0;
    std::uint32_t fileNumber = 0;
    bool operator==(const ZipEntryPosition&) const = default;
};

// Lower-case entry names with "/" between folders.
using ZipEntryIndex = std::map<std::u16string, ZipEntryPosition>;

// A caller's spelling of an entry's name, or of a folder, as the index has it.
std::u16string normalizeEntryName(const std::u16string& name);

// One open zip package. Names are taken with either separator, in any case.
class ZipArchive {
public:
    // Null when the package can't be opened.
    static std::unique_ptr<ZipArchive> openZipArchive(const std::u16string& path);
    ~ZipArchive();
    ZipArchive(const ZipArchive&) = delete;
    ZipArchive& operator=(const ZipArchive&) = delete;

    WideStrings entryNames();
    const ZipEntryIndex& entries();
    DateTime entryTime(const std::u16string& name);
    std::uint32_t entryCrc(const std::u16string& name);
    bool readFile(const std::u16string& name, Bytes& bytes);
    // False, too, when another entry has come to stand at the position.
    bool readEntryAt(const ZipEntryIndex::value_type& entry, Bytes& bytes);

private:
    explicit ZipArchive(void* handle) : handle_(handle) {}
    std::u16string currentEntryName();
    bool locate(const std::u16string& name);
    bool moveTo(const ZipEntryPosition& position);
    bool readCurrentEntry(Bytes& bytes);

    void* handle_;
    ZipEntryIndex entryIndex_;
};
