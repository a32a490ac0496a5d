#include <errhandlingapi.h>
#include <processthreadsapi.h>
#include <pthread.h>
#include <unistd.h>
#include <winerror.h>

#include "modules/notices.h"
#include "system/last_error.h"

// Stands for whichever thread uses it, and needs no closing.
HANDLE GetCurrentThread() {
    return reinterpret_cast<HANDLE>(static_cast<LONG_PTR>(-2));
}

DWORD GetCurrentThreadId() {
    return static_cast<DWORD>(gettid());
}

DWORD TlsAlloc() {
    pthread_key_t key;
    if (pthread_key_create(&key, nullptr) != 0) {
        SetLastError(ERROR_NOT_ENOUGH_MEMORY);
        return TLS_OUT_OF_INDEXES;
    }
    return key;
}

BOOL TlsFree(DWORD slot) {
    if (pthread_key_delete(slot) == 0)
        return TRUE;
    return platform::failWith(ERROR_INVALID_PARAMETER);
}

LPVOID TlsGetValue(DWORD slot) {
    // Null is a value too: callers tell a failure by the last error.
    SetLastError(ERROR_SUCCESS);
    return pthread_getspecific(slot);
}

BOOL TlsSetValue(DWORD slot, LPVOID value) {
    if (pthread_setspecific(slot, value) != 0)
        return platform::failWith(ERROR_INVALID_PARAMETER);
    if (value)
        platform::announceThreadEnd();
    return TRUE;
}
