#include <shlwapi.h>
#include <windows.h>

#include <algorithm>
#include <string>

#include "files/wildcards.h"

namespace {

bool isSeparator(WCHAR character) {
    return character == u'\\' || character == u'/';
}

bool isNetworkPath(std::u16string_view path) {
    return path.starts_with(u"\\\\");
}

// "C:\", "C:", "\\server\share" or "\"; 0 for a relative path.
std::size_t rootLength(std::u16string_view path) {
    if (isNetworkPath(path)) {
        const std::size_t server = path.find(u'\\', 2);
        return server == path.npos ? path.size()
                                   : std::min(path.find(u'\\', server + 1), path.size());
    }
    if (path.size() >= 2 && path[1] == u':')
        return path.size() > 2 && isSeparator(path[2]) ? 3 : 2;
    return !path.empty() && isSeparator(path[0]);
}

void appendSeparated(std::u16string& path, std::u16string_view name) {
    if (!path.empty() && !path.ends_with(u'\\'))
        path += u'\\';
    path += name;
}

// Without "." and "..", which never lead above the root.
std::u16string canonical(std::u16string_view path) {
    const std::size_t root = rootLength(path);
    std::u16string result(path.substr(0, root));
    path.remove_prefix(root);
    const bool isClosed = path.ends_with(u'\\');
    while (!path.empty()) {
        const std::size_t length = std::min(path.find(u'\\'), path.size());
        const std::u16string_view name = path.substr(0, length);
        path.remove_prefix(std::min(length + 1, path.size()));
        if (name == u"..") {
            const std::size_t last = result.rfind(u'\\');
            result.resize(std::max(root, last == result.npos ? 0 : last));
        } else if (!name.empty() && name != u".") {
            appendSeparated(result, name);
        }
    }
    if (isClosed)
        appendSeparated(result, {});
    return result;
}

std::u16string combine(std::u16string_view folder, std::u16string_view file) {
    const std::size_t fileRoot = rootLength(file);
    if (fileRoot > 1)
        return canonical(file);
    if (fileRoot == 1)
        folder = folder.substr(0, rootLength(folder));
    std::u16string path(folder);
    if (!file.empty())
        appendSeparated(path, file.substr(fileRoot));
    return canonical(path);
}

}  // namespace

LPWSTR PathCombineW(LPWSTR result, LPCWSTR folder, LPCWSTR file) {
    if (!result)
        return nullptr;
    const std::u16string path = combine(folder ? folder : u"", file ? file : u"");
    if ((!folder && !file) || path.size() >= MAX_PATH) {
        *result = 0;
        return nullptr;
    }
    std::copy_n(path.c_str(), path.size() + 1, result);
    return result;
}

BOOL PathAppendW(LPWSTR path, LPCWSTR more) {
    if (!path || !more)
        return FALSE;
    if (!isNetworkPath(more)) {
        while (*more == u'\\')
            ++more;
    }
    return PathCombineW(path, path, more) != nullptr;
}

BOOL PathStripToRootW(LPWSTR path) {
    if (!path)
        return FALSE;
    const std::size_t root = rootLength(path);
    path[root] = 0;
    return root != 0;
}

BOOL PathFileExistsW(LPCWSTR path) {
    return GetFileAttributesW(path) != INVALID_FILE_ATTRIBUTES;
}

BOOL PathIsDirectoryW(LPCWSTR path) {
    const DWORD attributes = GetFileAttributesW(path);
    return attributes == INVALID_FILE_ATTRIBUTES ? FALSE : attributes & FILE_ATTRIBUTE_DIRECTORY;
}

BOOL PathMatchSpecW(LPCWSTR file, LPCWSTR patterns) {
    if (!file || !patterns)
        return FALSE;
    std::u16string_view rest = patterns;
    for (;;) {
        const std::size_t length = std::min(rest.find(u';'), rest.size());
        std::u16string_view pattern = rest.substr(0, length);
        pattern.remove_prefix(std::min(pattern.find_first_not_of(u' '), pattern.size()));
        if (platform::matchesPattern(file, pattern))
            return TRUE;
        if (length == rest.size())
            return FALSE;
        rest.remove_prefix(length + 1);
    }
}
