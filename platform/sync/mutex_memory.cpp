#include "sync/mutex_memory.h"

#include <errhandlingapi.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <winerror.h>

#include <atomic>
#include <cerrno>
#include <cstdint>
#include <filesystem>
#include <new>

namespace platform {

struct MutexMemory::Shared {
    // Set last, so that a creator killed halfway leaves no mutex that another would trust.
    std::atomic<std::uint32_t> isReady;
    pthread_mutex_t mutex;
};

namespace {

// Locks of the open file: their change of kind is atomic, a failed one leaves the lock as it was,
// and other files closed by the process don't end them.
bool lockFile(int file, short kind, int command) {
    struct flock lock {};
    lock.l_type = kind;
    lock.l_whence = SEEK_SET;
    int result;
    do
        result = fcntl(file, command, &lock);
    while (result != 0 && errno == EINTR);
    return result == 0;
}

void initializeMutex(pthread_mutex_t* mutex) {
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutexattr_setpshared(&attributes, PTHREAD_PROCESS_SHARED);
    pthread_mutexattr_setrobust(&attributes, PTHREAD_MUTEX_ROBUST);
    pthread_mutex_init(new (mutex) pthread_mutex_t, &attributes);
    pthread_mutexattr_destroy(&attributes);
}

}  // namespace

std::unique_ptr<MutexMemory> MutexMemory::createPrivate() {
    std::unique_ptr<MutexMemory> memory(new MutexMemory);
    if (!memory->map(MAP_SHARED | MAP_ANONYMOUS)) {
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
        return nullptr;
    }
    initializeMutex(&memory->shared_->mutex);
    return memory;
}

std::unique_ptr<MutexMemory> MutexMemory::open(const std::string& path, bool& existed) {
    for (;;) {
        std::unique_ptr<MutexMemory> memory(new MutexMemory);
        memory->path_ = path;
        switch (memory->tryOpen(existed)) {
            case Attempt::Opened:
                return memory;
            case Attempt::Failed:
                SetLastError(ERROR_ACCESS_DENIED);
                return nullptr;
            case Attempt::Again:
                break;
        }
    }
}

void MutexMemory::sweep(const std::string& folder, const std::string& prefix) {
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        if (!entry.path().filename().string().starts_with(prefix))
            continue;
        // Its end removes the file.
        MutexMemory unused;
        unused.path_ = entry.path();
        unused.file_ = ::open(unused.path_.c_str(), O_RDWR | O_CLOEXEC);
        struct stat status;
        unused.removesFile_ = lockFile(unused.file_, F_WRLCK, F_OFD_SETLK) &&
                              fstat(unused.file_, &status) == 0 && status.st_nlink > 0;
    }
}

MutexMemory::Attempt MutexMemory::tryOpen(bool& existed) {
    file_ = ::open(path_.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    if (file_ < 0)
        return Attempt::Failed;
    bool isFirst = lockFile(file_, F_WRLCK, F_OFD_SETLK);
    // Where a creator is at work, this waits for it.
    if (!isFirst && !lockFile(file_, F_RDLCK, F_OFD_SETLKW))
        return Attempt::Failed;
    struct stat status;
    if (fstat(file_, &status) != 0)
        return Attempt::Failed;
    if (status.st_nlink == 0)
        return Attempt::Again;

    if (isFirst) {
        // Allocated now: a full disk must not show first when the memory is touched.
        if (posix_fallocate(file_, 0, sizeof(Shared)) != 0 || !map(MAP_SHARED))
            return Attempt::Failed;
        shared_->isReady = 0;
        initializeMutex(&shared_->mutex);
        shared_->isReady = 1;
        if (!lockFile(file_, F_RDLCK, F_OFD_SETLK))
            return Attempt::Failed;
    } else {
        if (status.st_size < static_cast<off_t>(sizeof(Shared)))
            return Attempt::Again;
        if (!map(MAP_SHARED))
            return Attempt::Failed;
        if (!shared_->isReady)
            return Attempt::Again;
    }
    existed = !isFirst;
    removesFile_ = true;
    return Attempt::Opened;
}

bool MutexMemory::map(int flags) {
    void* address = mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, flags, file_, 0);
    if (address == MAP_FAILED)
        return false;
    shared_ = static_cast<Shared*>(address);
    return true;
}

MutexMemory::~MutexMemory() {
    if (shared_)
        munmap(shared_, sizeof(Shared));
    if (file_ < 0)
        return;
    if (removesFile_ && lockFile(file_, F_WRLCK, F_OFD_SETLK))
        unlink(path_.c_str());
    close(file_);
}

pthread_mutex_t* MutexMemory::mutex() const {
    return &shared_->mutex;
}

}  // namespace platform
