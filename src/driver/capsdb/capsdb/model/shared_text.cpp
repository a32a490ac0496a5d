/*
 * Keeps one counted copy of each distinct non-empty text in a process-wide set. A SharedText takes
 * its pointer from findOrAdd, and the two intrusive pointer functions count the holders. Adding an
 * entry and removing the last holder's entry both happen under the pool's mutex, while other count
 * changes need no lock.
 */
#include "model/shared_text.h"

#include <mutex>
#include <unordered_set>

namespace {

// The two overloads let hash and comparison treat a view and a pooled entry alike, so a lookup
// builds no PooledText.
std::u16string_view textOf(std::u16string_view text) {
    return text;
}
std::u16string_view textOf(const PooledText& pooled) {
    return pooled.text;
}

struct TextHash {
    using is_transparent = void;
    std::size_t operator()(const auto& text) const {
        return std::hash<std::u16string_view>()(textOf(text));
    }
};

struct SameText {
    using is_transparent = void;
    bool operator()(const auto& a, const auto& b) const { return textOf(a) == textOf(b); }
};

struct Pool {
    std::mutex mutex;
    std::unordered_set<PooledText, TextHash, SameText> texts;
};

Pool& pool() {
    static Pool pool;
    return pool;
}

}  // namespace

const std::u16string SharedText::none;

void intrusive_ptr_add_ref(PooledText* text) {
    text->holders.fetch_add(1, std::memory_order_relaxed);
}

// With 2 or more holders the count drops without the lock. A count of 1 is lowered under it and
// tested again, because findOrAdd may have handed the entry out meanwhile: 1 becomes 2, then 1,
// and the entry stays.
void intrusive_ptr_release(PooledText* text) {
    for (unsigned holders = text->holders; holders > 1;) {
        if (text->holders.compare_exchange_weak(holders, holders - 1))
            return;
    }
    // The last one leaves under the lock, so that nobody finds a text that is about to go.
    const std::lock_guard lock(pool().mutex);
    if (--text->holders == 0)
        pool().texts.erase(pool().texts.find(*text));
}

// The returned pointer raises the count before the lock is released, so a release that waits for
// the lock sees the new holder.
SharedText::Pooled SharedText::findOrAdd(std::u16string_view text) {
    if (text.empty())
        return nullptr;
    auto& [mutex, texts] = pool();
    const std::lock_guard lock(mutex);
    auto found = texts.find(text);
    if (found == texts.end())
        found = texts.emplace(text).first;
    // The number of holders is no part of the key.
    return const_cast<PooledText*>(&*found);
}
