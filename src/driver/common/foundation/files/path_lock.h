#pragma once

#include <synchapi.h>

#include "foundation/system/security_descriptor.h"
#include "foundation/system/unique_handle.h"
#include "foundation/text/strings.h"

// The mutex of a path, which every file operation that changes something takes for itself. Whoever
// reads a file, changes it and writes it back holds it over the whole step.
class PathLock {
public:
    explicit PathLock(const std::u16string& path) : PathLock(path, INFINITE) {}
    // Not held when somebody else has it.
    static PathLock tryLock(const std::u16string& path) { return PathLock(path, 0); }
    ~PathLock() {
        if (mutex_)
            ReleaseMutex(mutex_.get());
    }
    PathLock(const PathLock&) = delete;
    PathLock& operator=(const PathLock&) = delete;

    explicit operator bool() const { return mutex_ != nullptr; }

private:
    PathLock(const std::u16string& path, DWORD milliseconds)
        : mutex_(createGlobalMutex(replaceChar(path, u'\\', u'/'))) {
        const DWORD result = mutex_ ? WaitForSingleObject(mutex_.get(), milliseconds) : WAIT_FAILED;
        // A mutex that its last owner abandoned is taken like any other.
        if (result != WAIT_OBJECT_0 && result != WAIT_ABANDONED)
            mutex_.reset();
    }

    UniqueHandle mutex_;
};
