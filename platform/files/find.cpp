#include <dirent.h>
#include <windows.h>

#include <algorithm>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "files/host_file.h"
#include "files/paths.h"
#include "files/wildcards.h"
#include "system/kernel_object.h"
#include "system/last_error.h"
#include "text/fold_name.h"
#include "text/utf.h"

namespace {

using namespace platform;

constexpr DWORD symbolicLinkTag = 0xA000000C;

// The names that matched when the search began; what has gone since then is left out.
class Search : public KernelObject {
public:
    Search(std::string folder, std::vector<std::string> names)
        : folder_(std::move(folder)), names_(std::move(names)) {}

    bool next(WIN32_FIND_DATAW& found) {
        std::lock_guard lock(mutex_);
        while (next_ < names_.size()) {
            if (describe(names_[next_++], found))
                return true;
        }
        return false;
    }

private:
    bool describe(const std::string& name, WIN32_FIND_DATAW& found) const {
        const std::string path = folder_ + '/' + name;
        const std::u16string wideName = toWide(name);
        const auto status = statusOf(path);
        if (!status || wideName.size() >= MAX_PATH)
            return false;
        const FileTimes times = timesOf(path, *status);
        found = {};
        found.dwFileAttributes = attributesOf(path, *status);
        found.ftCreationTime = times.creation;
        found.ftLastAccessTime = times.access;
        found.ftLastWriteTime = times.write;
        if (S_ISREG(status->st_mode)) {
            found.nFileSizeHigh = static_cast<DWORD>(status->st_size >> 32);
            found.nFileSizeLow = static_cast<DWORD>(status->st_size);
        }
        if (found.dwFileAttributes & FILE_ATTRIBUTE_REPARSE_POINT)
            found.dwReserved0 = symbolicLinkTag;
        std::copy(wideName.begin(), wideName.end(), found.cFileName);
        return true;
    }

    std::mutex mutex_;
    std::string folder_;
    std::vector<std::string> names_;
    std::size_t next_ = 0;
};

// In the order of their folded names, so that every listing of a folder is alike.
std::vector<std::string> matchingNames(const std::string& folder, std::u16string_view pattern) {
    std::vector<std::pair<std::u16string, std::string>> found;
    const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.c_str()), closedir);
    while (const dirent* entry = entries ? readdir(entries.get()) : nullptr) {
        const std::u16string name = toWide(entry->d_name);
        if (matchesPattern(name, pattern))
            found.emplace_back(foldName(name), entry->d_name);
    }
    std::sort(found.begin(), found.end());
    std::vector<std::string> names;
    for (auto& [folded, name] : found)
        names.push_back(std::move(name));
    return names;
}

HANDLE failSearch(DWORD code) {
    SetLastError(code);
    return INVALID_HANDLE_VALUE;
}

}  // namespace

HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* found) {
    const std::u16string_view path = pattern ? pattern : u"";
    const std::size_t nameStart = path.find_last_of(u"\\/:") + 1;
    const std::u16string_view name = path.substr(nameStart);
    if (name.empty())
        return failSearch(ERROR_FILE_NOT_FOUND);

    std::string folder;
    std::vector<std::string> names;
    if (name.find_first_of(u"*?") == name.npos) {
        const HostPath host = findHostPath(path);
        if (!host.exists)
            return failSearch(missingError(host));
        const std::size_t last = host.path.rfind('/');
        folder = host.path.substr(0, last);
        names = {host.path.substr(last + 1)};
    } else {
        const HostPath host = findHostPath(nameStart ? path.substr(0, nameStart) : u".");
        if (!host.exists)
            return failSearch(ERROR_PATH_NOT_FOUND);
        folder = host.path;
        names = matchingNames(folder, name);
    }
    const auto search = std::make_shared<Search>(std::move(folder), std::move(names));
    return search->next(*found) ? openHandle(search) : failSearch(ERROR_FILE_NOT_FOUND);
}

BOOL FindNextFileW(HANDLE handle, WIN32_FIND_DATAW* found) {
    const auto search = findObject<Search>(handle);
    if (!search)
        return FALSE;
    return search->next(*found) || failWith(ERROR_NO_MORE_FILES);
}

BOOL FindClose(HANDLE search) {
    return closeHandle<Search>(search);
}
