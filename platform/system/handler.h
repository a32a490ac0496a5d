#pragma once

#include <functional>
#include <mutex>
#include <utility>

namespace platform {

// A function that a host or a test sets to answer in the system's place; empty without one.
template <class Signature>
class Handler {
public:
    void set(std::function<Signature> function) {
        std::lock_guard lock(mutex_);
        function_ = std::move(function);
    }
    // A copy, so that it is called without the lock.
    std::function<Signature> get() {
        std::lock_guard lock(mutex_);
        return function_;
    }

private:
    std::mutex mutex_;
    std::function<Signature> function_;
};

}  // namespace platform
