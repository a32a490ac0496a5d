/*
 * Builds critical sections from pthread mutexes placed in the section's own state bytes, so one
 * must be initialized before it is entered and left by its owner before it is deleted.
 */
#include <pthread.h>
#include <synchapi.h>

#include <new>

static_assert(sizeof(pthread_mutex_t) <= sizeof(CRITICAL_SECTION::state) &&
              alignof(pthread_mutex_t) <= alignof(CRITICAL_SECTION));

namespace {

pthread_mutex_t* mutexOf(LPCRITICAL_SECTION section) {
    return reinterpret_cast<pthread_mutex_t*>(section->state);
}

}  // namespace

void InitializeCriticalSection(LPCRITICAL_SECTION section) {
    pthread_mutexattr_t attributes;
    pthread_mutexattr_init(&attributes);
    // A thread may enter again while inside, and must leave as often as it entered.
    pthread_mutexattr_settype(&attributes, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutex_init(new (section->state) pthread_mutex_t, &attributes);
    pthread_mutexattr_destroy(&attributes);
}

void DeleteCriticalSection(LPCRITICAL_SECTION section) {
    pthread_mutex_destroy(mutexOf(section));
}

void EnterCriticalSection(LPCRITICAL_SECTION section) {
    pthread_mutex_lock(mutexOf(section));
}

void LeaveCriticalSection(LPCRITICAL_SECTION section) {
    pthread_mutex_unlock(mutexOf(section));
}
