#pragma once

#include <processthreadsapi.h>

// A handle or a pointer of which each thread has its own, null at first. The compiler's own
// thread_local doesn't do in a module that is unloaded: its block lies on the heap, where the leak
// check may take it for something else and crash.
template <class Handle>
class ThreadValue {
public:
    ThreadValue() : slot_(TlsAlloc()) {}
    ~ThreadValue() { TlsFree(slot_); }
    ThreadValue(const ThreadValue&) = delete;
    ThreadValue& operator=(const ThreadValue&) = delete;

    operator Handle() const { return reinterpret_cast<Handle>(TlsGetValue(slot_)); }
    ThreadValue& operator=(Handle value) {
        TlsSetValue(slot_, reinterpret_cast<void*>(value));
        return *this;
    }
    // Answers what was there before.
    Handle exchange(Handle value) {
        const Handle previous = *this;
        *this = value;
        return previous;
    }

private:
    DWORD slot_;
};
