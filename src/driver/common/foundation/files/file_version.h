#pragma once

#include <memory>

#include "foundation/system/basic_types.h"

// The version resource of a module file.
class FileVersion {
public:
    // Null for a file without one.
    static std::unique_ptr<FileVersion> create(const std::u16string& path);
    std::u16string queryString(const std::u16string& name) const;
    std::u16string getFileVersion() const { return queryString(u"FileVersion"); }

private:
    FileVersion() = default;
    Bytes block_;
    std::u16string translation_;
};
