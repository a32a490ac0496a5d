#pragma once

#include <string>
#include <vector>

struct FolderEntry {
    std::u16string path;
    bool isFolder;
};

// The entries that match a path whose last part is a pattern, links left out.
std::vector<FolderEntry> listFolderEntries(const std::u16string& pattern);
