#pragma once

#include "foundation/files/file_access.h"
#include "foundation/files/zip_archive.h"

// The entries of one zip package, which is opened anew for every call: it may be replaced between
// two of them.
class ArchiveFileAccess : public FileAccess {
public:
    // An empty path is refused.
    bool setArchivePath(const std::u16string& path);

    WideStrings listFiles(const std::u16string& folder) override;
    bool readFile(const std::u16string& name, Bytes& bytes) override;
    // Packages are never written: always false.
    bool writeFile(const std::u16string& name, const Bytes& bytes) override;
    // The time of the package itself for an empty name.
    DateTime getFileTime(const std::u16string& name) override;

    bool readEntry(const ZipEntryIndex::value_type& entry, Bytes& bytes);
    ZipEntryIndex listEntries();

private:
    std::u16string archivePath_;
};
