// Identifiers, and memory whose ownership passes between components.
#pragma once

#include <windef.h>

struct GUID {
    std::uint32_t Data1;
    std::uint16_t Data2;
    std::uint16_t Data3;
    std::uint8_t Data4[8];

    bool operator==(const GUID&) const = default;
};

PLATFORM_API LPVOID CoTaskMemAlloc(SIZE_T size);
PLATFORM_API void CoTaskMemFree(LPVOID block);

// What a module with COM classes exports.
MODULE_EXPORT HRESULT WINAPI DllGetClassObject(const GUID& classId, const GUID& interfaceId,
                                               LPVOID* object);
MODULE_EXPORT HRESULT WINAPI DllCanUnloadNow();
