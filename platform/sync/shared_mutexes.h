// The named mutexes that processes share, in one file that each of them maps once.
#pragma once

#include <pthread.h>

#include <memory>
#include <set>
#include <string>

namespace platform {

// Recursive, and robust: when its owner ends, killed or not, the next thread to lock it is told.
void initializeMutex(pthread_mutex_t* mutex, int shared);

// Locks on single bytes of the file tell who uses what. They end with their process, so that what
// a killed one used counts as free.
class SharedMutexes {
public:
    // 128 bits of a name's hash.
    using Name = unsigned __int128;

    // Null, with the last error set, when the file can't be used.
    static std::unique_ptr<SharedMutexes> open(const std::string& path);
    // Removes the files in the folder that no process uses.
    static void sweep(const std::string& folder, const std::string& prefix);
    ~SharedMutexes();
    SharedMutexes(const SharedMutexes&) = delete;
    SharedMutexes& operator=(const SharedMutexes&) = delete;

    // A place in the file, or -1 when all are taken. The caller takes a name once and hands it to
    // its threads itself, one at a time.
    int take(Name name, bool& existed);
    void giveBack(int place);
    pthread_mutex_t* mutex(int place) const;

    // A forked process shares its parent's locks until it has made its own.
    void separateFromParent();

private:
    struct Contents;
    class Gate;
    enum class Attempt { Opened, Failed, Again };

    SharedMutexes() = default;
    Attempt tryOpen();
    int findPlace(Name name) const;

    std::string path_;
    int file_ = -1;
    bool removesFile_ = false;
    Contents* contents_ = nullptr;
    std::set<int> taken_;
};

}  // namespace platform
