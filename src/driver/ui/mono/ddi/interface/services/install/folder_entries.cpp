#include "services/install/folder_entries.h"

#include <windows.h>

std::vector<FolderEntry> listFolderEntries(const std::u16string& pattern) {
    std::vector<FolderEntry> entries;
    WIN32_FIND_DATAW found;
    const HANDLE search = FindFirstFileW(pattern.c_str(), &found);
    if (search == INVALID_HANDLE_VALUE)
        return entries;
    const std::u16string folder = pattern.substr(0, pattern.rfind(u'\\') + 1);
    do {
        const std::u16string name = found.cFileName;
        if (name != u"." && name != u".." &&
            !(found.dwFileAttributes & FILE_ATTRIBUTE_REPARSE_POINT))
            entries.push_back(
                {folder + name, (found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0});
    } while (FindNextFileW(search, &found));
    FindClose(search);
    return entries;
}
