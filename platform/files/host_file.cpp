#include "files/host_file.h"
#include "system/last_error.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <windows.h>

#include <cerrno>

namespace platform {

namespace {

constexpr char creationAttribute[] = "user.platform.created";
constexpr LONGLONG ticksPerSecond = 10'000'000;
// From 1601 to 1970.
constexpr LONGLONG hostEpoch = 11'644'473'600;

std::optional<FILETIME> hostCreationTime(const std::string& path) {
    struct statx status;
    if (statx(AT_FDCWD, path.c_str(), 0, STATX_BTIME, &status) != 0 ||
        !(status.stx_mask & STATX_BTIME))
        return std::nullopt;
    return toFileTime({status.stx_btime.tv_sec, status.stx_btime.tv_nsec});
}

}  // namespace

FileDescriptor::~FileDescriptor() {
    if (isOpen())
        close(number_);
}

DWORD hostError(int code) {
    switch (code) {
        case ENOENT:
            return ERROR_FILE_NOT_FOUND;
        case ENOTDIR:
            return ERROR_PATH_NOT_FOUND;
        case EEXIST:
            return ERROR_ALREADY_EXISTS;
        case ENOTEMPTY:
            return ERROR_DIR_NOT_EMPTY;
        case ENOSPC:
        case EDQUOT:
            return ERROR_DISK_FULL;
        case ENAMETOOLONG:
            return ERROR_INVALID_NAME;
        case ENOMEM:
            return ERROR_NOT_ENOUGH_MEMORY;
        case EXDEV:
            return ERROR_NOT_SAME_DEVICE;
        case EINVAL:
            return ERROR_INVALID_PARAMETER;
        default:
            return ERROR_ACCESS_DENIED;
    }
}

BOOL failWithHostError() {
    return failWith(hostError());
}

std::optional<struct stat> statusOf(const std::string& path) {
    struct stat status;
    if (lstat(path.c_str(), &status) != 0)
        return std::nullopt;
    return status;
}

bool isReadOnly(const struct stat& status) {
    return S_ISREG(status.st_mode) && !(status.st_mode & S_IWUSR);
}

bool isHidden(const struct stat& status) {
    return status.st_mode & S_ISVTX;
}

DWORD attributesOf(const std::string& path, const struct stat& status) {
    DWORD attributes = 0;
    if (S_ISLNK(status.st_mode)) {
        struct stat target;
        attributes = FILE_ATTRIBUTE_REPARSE_POINT;
        if (stat(path.c_str(), &target) == 0 && S_ISDIR(target.st_mode))
            attributes |= FILE_ATTRIBUTE_DIRECTORY;
        return attributes;
    }
    if (S_ISDIR(status.st_mode))
        attributes |= FILE_ATTRIBUTE_DIRECTORY;
    if (isReadOnly(status))
        attributes |= FILE_ATTRIBUTE_READONLY;
    if (isHidden(status))
        attributes |= FILE_ATTRIBUTE_HIDDEN;
    return attributes ? attributes : FILE_ATTRIBUTE_NORMAL;
}

mode_t modeWith(mode_t mode, DWORD attributes) {
    mode &= 07777;
    mode = attributes & FILE_ATTRIBUTE_HIDDEN ? mode | S_ISVTX : mode & ~S_ISVTX;
    return attributes & FILE_ATTRIBUTE_READONLY ? mode & ~(S_IWUSR | S_IWGRP | S_IWOTH)
                                                : mode | S_IWUSR;
}

FILETIME toFileTime(const timespec& time) {
    const auto ticks =
        static_cast<ULONGLONG>((time.tv_sec + hostEpoch) * ticksPerSecond + time.tv_nsec / 100);
    return {static_cast<DWORD>(ticks), static_cast<DWORD>(ticks >> 32)};
}

timespec toHostTime(const FILETIME& time) {
    const auto ticks = static_cast<LONGLONG>(static_cast<ULONGLONG>(time.dwHighDateTime) << 32 |
                                             time.dwLowDateTime);
    return {ticks / ticksPerSecond - hostEpoch, ticks % ticksPerSecond * 100};
}

FileTimes timesOf(const std::string& path, const struct stat& status) {
    FileTimes times{toFileTime(status.st_mtim), toFileTime(status.st_atim),
                    toFileTime(status.st_mtim)};
    if (getxattr(path.c_str(), creationAttribute, &times.creation, sizeof times.creation) !=
        sizeof times.creation)
        times.creation = hostCreationTime(path).value_or(times.write);
    return times;
}

bool setCreationTime(int file, const FILETIME& time) {
    return fsetxattr(file, creationAttribute, &time, sizeof time, 0) == 0 || errno == ENOTSUP;
}

FolderLock::FolderLock(const std::string& path)
    : folder_(
          open(path.substr(0, path.rfind('/') + 1).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (folder_.isOpen())
        flock(folder_.number(), LOCK_EX);
}

}  // namespace platform
