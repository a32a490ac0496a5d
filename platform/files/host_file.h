// What the host keeps of a file, in the driver's terms.
#pragma once

#include <sys/stat.h>
#include <windef.h>

#include <cerrno>
#include <ctime>
#include <optional>
#include <string>
#include <utility>

namespace platform {

class FileDescriptor {
public:
    explicit FileDescriptor(int number = -1) : number_(number) {}
    FileDescriptor(FileDescriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
    FileDescriptor& operator=(FileDescriptor&& other) noexcept {
        std::swap(number_, other.number_);
        return *this;
    }
    ~FileDescriptor();

    bool isOpen() const { return number_ >= 0; }
    int number() const { return number_; }

private:
    int number_;
};

// What the host's error means.
DWORD hostError(int code = errno);
BOOL failWithHostError();

// Of the entry itself: a link isn't followed.
std::optional<struct stat> statusOf(const std::string& path);

// The owner's write bit tells read-only files, the sticky bit (without a meaning for files, and a
// harmless one for folders of one owner) the hidden ones.
DWORD attributesOf(const std::string& path, const struct stat& status);
bool isReadOnly(const struct stat& status);
bool isHidden(const struct stat& status);
mode_t modeWith(mode_t mode, DWORD attributes);

FILETIME toFileTime(const timespec& time);
timespec toHostTime(const FILETIME& time);

struct FileTimes {
    FILETIME creation;
    FILETIME access;
    FILETIME write;
};
// A file's time of creation can't be set on the host, so one that was set lies in an extended
// attribute. Where the disk has none, the host's own is answered.
FileTimes timesOf(const std::string& path, const struct stat& status);
bool setCreationTime(int file, const FILETIME& time);

// While it lives no other process or thread adds, renames or replaces names in the folder: two
// spellings of one name must not become two files.
class FolderLock {
public:
    // Of the folder that holds the path.
    explicit FolderLock(const std::string& path);

private:
    FileDescriptor folder_;
};

}  // namespace platform
