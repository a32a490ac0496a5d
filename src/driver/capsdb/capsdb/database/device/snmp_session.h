#pragma once

#include <memory>
#include <string>
#include <vector>

#include "database/device/communication_module.h"

// Asks a device for several objects at once.
class SnmpSession {
public:
    // What is asked: the objects, and in what way. The type is that of an SNMP packet; the two
    // counts serve bulk requests alone.
    struct Request {
        DWORD pduType;
        std::vector<std::string> objectIds;
        DWORD nonRepeaters = 0;
        DWORD maxRepetitions = 0;
    };

    // Null when the module has no sessions or the device can't be reached.
    static std::unique_ptr<SnmpSession> create(const DllFile& module, const std::string& address,
                                               const std::string& community);
    ~SnmpSession();
    SnmpSession(const SnmpSession&) = delete;
    SnmpSession& operator=(const SnmpSession&) = delete;

    bool getStrings(const Request& request, DWORD textSize, std::vector<std::string>& texts) const;
    bool getDwords(const Request& request, std::vector<DWORD>& values) const;
    bool getQwords(const Request& request, std::vector<ULONGLONG>& values) const;

private:
    SnmpSession() = default;
    template <class Function, class Value>
    bool getNumbers(Function function, const Request& request, std::vector<Value>& values) const;

    decltype(&::MSnmpCloseSession) close_ = nullptr;
    decltype(&::MSnmpRequestszValue) requestStrings_ = nullptr;
    decltype(&::MSnmpRequestdwValue) requestDwords_ = nullptr;
    decltype(&::MSnmpRequestqwValue) requestQwords_ = nullptr;
    DWORD session_ = 0;
};
