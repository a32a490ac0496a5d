/*
 * Declares the basic device questions as answered over SNMP, without the maker's management
 * functions. The object holds no state but the session, so its getters can be called in any order.
 */
#pragma once

#include "database/device/basic_device_query.h"
#include "database/device/device_communication.h"

// Reads the objects that every network printer has.
class SnmpDeviceQuery : public BasicDeviceQuery {
public:
    // Null when the device doesn't answer.
    static std::unique_ptr<SnmpDeviceQuery> create(DeviceCommunication& communication,
                                                   DeviceStatus& status);

    bool getDeviceName(std::u16string& name) const override;
    WideStrings getDescriptions() const override;
    bool getColorMode(std::u16string& mode) const override;
    bool getMaxPaperSize(std::u16string& size) const override;
    bool getPostScriptKind(std::u16string& kind) const override;
    bool hasPclXlEmulation() const override;
    bool isOwnDevice() const override;

private:
    explicit SnmpDeviceQuery(const MibSession& mibSession) : mibSession_(mibSession) {}

    // Borrowed from the communication that opened it, so it must stay valid as long as this
    // object.
    const MibSession& mibSession_;
};
