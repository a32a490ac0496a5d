#pragma once

#include <synchapi.h>

// A lock that one module owns and lends to another by pointer; null stands for none.
class CriticalSection {
public:
    void initialize();
    void destroy();
    static void enter(CriticalSection* lock);
    static void leave(CriticalSection* lock);

private:
    CRITICAL_SECTION section_{};
    bool initialized_ = false;
};

class CriticalSectionGuard {
public:
    explicit CriticalSectionGuard(CriticalSection* lock) : lock_(lock) {
        CriticalSection::enter(lock_);
    }
    ~CriticalSectionGuard() { CriticalSection::leave(lock_); }
    CriticalSectionGuard(const CriticalSectionGuard&) = delete;
    CriticalSectionGuard& operator=(const CriticalSectionGuard&) = delete;

private:
    CriticalSection* lock_;
};
