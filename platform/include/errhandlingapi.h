// The last-error code of each thread, and structured exceptions.
#pragma once

#include <windef.h>

PLATFORM_API DWORD GetLastError();
PLATFORM_API void SetLastError(DWORD code);

inline constexpr DWORD EXCEPTION_ACCESS_VIOLATION = 0xC0000005;
inline constexpr DWORD EXCEPTION_FLT_DIVIDE_BY_ZERO = 0xC000008E;
inline constexpr DWORD EXCEPTION_INT_DIVIDE_BY_ZERO = 0xC0000094;
inline constexpr DWORD EXCEPTION_PRIV_INSTRUCTION = 0xC0000096;
inline constexpr DWORD EXCEPTION_MAXIMUM_PARAMETERS = 15;

struct CONTEXT;
struct EXCEPTION_RECORD {
    DWORD ExceptionCode;
    DWORD ExceptionFlags;
    EXCEPTION_RECORD* ExceptionRecord;
    PVOID ExceptionAddress;
    DWORD NumberParameters;
    ULONG_PTR ExceptionInformation[EXCEPTION_MAXIMUM_PARAMETERS];
};
struct EXCEPTION_POINTERS {
    EXCEPTION_RECORD* ExceptionRecord;
    CONTEXT* ContextRecord;
};

using _se_translator_function = void (*)(unsigned int code, EXCEPTION_POINTERS* information);
// The calling thread's setting; answers the previous one. Nothing here calls it: no signal is
// turned into an exception.
PLATFORM_API _se_translator_function _set_se_translator(_se_translator_function translator);
