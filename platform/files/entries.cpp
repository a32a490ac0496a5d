/*
 * Carries out the Win32 calls that look up, create, copy, move and delete files and folders by
 * means of the host's own file calls. Names go through findHostPath, which tells whether the entry
 * and its folder exist. Deleting, moving and replacing a file also ask a Removal whether those who
 * have it open share that. Creating a folder and moving look the path up a second time under a
 * FolderLock before they act on it.
 */
#include <aclapi.h>
#include <fcntl.h>
#include <unistd.h>
#include <windows.h>

#include <vector>

#include "files/entries.h"
#include "files/host_file.h"
#include "files/paths.h"
#include "files/share_lock.h"
#include "system/last_error.h"
#include "text/utf.h"

namespace {

using namespace platform;

// Keeps others from denying that a file is deleted or replaced, while it is.
class Removal {
public:
    // O_NOFOLLOW keeps a link from being opened in place of its target, and O_NONBLOCK keeps the
    // open from waiting for a writer on a named pipe.
    explicit Removal(const std::string& path)
        : file_(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK)),
          gate_(file_.number()) {}

    // Not when somebody has the file open without sharing that.
    bool isAllowed() const {
        // What could not be opened, such as a link or an absent file, counts as allowed; the
        // rename or unlink that follows then decides.
        return !file_.isOpen() ||
               othersAllow(file_.number(), usesDelete,
                           FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE);
    }

private:
    // Must stay above gate_, which is built from its number and has to be destroyed before the
    // file is closed.
    FileDescriptor file_;
    ShareGate gate_;
};

class FileHandle {
public:
    explicit FileHandle(HANDLE handle) : handle_(handle) {}
    ~FileHandle() {
        if (isOpen())
            CloseHandle(handle_);
    }
    // A copy would close the same handle twice.
    FileHandle(const FileHandle&) = delete;
    FileHandle& operator=(const FileHandle&) = delete;

    bool isOpen() const { return handle_ != INVALID_HANDLE_VALUE; }
    HANDLE get() const { return handle_; }

private:
    HANDLE handle_;
};

}  // namespace

BOOL platform::replaceEntry(const std::string& source, const std::string& target) {
    const auto status = statusOf(target);
    // An absent target has no status and passes; folders and read-only files are never replaced.
    if (status && (S_ISDIR(status->st_mode) || isReadOnly(*status)))
        return failWith(ERROR_ACCESS_DENIED);
    // Lives until the function returns, so the gate covers the rename as well as the question
    // before it.
    const Removal replaced(target);
    if (!replaced.isAllowed())
        return failWith(ERROR_ACCESS_DENIED);
    // rename puts the source in the target's place in one step, so the name is at no time without
    // a file.
    return rename(source.c_str(), target.c_str()) == 0 || failWithHostError();
}

void platform::applySecurity(LPCWSTR name, const SECURITY_ATTRIBUTES* security) {
    BOOL isPresent = FALSE, isDefaulted = FALSE;
    PACL list = nullptr;
    // Without a descriptor, or with one that has no access list, the entry keeps what it was
    // created with. A list that is present but null is still passed on.
    if (security && security->lpSecurityDescriptor &&
        GetSecurityDescriptorDacl(security->lpSecurityDescriptor, &isPresent, &list,
                                  &isDefaulted) &&
        isPresent)
        SetNamedSecurityInfoW(const_cast<LPWSTR>(name), SE_FILE_OBJECT, DACL_SECURITY_INFORMATION,
                              nullptr, nullptr, list, nullptr);
}

DWORD GetFileAttributesW(LPCWSTR name) {
    const HostPath host = findHostPath(name ? name : u"");
    const auto status = host.exists ? statusOf(host.path) : std::nullopt;
    if (!status) {
        SetLastError(missingError(host));
        return INVALID_FILE_ATTRIBUTES;
    }
    return attributesOf(host.path, *status);
}

BOOL SetFileAttributesW(LPCWSTR name, DWORD attributes) {
    const HostPath host = findHostPath(name ? name : u"");
    const auto status = host.exists ? statusOf(host.path) : std::nullopt;
    if (!status)
        return failWith(missingError(host));
    // A folder's read-only attribute protects nothing in it; the host's bit would.
    if (S_ISDIR(status->st_mode))
        attributes &= ~FILE_ATTRIBUTE_READONLY;
    return chmod(host.path.c_str(), modeWith(status->st_mode, attributes)) == 0 ||
           failWithHostError();
}

BOOL DeleteFileW(LPCWSTR name) {
    const HostPath host = findHostPath(name ? name : u"");
    const auto status = host.exists ? statusOf(host.path) : std::nullopt;
    if (!status)
        return failWith(missingError(host));
    // unlink asks for rights on the folder and not on the file, so a read-only file has to be
    // turned down here.
    if (S_ISDIR(status->st_mode) || isReadOnly(*status))
        return failWith(ERROR_ACCESS_DENIED);
    const Removal removal(host.path);
    if (!removal.isAllowed())
        return failWith(ERROR_SHARING_VIOLATION);
    return unlink(host.path.c_str()) == 0 || failWithHostError();
}

BOOL CreateDirectoryW(LPCWSTR name, SECURITY_ATTRIBUTES* security) {
    const HostPath found = findHostPath(name ? name : u"");
    if (!found.folderExists)
        return failWith(ERROR_PATH_NOT_FOUND);
    if (found.exists)
        return failWith(ERROR_ALREADY_EXISTS);
    const FolderLock lock(found.path);
    // The first look only finds what to lock. The entry may have appeared before the lock was
    // held, so the answer under the lock is the one that counts.
    const HostPath host = findHostPath(name);
    if (host.exists)
        return failWith(ERROR_ALREADY_EXISTS);
    if (mkdir(host.path.c_str(), 0777) != 0)
        return failWithHostError();
    applySecurity(name, security);
    return TRUE;
}

BOOL RemoveDirectoryW(LPCWSTR name) {
    const HostPath host = findHostPath(name ? name : u"");
    const auto status = host.exists ? statusOf(host.path) : std::nullopt;
    if (!status)
        return failWith(missingError(host));
    // The attribute is tested and not the mode, since a link to a folder has to get past here to
    // reach the unlink below.
    if (!(attributesOf(host.path, *status) & FILE_ATTRIBUTE_DIRECTORY))
        return failWith(ERROR_DIRECTORY);
    // Of a link to a folder only the link goes.
    const int result =
        S_ISLNK(status->st_mode) ? unlink(host.path.c_str()) : rmdir(host.path.c_str());
    return result == 0 || failWithHostError();
}

BOOL CopyFileW(LPCWSTR source, LPCWSTR target, BOOL failIfExists) {
    const FileHandle from(CreateFileW(source, GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE,
                                      nullptr, OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr));
    FILETIME written;
    if (!from.isOpen() || !GetFileTime(from.get(), nullptr, nullptr, &written))
        return FALSE;
    // Shares nothing, so others can't open the copy while it is half written. It takes over the
    // source's attributes.
    const FileHandle to(CreateFileW(target, GENERIC_WRITE, 0, nullptr,
                                    failIfExists ? CREATE_NEW : CREATE_ALWAYS,
                                    GetFileAttributesW(source), nullptr));
    if (!to.isOpen())
        return FALSE;
    std::vector<BYTE> buffer(1 << 16);
    DWORD count = 0;
    // Ends with a read of no bytes, which is also written as none. With full reads, 150000 bytes
    // take 65536, 65536 and 18928, then 0.
    do {
        if (!ReadFile(from.get(), buffer.data(), static_cast<DWORD>(buffer.size()), &count,
                      nullptr) ||
            !WriteFile(to.get(), buffer.data(), count, nullptr, nullptr))
            return FALSE;
    } while (count);
    // Set after the last write, which would otherwise change the time again.
    return SetFileTime(to.get(), nullptr, nullptr, &written);
}

BOOL MoveFileExW(LPCWSTR source, LPCWSTR target, DWORD flags) {
    const HostPath from = findHostPath(source ? source : u"");
    if (!from.exists)
        return failWith(missingError(from));
    if (!findHostPath(target ? target : u"").folderExists)
        return failWith(ERROR_PATH_NOT_FOUND);

    const FolderLock lock(findHostPath(target).path);
    // Looked up again under the lock, as in CreateDirectoryW.
    HostPath to = findHostPath(target);
    if (to.exists && to.path == from.path) {
        // Nothing but another spelling.
        const std::u16string full = fullPath(target);
        // The path found ends in the name as it is stored, so that part is exchanged for the
        // caller's spelling: moving a.txt to A.TXT renames /d/a.txt to /d/A.TXT.
        to.path.replace(to.path.rfind('/') + 1, std::string::npos,
                        toUtf8(std::u16string_view(full).substr(full.rfind(u'\\') + 1)));
        return rename(from.path.c_str(), to.path.c_str()) == 0 || failWithHostError();
    }
    if (to.exists && !(flags & MOVEFILE_REPLACE_EXISTING))
        return failWith(ERROR_ALREADY_EXISTS);
    // The source loses its old name, so its users are asked too; replaceEntry asks those of the
    // target. The temporary lives to the end of the statement and so covers the rename.
    return Removal(from.path).isAllowed() ? replaceEntry(from.path, to.path)
                                          : failWith(ERROR_SHARING_VIOLATION);
}
