// SNMPv3, in which a user proves who he is and may encrypt what is said. The library keeps the
// users in one list for the whole process: only one of them talks at a time.
#pragma once

// First: the library defines words of it.
#include "database/device/communication_functions.h"

#include <net-snmp/net-snmp-config.h>

#include <mutex>

#include <net-snmp/net-snmp-includes.h>

class SnmpUser {
public:
    // Waits for the user who talks now. The settings must outlive the object.
    explicit SnmpUser(const SnmpV3Settings& settings);
    ~SnmpUser();
    SnmpUser(const SnmpUser&) = delete;
    SnmpUser& operator=(const SnmpUser&) = delete;

    // Before the session is opened. False when a password can't be one.
    bool prepare(snmp_session& session) const;
    // To this the device answers with its identity, which the user's keys depend on. The library
    // keeps it with the session.
    static snmp_pdu* makeGreeting();
    // False when the device didn't tell it.
    bool introduce(snmp_session& session);

private:
    static std::mutex talking_;
    const std::lock_guard<std::mutex> turn_{talking_};
    const SnmpV3Settings& settings_;
    usmUser* entry_ = nullptr;
};
