#include <errhandlingapi.h>
#include <platform/control.h>
#include <synchapi.h>
#include <unistd.h>
#include <winerror.h>

#include <atomic>
#include <cerrno>
#include <ctime>
#include <map>
#include <mutex>
#include <string_view>

#include "sync/mutex_memory.h"
#include "sync/waitable.h"
#include "text/utf.h"

namespace platform {
namespace {

const std::string filePrefix = "print-platform-";

// In memory where the host offers that: the files are made and removed all the time.
const std::string& memoryFolder(const std::string& disk) {
    static const std::string sharedMemory = "/dev/shm";
    static const bool isOffered = access(sharedMemory.c_str(), W_OK) == 0;
    return isOffered ? sharedMemory : disk;
}

struct SharedMutex {
    std::unique_ptr<MutexMemory> memory;
    int handles = 0;
    // Times that threads of this process hold it.
    std::atomic<int> holds = 0;
};

// The named mutexes that this process uses. One name has one address in a process: a thread's list
// of the mutexes it holds, which the kernel reads at its end, leads through them.
class MutexTable {
public:
    static MutexTable& instance() {
        static MutexTable& table = *new MutexTable;
        return table;
    }

    std::shared_ptr<SharedMutex> open(const std::string& path, bool& existed) {
        std::lock_guard lock(mutex_);
        auto& entry = entries_[path];
        existed = true;
        if (!entry) {
            auto memory = MutexMemory::open(path, existed);
            if (!memory) {
                entries_.erase(path);
                return nullptr;
            }
            entry = std::make_shared<SharedMutex>();
            entry->memory = std::move(memory);
        }
        ++entry->handles;
        return entry;
    }

    // A mutex that is still held stays, as its owner has to be found when it ends.
    void close(const std::string& path, SharedMutex& mutex) {
        std::lock_guard lock(mutex_);
        if (--mutex.handles == 0 && mutex.holds == 0)
            entries_.erase(path);
    }

private:
    MutexTable() {
        MutexMemory::sweep(memoryFolder(root()), filePrefix);
        pthread_atfork([] { instance().prepareFork(); }, [] { instance().mutex_.unlock(); },
                       [] { instance().mutex_.unlock(); });
    }

    void prepareFork() {
        mutex_.lock();
        for (auto& [path, entry] : entries_)
            entry->memory->keepFile();
    }

    std::mutex mutex_;
    std::map<std::string, std::shared_ptr<SharedMutex>> entries_;
};

timespec deadlineAfter(DWORD milliseconds) {
    timespec time;
    clock_gettime(CLOCK_MONOTONIC, &time);
    time.tv_sec += milliseconds / 1000;
    time.tv_nsec += static_cast<long>(milliseconds % 1000) * 1'000'000;
    if (time.tv_nsec >= 1'000'000'000) {
        ++time.tv_sec;
        time.tv_nsec -= 1'000'000'000;
    }
    return time;
}

class Mutex : public Waitable {
public:
    // An empty path stands for a mutex without a name.
    Mutex(std::string path, std::shared_ptr<SharedMutex> shared)
        : path_(std::move(path)), shared_(std::move(shared)) {}
    ~Mutex() override {
        if (!path_.empty())
            MutexTable::instance().close(path_, *shared_);
    }

    DWORD wait(DWORD milliseconds) override {
        switch (lock(milliseconds)) {
            case 0:
                ++shared_->holds;
                return WAIT_OBJECT_0;
            case EOWNERDEAD:
                pthread_mutex_consistent(shared_->memory->mutex());
                shared_->holds = 1;
                return WAIT_ABANDONED;
            case EBUSY:
            case ETIMEDOUT:
                return WAIT_TIMEOUT;
            default:
                SetLastError(ERROR_INVALID_HANDLE);
                return WAIT_FAILED;
        }
    }

    bool release() {
        // Counted down first: once unlocked, another thread may set the count.
        --shared_->holds;
        if (pthread_mutex_unlock(shared_->memory->mutex()) == 0)
            return true;
        ++shared_->holds;
        SetLastError(ERROR_NOT_OWNER);
        return false;
    }

private:
    int lock(DWORD milliseconds) {
        pthread_mutex_t* mutex = shared_->memory->mutex();
        if (milliseconds == INFINITE)
            return pthread_mutex_lock(mutex);
        if (milliseconds == 0)
            return pthread_mutex_trylock(mutex);
        timespec deadline = deadlineAfter(milliseconds);
        return pthread_mutex_clocklock(mutex, CLOCK_MONOTONIC, &deadline);
    }

    std::string path_;
    std::shared_ptr<SharedMutex> shared_;
};

// The 128-bit FNV-1a hash.
std::string hashText(std::string_view text) {
    constexpr auto prime = (static_cast<unsigned __int128>(1) << 88) + 0x13B;
    auto hash = (static_cast<unsigned __int128>(0x6C62272E07BB0142) << 64) + 0x62B821756295C58D;
    for (char character : text)
        hash = (hash ^ static_cast<unsigned char>(character)) * prime;
    std::string result;
    for (int shift = 124; shift >= 0; shift -= 4)
        result += "0123456789abcdef"[static_cast<unsigned>(hash >> shift) & 0xF];
    return result;
}

bool dropPrefix(std::u16string_view& name, std::u16string_view prefix) {
    if (!name.starts_with(prefix))
        return false;
    name.remove_prefix(prefix.size());
    return true;
}

// Empty, with the last error set, for a name that no mutex can have.
std::string pathOfMutex(std::u16string_view name) {
    // The longest name that the system's object names can take.
    if (name.size() > 32'000) {
        SetLastError(ERROR_INVALID_NAME);
        return {};
    }
    bool isGlobal = false;
    // The global namespace holds a link of its own name to itself.
    while (dropPrefix(name, u"Global\\"))
        isGlobal = true;
    if (!isGlobal)
        dropPrefix(name, u"Local\\");
    if (name.empty() || name.find(u'\\') != name.npos) {
        SetLastError(ERROR_PATH_NOT_FOUND);
        return {};
    }
    // Named after a hash, as file names are too short for those of mutexes, which hold whole paths.
    const std::string disk = root();
    return memoryFolder(disk) + '/' + filePrefix +
           hashText(disk + (isGlobal ? "|global|" : "|local|") + toUtf8(name));
}

}  // namespace
}  // namespace platform

HANDLE CreateMutexW(LPSECURITY_ATTRIBUTES, BOOL initialOwner, LPCWSTR name) {
    using namespace platform;
    std::string path;
    std::shared_ptr<SharedMutex> shared;
    bool existed = false;
    if (name && *name) {
        path = pathOfMutex(name);
        if (path.empty())
            return nullptr;
        shared = MutexTable::instance().open(path, existed);
        if (!shared)
            return nullptr;
    } else {
        shared = std::make_shared<SharedMutex>();
        shared->memory = MutexMemory::createPrivate();
        if (!shared->memory)
            return nullptr;
    }
    auto mutex = std::make_shared<Mutex>(std::move(path), std::move(shared));
    if (initialOwner && !existed)
        mutex->wait(INFINITE);
    HANDLE handle = openHandle(std::move(mutex));
    SetLastError(existed ? ERROR_ALREADY_EXISTS : ERROR_SUCCESS);
    return handle;
}

BOOL ReleaseMutex(HANDLE mutex) {
    auto object = platform::findObject<platform::Mutex>(mutex);
    return object && object->release();
}
