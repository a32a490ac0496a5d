// Memory pages and what may be done with them.
#pragma once

#include <windef.h>

inline constexpr DWORD MEM_COMMIT = 0x1000;
inline constexpr DWORD MEM_RESERVE = 0x2000;
inline constexpr DWORD MEM_RELEASE = 0x8000;

inline constexpr DWORD PAGE_NOACCESS = 0x01;
inline constexpr DWORD PAGE_READONLY = 0x02;
inline constexpr DWORD PAGE_READWRITE = 0x04;
inline constexpr DWORD PAGE_EXECUTE_READ = 0x20;
inline constexpr DWORD PAGE_EXECUTE_READWRITE = 0x40;

// Changes whole pages; `previous` receives the protection of the first one.
PLATFORM_API BOOL VirtualProtect(LPVOID address, SIZE_T size, DWORD protection, DWORD* previous);
// Into the calling process alone.
PLATFORM_API BOOL WriteProcessMemory(HANDLE process, LPVOID address, LPCVOID data, SIZE_T size,
                                     SIZE_T* written);

// The first and the last address that may be taken.
struct MEM_ADDRESS_REQUIREMENTS {
    PVOID LowestStartingAddress;
    PVOID HighestEndingAddress;
    SIZE_T Alignment;
};

enum MEM_EXTENDED_PARAMETER_TYPE { MemExtendedParameterAddressRequirements = 1 };
struct MEM_EXTENDED_PARAMETER {
    ULONGLONG Type;
    union {
        ULONGLONG ULong64;
        PVOID Pointer;
        SIZE_T Size;
        HANDLE Handle;
        DWORD ULong;
    };
};

// Pages of zeros, reserved and committed in one, between two addresses.
PLATFORM_API PVOID VirtualAlloc2(HANDLE process, PVOID address, SIZE_T size, ULONG allocationType,
                                 ULONG protection, MEM_EXTENDED_PARAMETER* parameters,
                                 ULONG parameterCount);
// With MEM_RELEASE the size is 0.
PLATFORM_API BOOL VirtualFree(PVOID address, SIZE_T size, DWORD freeType);
