// Components: their identifiers, how they are made, and memory whose ownership passes between them.
#pragma once

#include <windef.h>

struct GUID {
    std::uint32_t Data1;
    std::uint16_t Data2;
    std::uint16_t Data3;
    std::uint8_t Data4[8];

    bool operator==(const GUID&) const = default;
};

struct IUnknown;

inline constexpr DWORD COINIT_MULTITHREADED = 0x0;
inline constexpr DWORD COINIT_APARTMENTTHREADED = 0x2;
inline constexpr DWORD CLSCTX_ALL = 0x17;

// Every call that succeeded, also as S_FALSE, needs its CoUninitialize.
PLATFORM_API HRESULT CoInitializeEx(LPVOID reserved, DWORD model);
PLATFORM_API void CoUninitialize();
PLATFORM_API HRESULT CoCreateInstance(const GUID& classId, IUnknown* outer, DWORD contexts,
                                      const GUID& interfaceId, LPVOID* object);

PLATFORM_API LPVOID CoTaskMemAlloc(SIZE_T size);
PLATFORM_API void CoTaskMemFree(LPVOID block);

// What a module with COM classes exports.
MODULE_EXPORT HRESULT WINAPI DllGetClassObject(const GUID& classId, const GUID& interfaceId,
                                               LPVOID* object);
MODULE_EXPORT HRESULT WINAPI DllCanUnloadNow();
