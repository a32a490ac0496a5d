#pragma once

#include <synchapi.h>

#include "foundation/system/security_descriptor.h"
#include "foundation/system/unique_handle.h"
#include "foundation/text/strings.h"

// The mutex of a path, which every locked file operation takes for itself. Whoever reads a file,
// changes it and writes it back holds it over the whole step.
class PathLock {
public:
    explicit PathLock(const std::u16string& path)
        : mutex_(createGlobalMutex(replaceChar(path, u'\\', u'/'))) {
        // A mutex that its last owner abandoned is taken like any other.
        if (mutex_ && WaitForSingleObject(mutex_.get(), INFINITE) == WAIT_FAILED)
            mutex_.reset();
    }
    ~PathLock() {
        if (mutex_)
            ReleaseMutex(mutex_.get());
    }
    PathLock(const PathLock&) = delete;
    PathLock& operator=(const PathLock&) = delete;

    explicit operator bool() const { return mutex_ != nullptr; }

private:
    UniqueHandle mutex_;
};
