// Finds devices that announce themselves.
#pragma once

#include <propsys.h>

// Describes the COM interfaces through which devices are found and their properties read. A
// category goes into IFunctionDiscovery, which makes a query; executing the query gives a
// collection, whose items each open a property store. The PNPX keys then pick values out of that
// store. Each interface adds its methods after those of IUnknown, so their order is part of the
// binary contract.
inline constexpr GUID CLSID_FunctionDiscovery{
    0xC72BE2EC, 0x8E90, 0x452C, {0xB2, 0x9A, 0xAB, 0x8F, 0xF1, 0xC0, 0x71, 0xFC}};
inline constexpr GUID IID_IFunctionDiscovery{
    0x4DF99B70, 0xE148, 0x4432, {0xB0, 0x04, 0x4C, 0x9E, 0xEB, 0x53, 0x5A, 0x5E}};

inline constexpr WCHAR FCTN_CATEGORY_DEVICES[] = u"Layered\\Microsoft.Base.Devices";

// The properties of a device on the network. The addresses are vectors of texts.
inline constexpr GUID PNPX_FORMAT{
    0x656A3BB3, 0xECC0, 0x43FD, {0x84, 0x77, 0x4A, 0xE0, 0x40, 0x4A, 0x96, 0xCD}};
// The keys share one format GUID, so only the number tells them apart.
inline constexpr PROPERTYKEY PKEY_PNPX_GlobalIdentity{PNPX_FORMAT, 4096};
inline constexpr PROPERTYKEY PKEY_PNPX_IpAddress{PNPX_FORMAT, 12297};
inline constexpr PROPERTYKEY PKEY_PNPX_ServiceAddress{PNPX_FORMAT, 16384};

struct IFunctionInstance : IUnknown {
    virtual HRESULT OpenPropertyStore(DWORD access, IPropertyStore** store) = 0;

protected:
    // Protected, so that nobody can delete through the interface; a holder gives up its reference
    // with Release.
    ~IFunctionInstance() = default;
};
struct IFunctionInstanceCollection : IUnknown {
    virtual HRESULT GetCount(DWORD* count) = 0;
    virtual HRESULT Item(DWORD index, IFunctionInstance** instance) = 0;

protected:
    ~IFunctionInstanceCollection() = default;
};
struct IFunctionInstanceCollectionQuery : IUnknown {
    virtual HRESULT Execute(IFunctionInstanceCollection** collection) = 0;

protected:
    ~IFunctionInstanceCollectionQuery() = default;
};
struct IFunctionDiscoveryNotification;
struct IFunctionDiscovery : IUnknown {
    virtual HRESULT CreateInstanceCollectionQuery(LPCWSTR category, LPCWSTR subCategory,
                                                  BOOL includeAllSubCategories,
                                                  IFunctionDiscoveryNotification* notification,
                                                  ULONGLONG* context,
                                                  IFunctionInstanceCollectionQuery** query) = 0;

protected:
    ~IFunctionDiscovery() = default;
};
