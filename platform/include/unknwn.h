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

inline constexpr HRESULT CLASS_E_NOAGGREGATION = static_cast<HRESULT>(0x80040110);

struct IClassFactory : IUnknown {
    virtual HRESULT CreateInstance(IUnknown* outer, const GUID& interfaceId, void** object) = 0;
    virtual HRESULT LockServer(BOOL locks) = 0;

protected:
    ~IClassFactory() = default;
};
inline constexpr GUID IID_IClassFactory{1, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
