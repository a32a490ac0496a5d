#pragma once

#include "foundation/system/basic_types.h"
#include "foundation/text/date_time.h"

// Files of a folder tree or of a package, read in the same way.
class FileAccess {
public:
    virtual ~FileAccess() = default;
    virtual WideStrings listFiles(const std::u16string& folder) = 0;
    virtual bool readFile(const std::u16string& path, Bytes& bytes) = 0;
    virtual bool writeFile(const std::u16string& path, const Bytes& bytes) = 0;
    virtual DateTime getFileTime(const std::u16string& path) = 0;
};

// The time of the package itself; the default time without an access.
DateTime getFileDateTime(FileAccess* fileAccess);
