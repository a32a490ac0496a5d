/*
 * Offers a list of network devices through the Function Discovery interfaces. setNetworkDevices
 * replaces the list; a caller goes from the discovery object to a query, whose Execute takes a
 * copy of the list, and on to an instance and its property store. Collection, instance and store
 * hold copies of their own, so later changes to the list don't reach them. Texts in a PROPVARIANT
 * are allocated for the caller, and PropVariantClear frees them.
 */
#include <functiondiscoveryapi.h>

#include <algorithm>
#include <mutex>

#include "com/function_discovery.h"
#include "com/network_devices.h"
#include "com/object.h"
#include "text/fold_name.h"

namespace platform {
namespace {

// Guards the list in devices(). setNetworkDevices and networkDevices hold it while they touch the
// list, and the latter returns a copy, so no reference leaves the lock.
std::mutex devicesLock;
std::vector<NetworkDevice>& devices() {
    // Allocated on first use and never destroyed, so the list can still be read while other static
    // objects are torn down at exit.
    static auto& list = *new std::vector<NetworkDevice>;
    return list;
}

LPWSTR copyText(const std::u16string& text) {
    // One element more than the text holds the terminator: 3 characters take 8 bytes. The task
    // allocator is needed because PropVariantClear frees with CoTaskMemFree.
    auto* copy = static_cast<LPWSTR>(CoTaskMemAlloc((text.size() + 1) * sizeof(WCHAR)));
    *std::copy(text.begin(), text.end(), copy) = u'\0';
    return copy;
}

PROPVARIANT textValue(const std::u16string& text) {
    PROPVARIANT value{};
    value.vt = VT_LPWSTR;
    value.pwszVal = copyText(text);
    return value;
}

PROPVARIANT textVector(const std::vector<std::u16string>& texts) {
    PROPVARIANT value{};
    value.vt = VT_VECTOR | VT_LPWSTR;
    value.calpwstr.cElems = static_cast<ULONG>(texts.size());
    // The array and each of its texts are allocations of their own, and PropVariantClear gives
    // them back in the same way.
    value.calpwstr.pElems = static_cast<LPWSTR*>(CoTaskMemAlloc(texts.size() * sizeof(LPWSTR)));
    std::transform(texts.begin(), texts.end(), value.calpwstr.pElems, copyText);
    return value;
}

template <class Object, class Interface, class... Arguments>
HRESULT create(Interface** result, Arguments&&... arguments) {
    // The new object starts with one reference, which passes to the caller, so there is no AddRef.
    if (!result)
        return E_POINTER;
    *result = new Object(std::forward<Arguments>(arguments)...);
    return S_OK;
}

class DeviceProperties : public ComObject<IPropertyStore> {
public:
    explicit DeviceProperties(const NetworkDevice& device) : device_(device) {}

    HRESULT GetCount(DWORD* count) override {
        *count = static_cast<DWORD>(std::size(keys));
        return S_OK;
    }
    HRESULT GetAt(DWORD index, PROPERTYKEY* key) override {
        if (index >= std::size(keys))
            return E_INVALIDARG;
        *key = keys[index];
        return S_OK;
    }
    HRESULT GetValue(const PROPERTYKEY& key, PROPVARIANT* value) override {
        *value = {};
        // An unknown key is no failure: the value stays empty and the call succeeds.
        if (key.fmtid != PNPX_FORMAT)
            return S_OK;
        // The format was compared above, so the pid alone tells the keys apart from here on.
        if (key.pid == PKEY_PNPX_GlobalIdentity.pid)
            *value = textValue(device_.identity);
        else if (key.pid == PKEY_PNPX_ServiceAddress.pid)
            *value = textVector(device_.serviceAddresses);
        else if (key.pid == PKEY_PNPX_IpAddress.pid)
            *value = textVector(device_.ipAddresses);
        return S_OK;
    }

private:
    static constexpr PROPERTYKEY keys[] = {PKEY_PNPX_GlobalIdentity, PKEY_PNPX_ServiceAddress,
                                           PKEY_PNPX_IpAddress};
    // A copy, since the store may outlive the instance that opened it.
    const NetworkDevice device_;
};

class DeviceInstance : public ComObject<IFunctionInstance> {
public:
    explicit DeviceInstance(const NetworkDevice& device) : device_(device) {}
    HRESULT OpenPropertyStore(DWORD, IPropertyStore** store) override {
        return create<DeviceProperties>(store, device_);
    }

private:
    const NetworkDevice device_;
};

class DeviceCollection : public ComObject<IFunctionInstanceCollection> {
public:
    explicit DeviceCollection(std::vector<NetworkDevice> devices) : devices_(std::move(devices)) {}
    HRESULT GetCount(DWORD* count) override {
        *count = static_cast<DWORD>(devices_.size());
        return S_OK;
    }
    HRESULT Item(DWORD index, IFunctionInstance** instance) override {
        return index < devices_.size() ? create<DeviceInstance>(instance, devices_[index])
                                       : E_INVALIDARG;
    }

private:
    const std::vector<NetworkDevice> devices_;
};

class DeviceCollectionQuery : public ComObject<IFunctionInstanceCollectionQuery> {
public:
    HRESULT Execute(IFunctionInstanceCollection** collection) override {
        // Reads the list now and not when the query was made, so running a query again can give
        // other devices.
        return create<DeviceCollection>(collection, networkDevices());
    }
};

class FunctionDiscovery : public ComObject<IFunctionDiscovery> {
public:
    HRESULT CreateInstanceCollectionQuery(LPCWSTR category, LPCWSTR, BOOL,
                                          IFunctionDiscoveryNotification*, ULONGLONG*,
                                          IFunctionInstanceCollectionQuery** query) override {
        // Null is tested first because a string_view can't be built from a null pointer.
        return category && std::u16string_view(category) == FCTN_CATEGORY_DEVICES
                   ? create<DeviceCollectionQuery>(query)
                   : E_INVALIDARG;
    }
};

}  // namespace

void setNetworkDevices(std::vector<NetworkDevice> list) {
    std::lock_guard lock(devicesLock);
    devices() = std::move(list);
}

std::vector<NetworkDevice> networkDevices() {
    std::lock_guard lock(devicesLock);
    return devices();
}

std::u16string deviceBehindPort(std::u16string_view port) {
    // Goes through a copy, so the lock is not held while names are compared. The first device with
    // that port wins.
    for (const NetworkDevice& device : networkDevices()) {
        if (sameName(device.port, port))
            return device.identity;
    }
    return {};
}

HRESULT createFunctionDiscovery(LPVOID* object) {
    // Without devices the class counts as not registered. This is asked only at creation; a
    // component made earlier stays usable when the list is emptied.
    if (networkDevices().empty())
        return REGDB_E_CLASSNOTREG;
    // Converted to the interface before it becomes a void pointer, so the caller gets the address
    // of an IFunctionDiscovery.
    IFunctionDiscovery* const discovery = new FunctionDiscovery;
    *object = discovery;
    return S_OK;
}

}  // namespace platform

HRESULT PropVariantClear(PROPVARIANT* value) {
    if (!value)
        return S_OK;
    if (value->vt == VT_LPWSTR)
        CoTaskMemFree(value->pwszVal);
    if (value->vt == (VT_VECTOR | VT_LPWSTR)) {
        // The texts go first, as their addresses stand in the array that is freed next.
        std::for_each_n(value->calpwstr.pElems, value->calpwstr.cElems, CoTaskMemFree);
        CoTaskMemFree(value->calpwstr.pElems);
    }
    *value = {};
    // The value is empty by now, so clearing it again frees nothing twice.
    return S_OK;
}
