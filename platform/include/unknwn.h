// What every component offers.
#pragma once

#include <combaseapi.h>

struct IUnknown {
    virtual HRESULT QueryInterface(const GUID& interfaceId, void** object) = 0;
    virtual ULONG AddRef() = 0;
    virtual ULONG Release() = 0;

protected:
    ~IUnknown() = default;
};
inline constexpr GUID IID_IUnknown{0, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
