#include "files/paths.h"

#include <dirent.h>
#include <platform/control.h>
#include <sys/stat.h>
#include <unistd.h>
#include <winerror.h>

#include <algorithm>
#include <climits>
#include <memory>
#include <optional>

#include "text/fold_name.h"
#include "text/utf.h"

namespace platform {

namespace {

constexpr WCHAR hostDrive = u'Z';

bool isSeparator(WCHAR character) {
    return character == u'\\' || character == u'/';
}

bool hasDrive(std::u16string_view path) {
    return path.size() >= 2 && path[1] == u':' && foldCharacter(path[0]) >= u'A' &&
           foldCharacter(path[0]) <= u'Z';
}

bool mayStandInName(WCHAR character) {
    return character >= 0x20 &&
           std::u16string_view(u"<>:\"|?*").find(character) == std::u16string_view::npos;
}

std::u16string currentFolder() {
    char folder[PATH_MAX];
    return getcwd(folder, sizeof folder) ? pathFromHost(folder) : u"C:";
}

// A drive's folder, without a closing slash: the host's root is the empty text.
std::string driveFolder(WCHAR letter) {
    if (letter == hostDrive)
        return {};
    return root() + '/' + static_cast<char>(letter - u'A' + 'a');
}

std::optional<std::string> findName(const std::string& folder, std::u16string_view name) {
    std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.empty() ? "/" : folder.c_str()),
                                                closedir);
    if (!entries)
        return std::nullopt;
    const WCHAR first = foldCharacter(name[0]);
    while (const dirent* entry = readdir(entries.get())) {
        // Plain letters only fold to plain letters, which spares most names the conversion.
        const auto start = static_cast<BYTE>(entry->d_name[0]);
        if (start < 0x80 && foldCharacter(start) != first)
            continue;
        if (sameName(toWide(entry->d_name), name))
            return entry->d_name;
    }
    return std::nullopt;
}

// `path` is what follows the drive's colon.
HostPath findOnDrive(const std::string& drive, std::u16string_view path) {
    std::string exact = drive + toUtf8(path);
    std::replace(exact.begin() + drive.size(), exact.end(), '\\', '/');
    struct stat status;
    if (lstat(exact.empty() ? "/" : exact.c_str(), &status) == 0)
        return {.path = exact, .exists = true, .folderExists = true};
    if (path.empty())
        return {.path = exact};

    const std::size_t last = path.rfind(u'\\');
    const std::u16string_view name = path.substr(last + 1);
    const HostPath folder = findOnDrive(drive, path.substr(0, last));
    if (folder.exists && !name.empty()) {
        if (const auto stored = findName(folder.path, name))
            return {.path = folder.path + '/' + *stored, .exists = true, .folderExists = true};
    }
    return {.path = folder.path + '/' + toUtf8(name), .folderExists = folder.exists};
}

}  // namespace

std::u16string fullPath(std::u16string_view path) {
    if (path.starts_with(u"\\\\?\\"))
        path.remove_prefix(4);
    // Other machines' shares can't be reached.
    if (path.empty() || (path.size() > 1 && isSeparator(path[0]) && isSeparator(path[1])))
        return {};

    std::u16string full;
    if (hasDrive(path)) {
        full = {foldCharacter(path[0]), u':'};
        path.remove_prefix(2);
    } else {
        full = currentFolder();
        if (isSeparator(path[0]))
            full.resize(2);
        else if (full.ends_with(u'\\'))
            full.pop_back();
    }
    while (!path.empty()) {
        std::size_t length = 0;
        while (length < path.size() && !isSeparator(path[length])) {
            if (!mayStandInName(path[length++]))
                return {};
        }
        std::u16string_view name = path.substr(0, length);
        path.remove_prefix(length < path.size() ? length + 1 : length);
        if (name == u"..") {
            if (const std::size_t last = full.rfind(u'\\'); last != full.npos)
                full.resize(last);
            continue;
        }
        // Closing dots and blanks are no part of a name.
        name = name.substr(0, name.find_last_not_of(u". ") + 1);
        if (!name.empty())
            (full += u'\\') += name;
    }
    if (full.size() == 2)
        full += u'\\';
    return full;
}

HostPath findHostPath(std::u16string_view path) {
    const std::u16string full = fullPath(path);
    return full.empty() ? HostPath{}
                        : findOnDrive(driveFolder(full[0]), std::u16string_view(full).substr(2));
}

DWORD missingError(const HostPath& host) {
    return host.path.empty()    ? ERROR_INVALID_NAME
           : !host.folderExists ? ERROR_PATH_NOT_FOUND
                                : ERROR_FILE_NOT_FOUND;
}

std::u16string pathFromHost(std::string_view hostPath) {
    std::u16string path{hostDrive, u':'};
    const std::string disks = root() + '/';
    // "<root>/c" or "<root>/c/..."
    if (hostPath.starts_with(disks) && hostPath.size() > disks.size() &&
        (hostPath.size() == disks.size() + 1 || hostPath[disks.size() + 1] == '/')) {
        path[0] = foldCharacter(static_cast<BYTE>(hostPath[disks.size()]));
        hostPath.remove_prefix(disks.size() + 1);
    }
    path += toWide(hostPath);
    std::replace(path.begin(), path.end(), u'/', u'\\');
    return path;
}

}  // namespace platform
