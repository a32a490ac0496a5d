#pragma once

#include "database/device/communication_functions.h"
#include "database/device/pmdev_device.h"

// The communication module, loaded and bound.
class CommunicationModule {
public:
    // Null when it is missing, lacks a function that every module must have, or can't start.
    static std::unique_ptr<const CommunicationModule> create(HMODULE ownModule);
    ~CommunicationModule();
    CommunicationModule(const CommunicationModule&) = delete;
    CommunicationModule& operator=(const CommunicationModule&) = delete;

    const DllFile& file() const { return *file_; }

    PMDevFunctions pmdev;
    decltype(&::PMGetWinPrnAddrW) PMGetWinPrnAddrW = nullptr;
    decltype(&::PMDevOpenEx) PMDevOpenEx = nullptr;
    decltype(&::MIBLoadModule) MIBLoadModule = nullptr;
    decltype(&::MIBUnloadModule) MIBUnloadModule = nullptr;
    decltype(&::MIBSetupCommunication) MIBSetupCommunication = nullptr;
    decltype(&::MIBEndCommunication) MIBEndCommunication = nullptr;
    decltype(&::MIBRequestValue) MIBRequestValue = nullptr;
    decltype(&::MIBRequestdwValue) MIBRequestdwValue = nullptr;
    decltype(&::GetValueNum) GetValueNum = nullptr;
    decltype(&::MIBRequestValueEX) MIBRequestValueEX = nullptr;
    decltype(&::MorvaInitializeBidiApiV2W) MorvaInitializeBidiApiV2W = nullptr;
    decltype(&::MorvaOpenPort2ExW) MorvaOpenPort2ExW = nullptr;
    // Null in modules without them.
    decltype(&::MIBEnableSNMP) MIBEnableSNMP = nullptr;
    decltype(&::MIBDisableSNMP) MIBDisableSNMP = nullptr;

private:
    CommunicationModule() = default;
    bool bind();

    std::unique_ptr<DllFile> file_;
    decltype(&::MSnmpCleanup) cleanup_ = nullptr;
};
