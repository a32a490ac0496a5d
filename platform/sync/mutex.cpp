#include <errhandlingapi.h>
#include <platform/control.h>
#include <synchapi.h>
#include <unistd.h>
#include <winerror.h>

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <ctime>
#include <map>
#include <mutex>
#include <set>
#include <string_view>

#include "sync/shared_mutexes.h"
#include "sync/waitable.h"
#include "text/utf.h"

namespace platform {
namespace {

const std::string filePrefix = "print-platform-";

// In memory where the host offers that: on a disk, locking would wait for the disk at times.
const std::string& memoryFolder(const std::string& disk) {
    static const std::string sharedMemory = "/dev/shm";
    static const bool isOffered = access(sharedMemory.c_str(), W_OK) == 0;
    return isOffered ? sharedMemory : disk;
}

// The 128-bit FNV-1a hash.
SharedMutexes::Name hashText(std::string_view text) {
    constexpr auto prime = (static_cast<SharedMutexes::Name>(1) << 88) + 0x13B;
    auto hash = (static_cast<SharedMutexes::Name>(0x6C62272E07BB0142) << 64) + 0x62B821756295C58D;
    for (char character : text)
        hash = (hash ^ static_cast<unsigned char>(character)) * prime;
    return hash;
}

std::string hexText(SharedMutexes::Name number) {
    std::string result;
    for (int shift = 124; shift >= 0; shift -= 4)
        result += "0123456789abcdef"[static_cast<unsigned>(number >> shift) & 0xF];
    return result;
}

// The mutex behind the handles of this process.
struct OpenMutex {
    pthread_mutex_t* mutex = nullptr;
    int handles = 0;
    // Times that threads of this process hold it.
    std::atomic<int> holds = 0;

    // Where a named one lies.
    std::shared_ptr<SharedMutexes> store;
    int place = -1;
    SharedMutexes::Name name = 0;
};

// The named mutexes that this process uses. One name has one address in a process: a thread's list
// of the mutexes it holds, which the kernel reads at its end, leads through them.
class MutexTable {
public:
    static MutexTable& instance() {
        static MutexTable& table = *new MutexTable;
        return table;
    }

    // Null with the last error set.
    std::shared_ptr<OpenMutex> open(std::string_view name, bool& existed) {
        std::lock_guard lock(mutex_);
        if (!useStoreOf(root()))
            return nullptr;
        const SharedMutexes::Name hash = hashText(root_ + '|' + std::string(name));
        auto& entry = entries_[hash];
        existed = true;
        if (!entry) {
            const int place = store_->take(hash, existed);
            if (place < 0) {
                entries_.erase(hash);
                SetLastError(ERROR_NOT_ENOUGH_MEMORY);
                return nullptr;
            }
            entry = std::make_shared<OpenMutex>();
            entry->mutex = store_->mutex(place);
            entry->store = store_;
            entry->place = place;
            entry->name = hash;
        }
        ++entry->handles;
        return entry;
    }

    // A mutex that is still held stays, as its owner has to be found when it ends.
    void close(OpenMutex& mutex) {
        std::lock_guard lock(mutex_);
        if (--mutex.handles > 0 || mutex.holds > 0)
            return;
        mutex.store->giveBack(mutex.place);
        entries_.erase(mutex.name);
    }

private:
    MutexTable() {
        SharedMutexes::sweep(memoryFolder(root()), filePrefix);
        pthread_atfork([] { instance().mutex_.lock(); }, [] { instance().mutex_.unlock(); },
                       [] { instance().beginChild(); });
        std::atexit([] { instance().dropStore(); });
    }

    bool useStoreOf(const std::string& disk) {
        if (store_ && root_ == disk)
            return true;
        root_ = disk;
        store_ =
            SharedMutexes::open(memoryFolder(disk) + '/' + filePrefix + hexText(hashText(disk)));
        return store_ != nullptr;
    }

    // The last process to do so removes the file. What is used later on opens it again.
    void dropStore() {
        std::lock_guard lock(mutex_);
        store_.reset();
    }

    void beginChild() {
        std::set<SharedMutexes*> stores{store_.get()};
        for (auto& [name, entry] : entries_)
            stores.insert(entry->store.get());
        for (SharedMutexes* store : stores)
            if (store)
                store->separateFromParent();
        mutex_.unlock();
    }

    std::mutex mutex_;
    std::string root_;
    std::shared_ptr<SharedMutexes> store_;
    std::map<SharedMutexes::Name, std::shared_ptr<OpenMutex>> entries_;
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
    explicit Mutex(std::shared_ptr<OpenMutex> open) : open_(std::move(open)) {}
    ~Mutex() override {
        if (open_->store)
            MutexTable::instance().close(*open_);
        else if (open_->holds == 0)
            delete open_->mutex;
    }

    DWORD wait(DWORD milliseconds) override {
        switch (lock(milliseconds)) {
            case 0:
                ++open_->holds;
                return WAIT_OBJECT_0;
            case EOWNERDEAD:
                pthread_mutex_consistent(open_->mutex);
                open_->holds = 1;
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
        --open_->holds;
        if (pthread_mutex_unlock(open_->mutex) == 0)
            return true;
        ++open_->holds;
        SetLastError(ERROR_NOT_OWNER);
        return false;
    }

private:
    int lock(DWORD milliseconds) {
        pthread_mutex_t* mutex = open_->mutex;
        if (milliseconds == INFINITE)
            return pthread_mutex_lock(mutex);
        if (milliseconds == 0)
            return pthread_mutex_trylock(mutex);
        timespec deadline = deadlineAfter(milliseconds);
        return pthread_mutex_clocklock(mutex, CLOCK_MONOTONIC, &deadline);
    }

    std::shared_ptr<OpenMutex> open_;
};

bool dropPrefix(std::u16string_view& name, std::u16string_view prefix) {
    if (!name.starts_with(prefix))
        return false;
    name.remove_prefix(prefix.size());
    return true;
}

// Empty, with the last error set, for a name that no mutex can have.
std::string plainName(std::u16string_view name) {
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
    return (isGlobal ? "global|" : "local|") + toUtf8(name);
}

}  // namespace
}  // namespace platform

HANDLE CreateMutexW(LPSECURITY_ATTRIBUTES, BOOL initialOwner, LPCWSTR name) {
    using namespace platform;
    std::shared_ptr<OpenMutex> open;
    bool existed = false;
    if (name && *name) {
        const std::string plain = plainName(name);
        if (!plain.empty())
            open = MutexTable::instance().open(plain, existed);
        if (!open)
            return nullptr;
    } else {
        open = std::make_shared<OpenMutex>();
        open->mutex = new pthread_mutex_t;
        initializeMutex(open->mutex, PTHREAD_PROCESS_PRIVATE);
    }
    auto mutex = std::make_shared<Mutex>(std::move(open));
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
