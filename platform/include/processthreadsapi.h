// Processes, threads, their tokens and thread slots.
#pragma once

#include <minwinbase.h>

inline constexpr DWORD PROCESS_VM_READ = 0x0010;
inline constexpr DWORD PROCESS_QUERY_INFORMATION = 0x0400;
inline constexpr DWORD NORMAL_PRIORITY_CLASS = 0x20;
inline constexpr DWORD TLS_OUT_OF_INDEXES = 0xFFFFFFFF;

struct STARTUPINFOW {
    DWORD cb;
    LPWSTR lpReserved;
    LPWSTR lpDesktop;
    LPWSTR lpTitle;
    DWORD dwX;
    DWORD dwY;
    DWORD dwXSize;
    DWORD dwYSize;
    DWORD dwXCountChars;
    DWORD dwYCountChars;
    DWORD dwFillAttribute;
    DWORD dwFlags;
    WORD wShowWindow;
    WORD cbReserved2;
    LPBYTE lpReserved2;
    HANDLE hStdInput;
    HANDLE hStdOutput;
    HANDLE hStdError;
};
using LPSTARTUPINFOW = STARTUPINFOW*;

struct PROCESS_INFORMATION {
    HANDLE hProcess;
    HANDLE hThread;
    DWORD dwProcessId;
    DWORD dwThreadId;
};
using LPPROCESS_INFORMATION = PROCESS_INFORMATION*;

PLATFORM_API BOOL CreateProcessW(LPCWSTR application, LPWSTR commandLine,
                                 LPSECURITY_ATTRIBUTES processAttributes,
                                 LPSECURITY_ATTRIBUTES threadAttributes, BOOL inheritHandles,
                                 DWORD flags, LPVOID environment, LPCWSTR folder,
                                 LPSTARTUPINFOW startup, LPPROCESS_INFORMATION information);
// The exit code of a process that runs.
inline constexpr DWORD STILL_ACTIVE = 259;
PLATFORM_API BOOL GetExitCodeProcess(HANDLE process, LPDWORD code);
PLATFORM_API HANDLE OpenProcess(DWORD access, BOOL inherit, DWORD id);
PLATFORM_API HANDLE GetCurrentProcess();
PLATFORM_API DWORD GetCurrentProcessId();

PLATFORM_API HANDLE GetCurrentThread();
PLATFORM_API DWORD GetCurrentThreadId();

// A slot starts as null in every thread.
PLATFORM_API DWORD TlsAlloc();
PLATFORM_API BOOL TlsFree(DWORD slot);
PLATFORM_API LPVOID TlsGetValue(DWORD slot);
// The modules are told when a thread ends that has set one.
PLATFORM_API BOOL TlsSetValue(DWORD slot, LPVOID value);

PLATFORM_API BOOL OpenProcessToken(HANDLE process, DWORD access, HANDLE* token);
// Fails with ERROR_NO_TOKEN for a thread that impersonates nobody.
PLATFORM_API BOOL OpenThreadToken(HANDLE thread, DWORD access, BOOL openAsSelf, HANDLE* token);
