#pragma once

#include <tcpxcv.h>
#include <winspool.h>

#include <string>

struct PORT_DATA_1;

// Asks the standard TCP/IP port monitor where a port leads.
class XcvPortConfig {
public:
    XcvPortConfig(std::u16string portName, std::u16string serverName);
    ~XcvPortConfig();
    XcvPortConfig(const XcvPortConfig&) = delete;
    XcvPortConfig& operator=(const XcvPortConfig&) = delete;

    // `access` 1 reads, any other administers the server. Throws when the port refuses.
    void open(DWORD access);
    PORT_DATA_1 getConfigInfo();
    // Empty for a port that is no standard TCP/IP port.
    std::u16string hostAddress();
    std::u16string snmpCommunity();

private:
    void close();
    bool query(PORT_DATA_1& data);

    HANDLE handle_ = INVALID_HANDLE_VALUE;
    std::u16string portName_;
    std::u16string serverName_;
};
