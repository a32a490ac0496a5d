/*
 * Hands out control identifiers, taking a released one before it counts on from the first.
 */
#include "window/control_id_pool.h"

WORD ControlIdPool::allocate() {
    if (!free_.empty()) {
        const WORD id = free_.back();
        free_.pop_back();
        return id;
    }
    return next_ <= last_ ? next_++ : fallback_;
}

void ControlIdPool::release(WORD id) {
    if (id >= first_ && id <= last_ && id != fallback_)
        free_.push_back(id);
}
