// Records that the monitor of standard TCP/IP ports exchanges through XcvDataW.
#pragma once

#include <windef.h>

inline constexpr DWORD MAX_PORTNAME_LEN = 64;
inline constexpr DWORD MAX_NETWORKNAME_LEN = 49;
inline constexpr DWORD MAX_SNMP_COMMUNITY_STR_LEN = 33;
inline constexpr DWORD MAX_QUEUENAME_LEN = 33;
inline constexpr DWORD MAX_IPADDR_STR_LEN = 16;

struct CONFIG_INFO_DATA_1 {
    BYTE Reserved[128];
    DWORD dwVersion;
};

struct PORT_DATA_1 {
    WCHAR sztPortName[MAX_PORTNAME_LEN];
    DWORD dwVersion;
    DWORD dwProtocol;
    DWORD cbSize;
    DWORD dwReserved;
    WCHAR sztHostAddress[MAX_NETWORKNAME_LEN];
    WCHAR sztSNMPCommunity[MAX_SNMP_COMMUNITY_STR_LEN];
    DWORD dwDoubleSpool;
    WCHAR sztQueue[MAX_QUEUENAME_LEN];
    WCHAR sztIPAddress[MAX_IPADDR_STR_LEN];
    BYTE Reserved[540];
    DWORD dwPortNumber;
    DWORD dwSNMPEnabled;
    DWORD dwSNMPDevIndex;
};
