/*
 * Gives each thread its own ThreadCache through one slot. The slot holds a bare pointer, while the
 * list owns the caches, so value needs no lock and the mutex guards only the list.
 */
#include "entry/generic_tls.h"

#include <processthreadsapi.h>

#include <algorithm>

std::unique_ptr<GenericTLS> GenericTLS::create() {
    const DWORD slot = TlsAlloc();
    return slot == TLS_OUT_OF_INDEXES ? nullptr : std::unique_ptr<GenericTLS>(new GenericTLS(slot));
}

GenericTLS::~GenericTLS() {
    TlsFree(slot_);
}

ThreadCache* GenericTLS::value() const {
    return static_cast<ThreadCache*>(TlsGetValue(slot_));
}

ThreadCache* GenericTLS::valueOrNew() {
    if (ThreadCache* const cache = value())
        return cache;
    auto cache = std::make_unique<ThreadCache>();
    ThreadCache* const added = cache.get();
    const std::lock_guard lock(mutex_);
    // The list takes ownership before the slot is set; if setting fails, the lock is still held,
    // so the last entry is the one to remove.
    caches_.push_back(std::move(cache));
    if (TlsSetValue(slot_, added))
        return added;
    caches_.pop_back();
    return nullptr;
}

void GenericTLS::deleteValue() {
    ThreadCache* const cache = value();
    if (!cache)
        return;
    TlsSetValue(slot_, nullptr);
    // Declared before the guard, so the cache is destroyed after the mutex is free. splice moves
    // the list node without allocating.
    std::list<std::unique_ptr<ThreadCache>> removed;
    const std::lock_guard lock(mutex_);
    const auto place =
        std::ranges::find(caches_, cache, [](const auto& owner) { return owner.get(); });
    removed.splice(removed.end(), caches_, place);
}
