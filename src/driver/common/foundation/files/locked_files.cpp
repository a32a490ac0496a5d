#include "foundation/files/locked_files.h"

#include <fileapi.h>
#include <shlwapi.h>
#include <timezoneapi.h>

#include <algorithm>
#include <optional>

#include "foundation/files/path_lock.h"
#include "foundation/files/paths.h"
#include "foundation/system/unique_handle.h"
#include "foundation/text/strings.h"

namespace {

template <class Result, class Work>
Result orFailure(Result failure, Work work) try {
    return work();
} catch (const std::exception&) {
    return failure;
}

template <class Result, class Work>
Result underLock(const std::u16string& path, Result failure, Work work) {
    return orFailure(failure, [&] {
        const PathLock lock(path);
        return lock ? work() : failure;
    });
}

// Calls `visit` for everything in a folder that is given with its closing separator.
template <class Visit>
void visitEntries(const std::u16string& folder, Visit visit) {
    WIN32_FIND_DATAW entry;
    const HANDLE search = FindFirstFileW((folder + u"*").c_str(), &entry);
    if (search == INVALID_HANDLE_VALUE)
        return;
    const std::unique_ptr<void, decltype(&FindClose)> closer(search, &FindClose);
    do {
        const std::u16string_view name = entry.cFileName;
        if (name != u"." && name != u"..")
            visit(std::u16string(name), entry.dwFileAttributes);
    } while (FindNextFileW(search, &entry));
}

std::optional<WIN32_FIND_DATAW> findEntry(const std::u16string& path) {
    WIN32_FIND_DATAW entry;
    const HANDLE search = FindFirstFileW(path.c_str(), &entry);
    if (search == INVALID_HANDLE_VALUE)
        return std::nullopt;
    FindClose(search);
    return entry;
}

void createParentDirectory(const std::u16string& path) {
    if (const std::size_t separator = path.rfind(u'\\'); separator != path.npos)
        createDirectoryLocked(path.substr(0, separator));
}

constexpr std::u16string_view unfinishedSuffix = u".~new";

// Lets `fill` write a new file beside the old one, then puts it in its place in one step: whoever
// is killed on the way leaves the old contents whole.
template <class Fill>
bool replaceFile(const std::u16string& path, Fill fill) {
    const std::u16string unfinished = path + std::u16string(unfinishedSuffix);
    const auto discard = [&] {
        return SetFileAttributesW(unfinished.c_str(), FILE_ATTRIBUTE_NORMAL) &&
               DeleteFileW(unfinished.c_str());
    };
    // One that was left behind is written over, unless its attributes are in the way.
    if ((fill(unfinished) || (discard() && fill(unfinished))) &&
        MoveFileExW(unfinished.c_str(), path.c_str(), MOVEFILE_REPLACE_EXISTING))
        return true;
    discard();
    return false;
}

bool setWriteTime(const UniqueHandle& file, const DateTime& time) {
    const SYSTEMTIME systemTime = time.toSystemTime();
    FILETIME fileTime;
    return file && SystemTimeToFileTime(&systemTime, &fileTime) &&
           SetFileTime(file.get(), &fileTime, &fileTime, &fileTime);
}

// With the time of its source, if it has one.
bool replaceContents(const std::u16string& path, const Bytes& bytes, const AccessList* access,
                     DWORD attributes, const DateTime* sourceTime) {
    return underLock(path, false, [&] {
        createParentDirectory(path);
        return replaceFile(path, [&](const std::u16string& unfinished) {
            SharedAttributes security(access);
            const UniqueHandle file =
                ownHandle(CreateFileW(unfinished.c_str(), GENERIC_WRITE, FILE_SHARE_READ,
                                      security.get(), CREATE_ALWAYS, attributes, nullptr));
            DWORD written = 0;
            const auto size = static_cast<DWORD>(bytes.size());
            return file && size == bytes.size() &&
                   (bytes.empty() ||
                    (WriteFile(file.get(), bytes.data(), size, &written, nullptr) &&
                     written == size)) &&
                   (!sourceTime || setWriteTime(file, *sourceTime));
        });
    });
}

bool readRange(const std::u16string& path, Bytes& bytes, ULONGLONG offset, DWORD maximum) {
    // Whoever replaces or deletes the file meanwhile may do so.
    const UniqueHandle file = ownHandle(CreateFileW(
        path.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, nullptr,
        OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr));
    LARGE_INTEGER size;
    if (!file || !GetFileSizeEx(file.get(), &size))
        return false;
    const auto length = static_cast<ULONGLONG>(size.QuadPart);
    if (length == 0 || maximum == 0)
        return true;
    if (offset >= length)
        return false;
    if (offset != 0) {
        LARGE_INTEGER target;
        LARGE_INTEGER reached;
        target.QuadPart = static_cast<LONGLONG>(offset);
        if (!SetFilePointerEx(file.get(), target, &reached, FILE_BEGIN) ||
            reached.QuadPart != target.QuadPart)
            return false;
    }
    const auto count = static_cast<DWORD>(std::min<ULONGLONG>(length - offset, maximum));
    bytes.resize(count);
    DWORD read = 0;
    return ReadFile(file.get(), bytes.data(), count, &read, nullptr) && read == count;
}

void appendFiles(const std::u16string& folder, WideStrings& files) {
    visitEntries(folder, [&](const std::u16string& name, DWORD attributes) {
        if (attributes & FILE_ATTRIBUTE_DIRECTORY)
            appendFiles(folder + name + u"\\", files);
        else if (!name.ends_with(unfinishedSuffix))
            files.push_back(unifyPathSeparators(folder, u'/') + name);
    });
}

bool toDateTime(const FILETIME& fileTime, DateTime& time) {
    SYSTEMTIME systemTime;
    if (!FileTimeToSystemTime(&fileTime, &systemTime))
        return false;
    time = DateTime::fromSystemTime(systemTime);
    return true;
}

// The beginning of file times for a missing file.
FILETIME getLastWriteTime(const std::u16string& path) {
    const auto entry = findEntry(path);
    return entry ? entry->ftLastWriteTime : FILETIME{};
}

}  // namespace

bool createDirectoryLocked(const std::u16string& path, const AccessList* access) {
    return underLock(path, true, [&] {
        if (PathIsDirectoryW(path.c_str()))
            return true;
        SharedAttributes attributes(access);
        std::u16string prefix;
        for (const std::u16string& element : splitString(path, u"\\", true)) {
            prefix += element + u"\\";
            if (!PathIsDirectoryW(prefix.c_str()))
                CreateDirectoryW(prefix.c_str(), attributes.get());
        }
        return true;
    });
}

bool directoryExistsLocked(const std::u16string& path) {
    return orFailure(false, [&] { return PathIsDirectoryW(path.c_str()) != FALSE; });
}

WideStrings listFilesLocked(const std::u16string& folder) {
    WideStrings files;
    try {
        appendFiles(folder, files);
    } catch (const std::exception&) {
        files.clear();
    }
    return files;
}

WideStrings listFoldersLocked(const std::u16string& folder) {
    return orFailure(WideStrings(), [&] {
        WideStrings names;
        visitEntries(folder, [&](const std::u16string& name, DWORD attributes) {
            if (attributes & FILE_ATTRIBUTE_DIRECTORY)
                names.push_back(name);
        });
        return names;
    });
}

bool folderTreeHasNoFiles(const std::u16string& folder) {
    return orFailure(false, [&] {
        bool empty = true;
        visitEntries(folder, [&](const std::u16string& name, DWORD attributes) {
            // A link may lead to files, wherever they are.
            empty = empty && attributes & FILE_ATTRIBUTE_DIRECTORY &&
                    !(attributes & FILE_ATTRIBUTE_REPARSE_POINT) &&
                    folderTreeHasNoFiles(folder + name + u"\\");
        });
        return empty;
    });
}

bool readFileLocked(const std::u16string& path, Bytes& bytes, ULONGLONG offset, DWORD maximum) {
    const bool read = orFailure(false, [&] { return readRange(path, bytes, offset, maximum); });
    if (!read)
        bytes.clear();
    return read;
}

bool writeFileLocked(const std::u16string& path, const Bytes& bytes, const AccessList* access,
                     DWORD attributes) {
    return replaceContents(path, bytes, access, attributes, nullptr);
}

bool writeDerivedFileLocked(const std::u16string& path, const Bytes& bytes,
                            const DateTime& sourceTime) {
    return replaceContents(path, bytes, nullptr, FILE_ATTRIBUTE_NORMAL, &sourceTime);
}

bool fileExistsLocked(const std::u16string& path) {
    return orFailure(false, [&] {
        // A pattern or a short alias finds an entry of another name.
        const auto entry = findEntry(path);
        return entry &&
               toLowerString(entry->cFileName) == toLowerString(path.substr(path.rfind(u'\\') + 1));
    });
}

bool deleteFileLocked(const std::u16string& path) {
    return underLock(path, false, [&] { return DeleteFileW(path.c_str()) != FALSE; });
}

bool copyFileLocked(const std::u16string& source, const std::u16string& target, bool overwrite) {
    // In the order of their names, so that copies in opposite directions don't wait for each other.
    const auto& [first, second] = std::minmax(source, target);
    return underLock(first, false, [&] {
        return underLock(second, false, [&] {
            if (!overwrite && PathFileExistsW(target.c_str()))
                return false;
            createParentDirectory(target);
            return replaceFile(target, [&](const std::u16string& unfinished) {
                return CopyFileW(source.c_str(), unfinished.c_str(), FALSE) != FALSE;
            });
        });
    });
}

DateTime getLocalFileTimeLocked(const std::u16string& path) {
    return orFailure(DateTime(), [&] {
        DateTime time;
        const FILETIME written = getLastWriteTime(path);
        FILETIME local;
        if (FileTimeToLocalFileTime(&written, &local))
            toDateTime(local, time);
        return time;
    });
}

DateTime getFileTimeLocked(const std::u16string& path) {
    return orFailure(DateTime(), [&] {
        DateTime time;
        toDateTime(getLastWriteTime(path), time);
        return time;
    });
}

bool tryGetFileTimeLocked(const std::u16string& path, DateTime& time) {
    return orFailure(false, [&] {
        const auto entry = findEntry(path);
        return entry && toDateTime(entry->ftLastWriteTime, time);
    });
}

bool setFileTimeLocked(const std::u16string& path, const DateTime& time) {
    return underLock(path, false, [&] {
        return setWriteTime(ownHandle(CreateFileW(path.c_str(), GENERIC_WRITE, 0, nullptr,
                                                  OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr)),
                            time);
    });
}

bool waitForPackageReaders(const std::function<bool()>& step) {
    constexpr int attempts = 100;
    constexpr DWORD pause = 20;
    for (int attempt = 1; !step(); ++attempt) {
        if (attempt == attempts)
            return false;
        Sleep(pause);
    }
    return true;
}

bool removeDirectoryTreeLocked(const std::u16string& folder) {
    const std::u16string path = appendPathSeparator(folder, u'\\');
    return underLock(path, false, [&] {
        // A link is removed itself: what it leads to may be anyone's.
        if (!(GetFileAttributesW(path.c_str()) & FILE_ATTRIBUTE_REPARSE_POINT))
            visitEntries(path, [&](const std::u16string& name, DWORD attributes) {
                if (attributes & FILE_ATTRIBUTE_DIRECTORY)
                    removeDirectoryTreeLocked(path + name);
                else
                    deleteFileLocked(path + name);
            });
        return RemoveDirectoryW(path.c_str()) != FALSE;
    });
}

bool copyDirectoryTree(const std::u16string& source, const std::u16string& target, bool overwrite) {
    const std::u16string from = appendPathSeparator(source, u'\\');
    const std::u16string to = appendPathSeparator(target, u'\\');
    bool complete = true;
    for (const std::u16string& file : listFilesLocked(from))
        complete &= copyFileLocked(
            file, to + unifyPathSeparators(std::u16string_view(file).substr(from.size()), u'\\'),
            overwrite);
    return complete;
}
