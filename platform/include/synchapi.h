// Mutexes, waiting and critical sections.
#pragma once

#include <minwinbase.h>

inline constexpr DWORD WAIT_OBJECT_0 = 0;
// The wait took a mutex whose owner ended without releasing it: the caller owns it now.
inline constexpr DWORD WAIT_ABANDONED = 0x80;
inline constexpr DWORD WAIT_FAILED = 0xFFFFFFFF;

// Opens the mutex when it exists, with the last error ERROR_ALREADY_EXISTS.
PLATFORM_API HANDLE CreateMutexW(LPSECURITY_ATTRIBUTES attributes, BOOL initialOwner, LPCWSTR name);
PLATFORM_API BOOL ReleaseMutex(HANDLE mutex);
// Waits for a mutex, a thread or a process.
PLATFORM_API DWORD WaitForSingleObject(HANDLE object, DWORD milliseconds);
PLATFORM_API void Sleep(DWORD milliseconds);

// Recursive for the thread that owns it.
struct CRITICAL_SECTION {
    ULONG_PTR state[6];
};
using LPCRITICAL_SECTION = CRITICAL_SECTION*;

PLATFORM_API void InitializeCriticalSection(LPCRITICAL_SECTION section);
PLATFORM_API void DeleteCriticalSection(LPCRITICAL_SECTION section);
PLATFORM_API void EnterCriticalSection(LPCRITICAL_SECTION section);
PLATFORM_API void LeaveCriticalSection(LPCRITICAL_SECTION section);
