#include "database/device/device_communication.h"

#include <windows.h>

namespace {

constexpr LONG usualPort = -1;

}  // namespace

std::unique_ptr<DeviceCommunication> DeviceCommunication::create(HMODULE ownModule,
                                                                 DeviceAccess access) {
    auto module = CommunicationModule::create(ownModule);
    if (!module)
        return nullptr;
    return std::unique_ptr<DeviceCommunication>(
        new DeviceCommunication(std::move(module), std::move(access)));
}

DeviceCommunication::DeviceCommunication(std::unique_ptr<const CommunicationModule> module,
                                         DeviceAccess access)
    : module_(std::move(module)),
      access_(std::move(access)),
      snmpV3_{access_.authenticationAlgorithm, access_.userName.c_str(),
              access_.authenticationPassword.c_str(), access_.privacyAlgorithm,
              access_.privacyPassword.c_str()} {}

DeviceCommunication::~DeviceCommunication() = default;

DeviceStatus DeviceCommunication::getDeviceAddress(std::string& address) const {
    if (!access_.address.empty()) {
        address = access_.address;
        return DeviceStatus::Success;
    }
    // The terminator of an address that fills the buffer.
    char buffer[deviceAddressSize + 1] = {};
    if (module_->PMGetWinPrnAddrW(access_.printerName.c_str(), 0, deviceAddressSize, buffer, 0) !=
        ERROR_SUCCESS)
        return DeviceStatus::NoAddress;
    address = buffer;
    return DeviceStatus::Success;
}

const void* DeviceCommunication::security() const {
    if (isByUser())
        return &snmpV3_;
    return access_.community.c_str();
}

BidiPort* DeviceCommunication::openBidiPort(DeviceStatus& status) {
    status = DeviceStatus::Success;
    if (!bidiPort_)
        bidiPort_ = BidiPort::open(*module_, access_.printerName, access_.community, status);
    return bidiPort_.get();
}

PMDevDevice* DeviceCommunication::openPMDev(DeviceStatus& status) {
    status = DeviceStatus::Success;
    if (pmdev_)
        return pmdev_.get();
    std::string address;
    status = getDeviceAddress(address);
    if (status != DeviceStatus::Success)
        return nullptr;
    DWORD handle = 0;
    if (module_->PMDevOpenEx(address.c_str(), usualPort, 0, &handle, access_.securityMode,
                             security()) != ERROR_SUCCESS) {
        status = DeviceStatus::Failure;
        return nullptr;
    }
    pmdev_ = PMDevDevice::connect(module_->pmdev, handle, status);
    return pmdev_.get();
}

MibSession* DeviceCommunication::openMib(DeviceStatus& status) {
    status = DeviceStatus::Success;
    if (mib_)
        return mib_.get();
    std::string address;
    status = getDeviceAddress(address);
    if (status != DeviceStatus::Success)
        return nullptr;
    mib_ = MibSession::open({*module_, address, access_.community,
                             isByUser() ? mibByUser : mibByCommunity, security()});
    if (!mib_)
        status = DeviceStatus::Failure;
    return mib_.get();
}

std::unique_ptr<SnmpSession> DeviceCommunication::openSnmpSession() {
    std::string address;
    if (getDeviceAddress(address) != DeviceStatus::Success)
        return nullptr;
    return SnmpSession::create(module_->file(), address, access_.community);
}
