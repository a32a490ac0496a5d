#pragma once

#include <windef.h>

#include <list>
#include <memory>
#include <mutex>

#include "entry/thread_cache.h"

// The module's one thread slot: each thread's ThreadCache.
class GenericTLS {
public:
    // Null when the process has no slot left.
    static std::unique_ptr<GenericTLS> create();
    // Deletes the caches of all threads, also of those that live on without the module.
    ~GenericTLS();
    GenericTLS(const GenericTLS&) = delete;
    GenericTLS& operator=(const GenericTLS&) = delete;

    // The calling thread's cache, null when it has none.
    ThreadCache* value() const;
    // Makes it when there is none; null when the slot can't be set.
    ThreadCache* valueOrNew();
    void deleteValue();

private:
    explicit GenericTLS(DWORD slot) : slot_(slot) {}

    DWORD slot_;
    // A lock of its own, under which nothing is called: threads end under the system's loader lock,
    // which holders of the module lock may wait for.
    std::mutex mutex_;
    std::list<std::unique_ptr<ThreadCache>> caches_;
};
