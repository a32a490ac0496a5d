#include "database/device/wsd_device_locator.h"

#include <functiondiscoveryapi.h>
#include <windows.h>
#include <winspool.h>

#include <memory>

#include "foundation/storage/stored_values.h"
#include "foundation/system/com_pointer.h"

namespace {

class ComSession {
public:
    // The thread may already be set to either model.
    ComSession()
        : initialized_(SUCCEEDED(CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED)) ||
                       SUCCEEDED(CoInitializeEx(nullptr, COINIT_MULTITHREADED))) {}
    ~ComSession() {
        if (initialized_)
            CoUninitialize();
    }
    ComSession(const ComSession&) = delete;
    ComSession& operator=(const ComSession&) = delete;

private:
    const bool initialized_;
};

std::u16string portDeviceId(const std::u16string& portName) {
    HANDLE channel = nullptr;
    if (!OpenPrinterW((u",XcvPort " + portName).c_str(), &channel, nullptr))
        return {};
    WCHAR identity[512] = {};
    DWORD needed = 0;
    DWORD status = ERROR_SUCCESS;
    const BOOL answered =
        XcvDataW(channel, u"DeviceID", nullptr, 0, reinterpret_cast<BYTE*>(identity),
                 sizeof(identity), &needed, &status);
    ClosePrinter(channel);
    return answered ? boundedText(identity, std::size(identity)) : u"";
}

// The text, or the first one of a vector.
std::u16string readText(IPropertyStore& properties, const PROPERTYKEY& key) {
    PROPVARIANT value{};
    std::u16string text;
    if (SUCCEEDED(properties.GetValue(key, &value))) {
        if (value.vt == VT_LPWSTR && value.pwszVal)
            text = value.pwszVal;
        else if (value.vt == (VT_VECTOR | VT_LPWSTR) && value.calpwstr.cElems > 0)
            text = value.calpwstr.pElems[0];
    }
    PropVariantClear(&value);
    return text;
}

// Empty for another device, and for one that has no service.
std::u16string matchDevice(IPropertyStore& properties, const std::u16string& identity) {
    if (readText(properties, PKEY_PNPX_GlobalIdentity) != identity ||
        readText(properties, PKEY_PNPX_ServiceAddress).empty())
        return {};
    return readText(properties, PKEY_PNPX_IpAddress);
}

std::u16string searchDevices(const std::u16string& identity) {
    const auto discovery = receive<IFunctionDiscovery>([](IFunctionDiscovery** component) {
        return CoCreateInstance(CLSID_FunctionDiscovery, nullptr, CLSCTX_ALL,
                                IID_IFunctionDiscovery, reinterpret_cast<LPVOID*>(component));
    });
    if (!discovery)
        return {};
    const auto query = receive<IFunctionInstanceCollectionQuery>([&](auto** component) {
        return discovery->CreateInstanceCollectionQuery(FCTN_CATEGORY_DEVICES, nullptr, TRUE,
                                                        nullptr, nullptr, component);
    });
    if (!query)
        return {};
    const auto devices = receive<IFunctionInstanceCollection>(
        [&](auto** component) { return query->Execute(component); });
    DWORD count = 0;
    if (!devices || !SUCCEEDED(devices->GetCount(&count)))
        return {};
    for (DWORD i = 0; i < count; ++i) {
        const auto device = receive<IFunctionInstance>(
            [&](auto** component) { return devices->Item(i, component); });
        const auto properties = device ? receive<IPropertyStore>([&](auto** component) {
            return device->OpenPropertyStore(STGM_READ, component);
        })
                                       : nullptr;
        if (!properties)
            return {};
        if (const std::u16string address = matchDevice(*properties, identity); !address.empty())
            return address;
    }
    return {};
}

}  // namespace

std::u16string wsdDeviceAddress(const std::u16string& portName) {
    const std::u16string identity = portDeviceId(portName);
    if (identity.empty())
        return {};
    const ComSession session;
    return searchDevices(identity);
}
