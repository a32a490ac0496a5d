#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include <net-snmp/net-snmp-config.h>

#include <net-snmp/net-snmp-includes.h>

using ObjectId = std::vector<oid>;
// From dotted numbers; empty for anything else.
ObjectId parseObjectId(std::string_view text);

struct SnmpValue {
    std::optional<std::string> text;
    std::optional<std::uint32_t> number;
};

// Reads a printer's objects over UDP. All answers together may take only so long: a device that
// fell silent costs its user that time once, not once a question.
class SnmpDevice {
public:
    // The address is a host with or without ":" and a port.
    SnmpDevice(const std::string& address, const std::string& community,
               std::chrono::milliseconds patience);
    ~SnmpDevice();
    SnmpDevice(const SnmpDevice&) = delete;
    SnmpDevice& operator=(const SnmpDevice&) = delete;

    // None when the device has no such object or doesn't answer.
    std::optional<SnmpValue> get(const ObjectId& object);
    // Every value below the object, up to the limit.
    std::vector<SnmpValue> walk(const ObjectId& object, std::size_t limit);

private:
    struct Found {
        ObjectId object;
        SnmpValue value;
    };
    std::optional<Found> ask(int pduType, const ObjectId& object);

    void* session_;
    std::chrono::milliseconds patience_;
};
