// Stores of properties, each known by a format and a number.
#pragma once

#include <oleauto.h>
#include <unknwn.h>

struct PROPERTYKEY {
    GUID fmtid;
    DWORD pid;
};

inline constexpr USHORT VT_LPWSTR = 31;
inline constexpr USHORT VT_VECTOR = 0x1000;

struct PROPVARIANT {
    USHORT vt;
    union {
        LPWSTR pwszVal;
        struct {
            ULONG cElems;
            LPWSTR* pElems;
        } calpwstr;
    };
};
// Frees what the value refers to and makes it empty.
PLATFORM_API HRESULT PropVariantClear(PROPVARIANT* value);

struct IPropertyStore : IUnknown {
    virtual HRESULT GetCount(DWORD* count) = 0;
    virtual HRESULT GetAt(DWORD index, PROPERTYKEY* key) = 0;
    virtual HRESULT GetValue(const PROPERTYKEY& key, PROPVARIANT* value) = 0;

protected:
    ~IPropertyStore() = default;
};
inline constexpr DWORD STGM_READ = 0;
