#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "snmp_user.h"

using ObjectId = std::vector<oid>;
// From dotted numbers; empty for anything else.
ObjectId parseObjectId(std::string_view text);

struct SnmpValue {
    std::optional<std::string> text;
    std::optional<std::uint32_t> number;
};

struct SnmpObject {
    ObjectId id;
    SnmpValue value;
};

// Reads a printer's objects over UDP. Finding its host and all answers together may take only so
// long: a device that fell silent costs its user that time once, not once a question.
class SnmpDevice {
public:
    // The address is a host with or without ":" and a port; an IPv6 address with a port stands in
    // brackets. With a user, the community doesn't count.
    SnmpDevice(const std::string& address, const std::string& community, const SnmpV3Settings* user,
               std::chrono::milliseconds patience);
    ~SnmpDevice();
    SnmpDevice(const SnmpDevice&) = delete;
    SnmpDevice& operator=(const SnmpDevice&) = delete;

    // None when the device has no such object or doesn't answer.
    std::optional<SnmpValue> get(const ObjectId& object);
    // Everything below the object, up to the limit.
    std::vector<SnmpObject> walk(const ObjectId& object, std::size_t limit);

private:
    struct FreePdu {
        void operator()(snmp_pdu* pdu) const { snmp_free_pdu(pdu); }
    };
    using Pdu = std::unique_ptr<snmp_pdu, FreePdu>;

    std::optional<SnmpObject> ask(int pduType, const ObjectId& object);
    void open(snmp_session& settings, const std::string& address);
    Pdu exchange(Pdu question);
    bool introduceUser();
    static int receive(int event, snmp_session*, int, snmp_pdu* answer, void* device);

    std::optional<SnmpUser> user_;
    void* session_ = nullptr;
    std::chrono::milliseconds patience_;
    bool isWaiting_ = false;
    Pdu answer_;
};
