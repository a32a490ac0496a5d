#include "foundation/system/critical_section.h"

void CriticalSection::initialize() {
    if (initialized_)
        return;
    initialized_ = true;
    InitializeCriticalSection(&section_);
}

void CriticalSection::destroy() {
    if (!initialized_)
        return;
    DeleteCriticalSection(&section_);
    initialized_ = false;
}

void CriticalSection::enter(CriticalSection* lock) {
    if (lock && lock->initialized_)
        EnterCriticalSection(&lock->section_);
}

void CriticalSection::leave(CriticalSection* lock) {
    if (lock && lock->initialized_)
        LeaveCriticalSection(&lock->section_);
}
