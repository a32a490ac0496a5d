#include "sync/shared_mutexes.h"

#include <errhandlingapi.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <winerror.h>

#include <atomic>
#include <cerrno>
#include <filesystem>
#include <new>
#include <utility>

namespace platform {

namespace {

constexpr int capacity = 4096;

// The byte that every user of the file locks; those of the places follow.
constexpr off_t presence = 0;
off_t byteOf(int place) {
    return 1 + place;
}

// Locks of the open file: their change of kind is atomic, a failed one leaves the lock as it was,
// and other files closed by the process don't end them.
bool lockByte(int file, off_t byte, short kind, int command = F_OFD_SETLK) {
    struct flock lock {};
    lock.l_type = kind;
    lock.l_whence = SEEK_SET;
    lock.l_start = byte;
    lock.l_len = 1;
    int result;
    do
        result = fcntl(file, command, &lock);
    while (result != 0 && errno == EINTR);
    return result == 0;
}

}  // namespace

struct SharedMutexes::Contents {
    struct Place {
        // 0 for a free place.
        Name name;
        pthread_mutex_t mutex;
    };

    // Set last, so that a creator killed halfway leaves nothing that another would trust.
    std::atomic<bool> isReady;
    pthread_mutex_t gate;
    // No place from here on was ever taken.
    int end;
    Place places[capacity];
};

// Held while places change hands. A process killed meanwhile leaves nothing half done: a place
// counts for others once its name is written.
class SharedMutexes::Gate {
public:
    explicit Gate(Contents& contents) : mutex_(&contents.gate) {
        if (pthread_mutex_lock(mutex_) == EOWNERDEAD)
            pthread_mutex_consistent(mutex_);
    }
    ~Gate() { pthread_mutex_unlock(mutex_); }
    Gate(const Gate&) = delete;
    Gate& operator=(const Gate&) = delete;

private:
    pthread_mutex_t* mutex_;
};

void initializeMutex(pthread_mutex_t* mutex, int shared) {
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutexattr_setpshared(&attributes, shared);
    pthread_mutexattr_setrobust(&attributes, PTHREAD_MUTEX_ROBUST);
    pthread_mutex_init(new (mutex) pthread_mutex_t, &attributes);
    pthread_mutexattr_destroy(&attributes);
}

std::unique_ptr<SharedMutexes> SharedMutexes::open(const std::string& path) {
    for (;;) {
        std::unique_ptr<SharedMutexes> mutexes(new SharedMutexes);
        mutexes->path_ = path;
        switch (mutexes->tryOpen()) {
            case Attempt::Opened:
                return mutexes;
            case Attempt::Failed:
                SetLastError(ERROR_ACCESS_DENIED);
                return nullptr;
            case Attempt::Again:
                break;
        }
    }
}

void SharedMutexes::sweep(const std::string& folder, const std::string& prefix) {
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
        if (!entry.path().filename().string().starts_with(prefix))
            continue;
        // Its end removes the file.
        SharedMutexes unused;
        unused.path_ = entry.path();
        unused.file_ = ::open(unused.path_.c_str(), O_RDWR | O_CLOEXEC);
        struct stat status;
        unused.removesFile_ = lockByte(unused.file_, presence, F_WRLCK) &&
                              fstat(unused.file_, &status) == 0 && status.st_nlink > 0;
    }
}

SharedMutexes::Attempt SharedMutexes::tryOpen() {
    file_ = ::open(path_.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    if (file_ < 0)
        return Attempt::Failed;
    const bool isFirst = lockByte(file_, presence, F_WRLCK);
    // Where another is preparing the file, this waits for it.
    if (!isFirst && !lockByte(file_, presence, F_RDLCK, F_OFD_SETLKW))
        return Attempt::Failed;
    struct stat status;
    if (fstat(file_, &status) != 0)
        return Attempt::Failed;
    if (status.st_nlink == 0)
        return Attempt::Again;

    // Allocated now: full memory must not show first when a place is used.
    if (isFirst && (ftruncate(file_, 0) != 0 || posix_fallocate(file_, 0, sizeof(Contents)) != 0))
        return Attempt::Failed;
    if (!isFirst && status.st_size < static_cast<off_t>(sizeof(Contents)))
        return Attempt::Again;
    void* address = mmap(nullptr, sizeof(Contents), PROT_READ | PROT_WRITE, MAP_SHARED, file_, 0);
    if (address == MAP_FAILED)
        return Attempt::Failed;
    contents_ = static_cast<Contents*>(address);
    if (isFirst) {
        initializeMutex(&contents_->gate, PTHREAD_PROCESS_SHARED);
        contents_->isReady = true;
        if (!lockByte(file_, presence, F_RDLCK))
            return Attempt::Failed;
    } else if (!contents_->isReady) {
        return Attempt::Again;
    }
    removesFile_ = true;
    return Attempt::Opened;
}

SharedMutexes::~SharedMutexes() {
    if (contents_)
        munmap(contents_, sizeof(Contents));
    if (file_ < 0)
        return;
    if (removesFile_ && lockByte(file_, presence, F_WRLCK))
        unlink(path_.c_str());
    close(file_);
}

// The place of the name or, without one, a free place; `capacity` when there is none.
int SharedMutexes::findPlace(Name name) const {
    const int end = contents_->end;
    int free = end;
    for (int place = 0; place < end; ++place) {
        if (contents_->places[place].name == name)
            return place;
        if (contents_->places[place].name == 0 && free == end)
            free = place;
    }
    // Killed processes leave places behind, which are looked for when there is no other.
    for (int place = 0; free == capacity && place < end; ++place) {
        if (!taken_.contains(place) && lockByte(file_, byteOf(place), F_WRLCK))
            free = place;
    }
    return free;
}

int SharedMutexes::take(Name name, bool& existed) {
    const Gate gate(*contents_);
    const int place = findPlace(name);
    if (place == capacity)
        return -1;
    auto& [storedName, mutex] = contents_->places[place];
    // Without a user the name is a left-over, and its mutex starts afresh.
    existed = storedName == name && !lockByte(file_, byteOf(place), F_WRLCK);
    lockByte(file_, byteOf(place), F_RDLCK);
    if (!existed) {
        storedName = 0;
        initializeMutex(&mutex, PTHREAD_PROCESS_SHARED);
        storedName = name;
        if (place == contents_->end)
            ++contents_->end;
    }
    taken_.insert(place);
    return place;
}

void SharedMutexes::giveBack(int place) {
    const Gate gate(*contents_);
    if (lockByte(file_, byteOf(place), F_WRLCK))
        contents_->places[place].name = 0;
    lockByte(file_, byteOf(place), F_UNLCK);
    taken_.erase(place);
}

pthread_mutex_t* SharedMutexes::mutex(int place) const {
    return &contents_->places[place].mutex;
}

void SharedMutexes::separateFromParent() {
    const int own = ::open(path_.c_str(), O_RDWR | O_CLOEXEC);
    lockByte(own, presence, F_RDLCK);
    for (const int place : taken_)
        lockByte(own, byteOf(place), F_RDLCK);
    close(std::exchange(file_, own));
}

}  // namespace platform
