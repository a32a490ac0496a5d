#pragma once

#include "database/device/bidi_port.h"
#include "database/device/mib_session.h"
#include "database/device/pmdev_device.h"
#include "database/device/snmp_session.h"

// How to reach a device, and as whom.
struct DeviceAccess {
    std::u16string printerName = {};
    std::string address = {};  // empty for the one that the printer's port leads to
    std::string community = {};
    DWORD securityMode = securityByCommunity;
    // For securityByUser. The numbers are those of SnmpV3Settings.
    DWORD authenticationAlgorithm = 0;
    std::string userName = {};
    std::string authenticationPassword = {};
    DWORD privacyAlgorithm = 0;
    std::string privacyPassword = {};
};

// All traffic with one device, through the communication module. It has several channels; one that
// was opened stays open as long as this object, and is handed to everybody who asks. Null stands
// for a channel that the device or the module doesn't offer.
class DeviceCommunication {
public:
    // Null when the module can't be used. `ownModule` tells where it lies.
    static std::unique_ptr<DeviceCommunication> create(HMODULE ownModule, DeviceAccess access);
    ~DeviceCommunication();
    DeviceCommunication(const DeviceCommunication&) = delete;
    DeviceCommunication& operator=(const DeviceCommunication&) = delete;

    // Otherwise the user told where it is, and what the printer's port knows is about another one.
    bool isBehindPort() const { return access_.address.empty(); }
    DeviceStatus getDeviceAddress(std::string& address) const;

    BidiPort* openBidiPort(DeviceStatus& status);
    PMDevDevice* openPMDev(DeviceStatus& status);
    MibSession* openMib(DeviceStatus& status);
    // A new one at every call.
    std::unique_ptr<SnmpSession> openSnmpSession();

private:
    DeviceCommunication(std::unique_ptr<const CommunicationModule> module, DeviceAccess access);
    bool isByUser() const { return access_.securityMode == securityByUser; }
    const void* security() const;

    // The channels call the module until they are gone.
    std::unique_ptr<const CommunicationModule> module_;
    const DeviceAccess access_;
    const SnmpV3Settings snmpV3_;
    std::unique_ptr<BidiPort> bidiPort_;
    std::unique_ptr<PMDevDevice> pmdev_;
    std::unique_ptr<MibSession> mib_;
};
