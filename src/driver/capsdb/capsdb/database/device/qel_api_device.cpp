/*
 * Opens a device through QelApi.dll in a fixed order: load the module, bind its functions, look up
 * the printer's address, open that address and connect. A failure at any step drops the half-built
 * object and leaves the reason in the status. The address lookup also serves on its own, with the
 * module loaded just for that call.
 */
#include "database/device/qel_api_device.h"

#include <winerror.h>

namespace {

constexpr WCHAR moduleName[] = u"QelApi.dll";
constexpr DWORD addressSize = 1024;
constexpr LONG usualPort = -1;

// Answers the module's error number.
DWORD readAddress(const DllFile& module, const std::string& printerName, std::string& address) {
    const auto getAddress = module.function<decltype(&PMGetWinPrnAddr)>("PMGetWinPrnAddr");
    if (!getAddress)
        return ERROR_PROC_NOT_FOUND;
    // The terminator of an address that fills the buffer.
    char buffer[addressSize + 1] = {};
    const DWORD error = getAddress(printerName.c_str(), 0, addressSize, buffer, 0);
    if (error == ERROR_SUCCESS)
        address = buffer;
    return error;
}

}  // namespace

std::unique_ptr<QelApiDevice> QelApiDevice::open(const std::string& printerName,
                                                 DeviceStatus& status) {
    // Set first, so that the early returns below report a failure without setting it themselves.
    status = DeviceStatus::Failure;
    std::unique_ptr<QelApiDevice> api(new QelApiDevice);
    api->module_ = DllFile::create(moduleName, false);
    if (!api->module_ || !api->functions_.bind(*api->module_))
        return nullptr;
    const auto openDevice = api->module_->function<decltype(&PMDevOpen)>("PMDevOpen");
    std::string address;
    if (const DWORD error = readAddress(*api->module_, printerName, address)) {
        // The one lookup error with a status of its own; a missing export, for instance, stays a
        // plain failure.
        if (error == ERROR_NOT_SUPPORTED)
            status = DeviceStatus::NoAddress;
        return nullptr;
    }
    DWORD handle = 0;
    if (!openDevice || openDevice(address.c_str(), usualPort, 0, &handle) != ERROR_SUCCESS)
        return nullptr;
    // The connection refers to `functions_` inside the object on the heap, so handing on the
    // pointer doesn't invalidate it.
    api->device_ = PMDevDevice::connect(api->functions_, handle, status);
    return api->device_ ? std::move(api) : nullptr;
}

std::string qelDeviceAddress(const std::string& printerName) {
    const auto module = DllFile::create(moduleName, false);
    std::string address;
    // The error number can be dropped, since `address` is written only on success and otherwise
    // stays empty.
    if (module)
        readAddress(*module, printerName, address);
    return address;
}
