#include "system/kernel_object.h"

#include <pthread.h>
#include <windows.h>

#include <mutex>
#include <unordered_map>

namespace platform {

namespace {

class HandleTable {
public:
    // Never destroyed: the host's own clean-up may close handles while the process ends.
    static HandleTable& instance() {
        static HandleTable& table = *new HandleTable;
        return table;
    }

    HANDLE add(std::shared_ptr<KernelObject> object) {
        std::lock_guard lock(mutex_);
        next_ += 4;
        objects_.emplace(next_, std::move(object));
        return reinterpret_cast<HANDLE>(next_);
    }

    std::shared_ptr<KernelObject> find(HANDLE handle) {
        std::lock_guard lock(mutex_);
        auto entry = objects_.find(reinterpret_cast<ULONG_PTR>(handle));
        return entry == objects_.end() ? nullptr : entry->second;
    }

    bool drop(HANDLE handle) {
        // The object goes after the lock: its destructor may use handles.
        std::unique_lock lock(mutex_);
        const auto node = objects_.extract(reinterpret_cast<ULONG_PTR>(handle));
        lock.unlock();
        return !node.empty();
    }

private:
    HandleTable() {
        // A child made while another thread held the lock could never use a handle.
        pthread_atfork([] { instance().mutex_.lock(); }, [] { instance().mutex_.unlock(); },
                       [] { instance().mutex_.unlock(); });
    }

    std::mutex mutex_;
    std::unordered_map<ULONG_PTR, std::shared_ptr<KernelObject>> objects_;
    ULONG_PTR next_ = 0x100;
};

}  // namespace

HANDLE openHandle(std::shared_ptr<KernelObject> object) {
    return HandleTable::instance().add(std::move(object));
}

std::shared_ptr<KernelObject> findObject(HANDLE handle) {
    return HandleTable::instance().find(handle);
}

namespace detail {

void reportInvalidHandle() {
    SetLastError(ERROR_INVALID_HANDLE);
}

bool dropHandle(HANDLE handle) {
    return HandleTable::instance().drop(handle);
}

}  // namespace detail

}  // namespace platform

BOOL CloseHandle(HANDLE handle) {
    return platform::closeHandle<platform::KernelObject>(handle);
}
