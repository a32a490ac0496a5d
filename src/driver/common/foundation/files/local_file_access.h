#pragma once

#include "foundation/files/file_access.h"

class LocalFileAccess : public FileAccess {
public:
    WideStrings listFiles(const std::u16string& folder) override;
    bool readFile(const std::u16string& path, Bytes& bytes) override;
    bool writeFile(const std::u16string& path, const Bytes& bytes) override;
    DateTime getFileTime(const std::u16string& path) override;
};
