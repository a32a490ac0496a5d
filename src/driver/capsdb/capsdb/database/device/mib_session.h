#pragma once

#include <memory>
#include <string>
#include <vector>

#include "database/device/communication_module.h"

// Asks a device for single objects of its management information base. Object identifiers are
// dotted numbers with a leading dot.
class MibSession {
public:
    // Who asks, as whom: see MIBEnableSNMP. All of it must outlive the session.
    struct Access {
        const CommunicationModule& module;
        std::string address;
        std::string community;
        DWORD mode;
        const void* security;
    };

    // Every device has this object.
    static constexpr char deviceName[] = ".1.3.6.1.2.1.1.5.0";

    // Null when the device doesn't even tell its name.
    static std::unique_ptr<MibSession> open(Access access);
    ~MibSession();
    MibSession(const MibSession&) = delete;
    MibSession& operator=(const MibSession&) = delete;

    // False, with the output as it was, when the device doesn't answer.
    bool requestString(const char* objectId, std::string& text) const;
    bool requestNumber(const char* objectId, DWORD& value) const;
    // Every text below the object. False also when there is none.
    bool walkStrings(const char* objectId, std::vector<std::string>& texts) const;

private:
    explicit MibSession(Access access) : access_(std::move(access)) {}
    template <class Request>
    bool converse(const char* objectId, Request request) const;

    const Access access_;
    DWORD handle_ = 0;
};
