#pragma once

#include <memory>
#include <string>

#include "database/device/pmdev_device.h"

// The device's address, as PMGetWinPrnAddrW of lumbexcb.dll gives it; an export of QelApi.dll.
MODULE_EXPORT DWORD PMGetWinPrnAddr(const char* printerName, DWORD, DWORD size, char* address,
                                    DWORD);

// The device management functions of QelApi.dll, which also finds devices whose port the
// communication module can't reach.
class QelApiDevice {
public:
    // Null when the module is missing or the device can't be reached.
    static std::unique_ptr<QelApiDevice> open(const std::string& printerName, DeviceStatus& status);

    const PMDevDevice& device() const { return *device_; }

private:
    QelApiDevice() = default;

    std::unique_ptr<DllFile> module_;
    PMDevFunctions functions_;
    std::unique_ptr<PMDevDevice> device_;
};

// Empty when QelApi.dll is missing or doesn't know it.
std::string qelDeviceAddress(const std::string& printerName);
