#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <windows.h>

#include <algorithm>
#include <cerrno>

#include "files/entries.h"
#include "files/host_file.h"
#include "files/paths.h"
#include "files/share_lock.h"
#include "system/kernel_object.h"
#include "system/last_error.h"

namespace {

using namespace platform;

class File : public KernelObject {
public:
    File(FileDescriptor descriptor, unsigned uses)
        : descriptor_(std::move(descriptor)), uses_(uses) {}
    ~File() override { unlockShare(number()); }

    int number() const { return descriptor_.number(); }
    bool may(FileUse use) const { return uses_ & use; }

private:
    FileDescriptor descriptor_;
    unsigned uses_;
};

struct Request {
    unsigned uses;
    DWORD shareMode;
    DWORD disposition;
    DWORD attributes;
    const SECURITY_ATTRIBUTES* security;

    bool mayCreate() const {
        return disposition != OPEN_EXISTING && disposition != TRUNCATE_EXISTING;
    }
    bool truncates() const {
        return disposition == CREATE_ALWAYS || disposition == TRUNCATE_EXISTING;
    }
    // Emptying a file is writing, whatever the handle may do afterwards.
    unsigned neededUses() const { return truncates() ? uses | usesWrite : uses; }
    // Share locks take a descriptor that can read.
    int flags() const { return O_CLOEXEC | (neededUses() & usesWrite ? O_RDWR : O_RDONLY); }
};

// 0, or why an existing file may not be opened so.
DWORD refusal(const struct stat& status, const Request& request) {
    if (request.disposition == CREATE_NEW)
        return ERROR_FILE_EXISTS;
    if (S_ISDIR(status.st_mode))
        return ERROR_ACCESS_DENIED;
    if (isReadOnly(status) && request.neededUses() & usesWrite)
        return ERROR_ACCESS_DENIED;
    if (request.disposition == CREATE_ALWAYS && isHidden(status) &&
        !(request.attributes & FILE_ATTRIBUTE_HIDDEN))
        return ERROR_ACCESS_DENIED;
    return ERROR_SUCCESS;
}

// The host reads times only when it must; reading a file leaves them as they are.
FileDescriptor openQuietly(const std::string& path, int flags) {
    const int file = open(path.c_str(), flags | O_NOATIME);
    return FileDescriptor(file < 0 && errno == EPERM ? open(path.c_str(), flags) : file);
}

// Creates a file where none of the name is, in whatever spelling. EEXIST when another process was
// faster.
FileDescriptor create(LPCWSTR name, const Request& request) {
    const FolderLock lock(findHostPath(name).path);
    const HostPath host = findHostPath(name);
    if (host.exists) {
        errno = EEXIST;
        return FileDescriptor();
    }
    FileDescriptor file(
        open(host.path.c_str(), request.flags() | O_RDWR | O_CREAT | O_EXCL | O_NOATIME, 0666));
    struct stat status;
    if (file.isOpen() && request.attributes & (FILE_ATTRIBUTE_READONLY | FILE_ATTRIBUTE_HIDDEN) &&
        fstat(file.number(), &status) == 0)
        fchmod(file.number(), modeWith(status.st_mode, request.attributes));
    if (file.isOpen())
        applySecurity(name, request.security);
    return file;
}

bool isDeleted(int file) {
    struct stat status;
    return fstat(file, &status) == 0 && status.st_nlink == 0;
}

// Answers INVALID_HANDLE_VALUE with the last error set; after a success ERROR_ALREADY_EXISTS tells
// that the file was there.
HANDLE openFile(LPCWSTR name, const Request& request) {
    const auto fail = [](DWORD code) {
        SetLastError(code);
        return INVALID_HANDLE_VALUE;
    };
    // Again when the file is created, replaced or deleted by others in between.
    for (;;) {
        const HostPath host = findHostPath(name);
        if (host.path.empty())
            return fail(ERROR_INVALID_NAME);
        FileDescriptor file;
        if (host.exists) {
            struct stat status;
            if (stat(host.path.c_str(), &status) != 0) {
                if (!statusOf(host.path))
                    continue;
                return fail(hostError());
            }
            if (const DWORD code = refusal(status, request))
                return fail(code);
            file = openQuietly(host.path, request.flags());
        } else {
            if (!host.folderExists)
                return fail(ERROR_PATH_NOT_FOUND);
            if (!request.mayCreate())
                return fail(ERROR_FILE_NOT_FOUND);
            file = create(name, request);
        }
        if (!file.isOpen()) {
            if (errno == (host.exists ? ENOENT : EEXIST))
                continue;
            return fail(hostError());
        }
        if (!lockShare(file.number(), request.neededUses(), request.shareMode))
            return fail(ERROR_SHARING_VIOLATION);
        // The name may stand for another file since it was looked up.
        if (isDeleted(file.number()))
            continue;
        if (host.exists && request.truncates()) {
            struct stat status;
            if (ftruncate(file.number(), 0) != 0)
                return fail(hostError());
            if (request.disposition == CREATE_ALWAYS && fstat(file.number(), &status) == 0)
                fchmod(file.number(), modeWith(status.st_mode, request.attributes));
        }
        const bool existed = host.exists && request.mayCreate();
        SetLastError(existed ? ERROR_ALREADY_EXISTS : ERROR_SUCCESS);
        return openHandle(std::make_shared<File>(std::move(file), request.uses));
    }
}

// Null, with the last error set, for a handle that wasn't opened for this use.
std::shared_ptr<File> findFile(HANDLE handle, FileUse use) {
    auto file = findObject<File>(handle);
    if (file && !file->may(use)) {
        SetLastError(ERROR_ACCESS_DENIED);
        return nullptr;
    }
    return file;
}

// The host may take or give less at a time than it was asked for.
template <class Step>
BOOL transfer(const std::shared_ptr<File>& file, DWORD count, DWORD* transferred, Step step) {
    DWORD done = 0;
    if (transferred)
        *transferred = 0;
    if (!file)
        return FALSE;
    while (done < count) {
        const ssize_t part = step(done);
        if (part < 0 && errno != EINTR)
            return failWithHostError();
        if (part == 0)
            break;
        done += static_cast<DWORD>(std::max<ssize_t>(part, 0));
        if (transferred)
            *transferred = done;
    }
    return TRUE;
}

bool isUnchanged(const FILETIME* time) {
    return !time || (time->dwLowDateTime == 0 && time->dwHighDateTime == 0);
}

}  // namespace

HANDLE CreateFileW(LPCWSTR name, DWORD access, DWORD shareMode, SECURITY_ATTRIBUTES* security,
                   DWORD disposition, DWORD flagsAndAttributes, HANDLE) {
    const Request request{usesOf(access), shareMode, disposition, flagsAndAttributes, security};
    if (!name || disposition < CREATE_NEW || disposition > TRUNCATE_EXISTING ||
        (disposition == TRUNCATE_EXISTING && !(request.uses & usesWrite))) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return INVALID_HANDLE_VALUE;
    }
    return openFile(name, request);
}

BOOL ReadFile(HANDLE handle, LPVOID buffer, DWORD count, DWORD* read, OVERLAPPED*) {
    const auto file = findFile(handle, usesRead);
    return transfer(file, count, read, [&](DWORD done) {
        return ::read(file->number(), static_cast<BYTE*>(buffer) + done, count - done);
    });
}

BOOL WriteFile(HANDLE handle, LPCVOID buffer, DWORD count, DWORD* written, OVERLAPPED*) {
    const auto file = findFile(handle, usesWrite);
    return transfer(file, count, written, [&](DWORD done) {
        return write(file->number(), static_cast<const BYTE*>(buffer) + done, count - done);
    });
}

BOOL GetFileSizeEx(HANDLE handle, LARGE_INTEGER* size) {
    const auto file = findObject<File>(handle);
    struct stat status;
    if (!file)
        return FALSE;
    if (fstat(file->number(), &status) != 0)
        return failWithHostError();
    size->QuadPart = status.st_size;
    return TRUE;
}

DWORD GetFileSize(HANDLE handle, DWORD* high) {
    LARGE_INTEGER size;
    if (!GetFileSizeEx(handle, &size))
        return INVALID_FILE_SIZE;
    if (high)
        *high = static_cast<DWORD>(size.u.HighPart);
    // So that a size that looks like the failure can be told from it.
    SetLastError(ERROR_SUCCESS);
    return size.u.LowPart;
}

BOOL SetFilePointerEx(HANDLE handle, LARGE_INTEGER distance, LARGE_INTEGER* position,
                      DWORD method) {
    const auto file = findObject<File>(handle);
    if (!file)
        return FALSE;
    static constexpr int origins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    if (method > FILE_END)
        return failWith(ERROR_INVALID_PARAMETER);
    const off_t reached = lseek(file->number(), distance.QuadPart, origins[method]);
    if (reached < 0)
        return failWith(errno == EINVAL ? ERROR_NEGATIVE_SEEK : hostError());
    if (position)
        position->QuadPart = reached;
    return TRUE;
}

DWORD SetFilePointer(HANDLE handle, LONG distance, LONG* high, DWORD method) {
    LARGE_INTEGER whole;
    whole.QuadPart = distance;
    if (high) {
        whole.u.LowPart = static_cast<DWORD>(distance);
        whole.u.HighPart = *high;
    }
    if (!SetFilePointerEx(handle, whole, &whole, method))
        return INVALID_SET_FILE_POINTER;
    if (high)
        *high = whole.u.HighPart;
    SetLastError(ERROR_SUCCESS);
    return whole.u.LowPart;
}

BOOL GetFileTime(HANDLE handle, FILETIME* creation, FILETIME* access, FILETIME* write) {
    const auto file = findObject<File>(handle);
    struct stat status;
    if (!file)
        return FALSE;
    if (fstat(file->number(), &status) != 0)
        return failWithHostError();
    const FileTimes times = timesOf("/proc/self/fd/" + std::to_string(file->number()), status);
    if (creation)
        *creation = times.creation;
    if (access)
        *access = times.access;
    if (write)
        *write = times.write;
    return TRUE;
}

BOOL SetFileTime(HANDLE handle, const FILETIME* creation, const FILETIME* access,
                 const FILETIME* write) {
    const auto file = findFile(handle, usesWrite);
    if (!file)
        return FALSE;
    if (!isUnchanged(creation) && !setCreationTime(file->number(), *creation))
        return failWithHostError();
    const timespec unchanged{0, UTIME_OMIT};
    const timespec times[] = {isUnchanged(access) ? unchanged : toHostTime(*access),
                              isUnchanged(write) ? unchanged : toHostTime(*write)};
    return futimens(file->number(), times) == 0 || failWithHostError();
}
