// The memory in which processes share a mutex.
#pragma once

#include <pthread.h>

#include <memory>
#include <string>

namespace platform {

// The mutex is robust: when its owner ends, killed or not, the next thread to lock it is told. It
// exists as long as a process has its file open: a lock on the file, which ends with the process,
// shows that one has. A file without one is a left-over and starts afresh.
class MutexMemory {
public:
    static std::unique_ptr<MutexMemory> createPrivate();
    // Null, with the last error set, when the file can't be used.
    static std::unique_ptr<MutexMemory> open(const std::string& path, bool& existed);
    // Removes what killed processes left in the folder, of names that may never be used again.
    static void sweep(const std::string& folder, const std::string& prefix);
    ~MutexMemory();
    MutexMemory(const MutexMemory&) = delete;
    MutexMemory& operator=(const MutexMemory&) = delete;

    pthread_mutex_t* mutex() const;
    // A forked process shares the lock on the file, which therefore no longer tells whether this
    // process is the last user.
    void keepFile() { removesFile_ = false; }

private:
    struct Shared;
    enum class Attempt { Opened, Failed, Again };

    MutexMemory() = default;
    Attempt tryOpen(bool& existed);
    bool map(int flags);

    std::string path_;
    int file_ = -1;
    bool removesFile_ = false;
    Shared* shared_ = nullptr;
};

}  // namespace platform
