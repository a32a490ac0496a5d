#include "foundation/printer/xcv_port_config.h"

#include <tcpxcv.h>
#include <windows.h>

#include <iterator>
#include <stdexcept>

#include "foundation/storage/stored_values.h"

XcvPortConfig::XcvPortConfig(std::u16string portName, std::u16string serverName)
    : portName_(std::move(portName)), serverName_(std::move(serverName)) {}

XcvPortConfig::~XcvPortConfig() {
    close();
}

void XcvPortConfig::close() {
    if (handle_ != INVALID_HANDLE_VALUE)
        ClosePrinter(handle_);
    handle_ = INVALID_HANDLE_VALUE;
}

void XcvPortConfig::open(DWORD access) {
    if (handle_ != INVALID_HANDLE_VALUE)
        return;
    std::u16string channel = serverName_.empty() ? u"" : serverName_ + u"\\";
    channel += u",XcvPort " + portName_;
    PRINTER_DEFAULTSW defaults{nullptr, nullptr,
                               access == 1 ? READ_CONTROL : SERVER_ACCESS_ADMINISTER};
    HANDLE handle = nullptr;
    if (!OpenPrinterW(channel.c_str(), &handle, &defaults))
        throw std::runtime_error("Error in OpenPrinter.");
    handle_ = handle;
}

PORT_DATA_1 XcvPortConfig::getConfigInfo() {
    CONFIG_INFO_DATA_1 input{};
    input.dwVersion = 1;
    PORT_DATA_1 data{};
    DWORD needed = 0;
    DWORD status = ERROR_SUCCESS;
    if (!XcvDataW(handle_, u"GetConfigInfo", reinterpret_cast<const BYTE*>(&input), sizeof(input),
                  reinterpret_cast<BYTE*>(&data), sizeof(data), &needed, &status) ||
        status != ERROR_SUCCESS)
        throw std::runtime_error("Error in XcvData(GetConfigInfo).");
    return data;
}

bool XcvPortConfig::query(PORT_DATA_1& data) {
    bool answered = false;
    try {
        open(1);
        data = getConfigInfo();
        answered = true;
    } catch (const std::exception&) {
    }
    close();
    return answered;
}

std::u16string XcvPortConfig::hostAddress() {
    PORT_DATA_1 data;
    return query(data) ? boundedText(data.sztHostAddress, std::size(data.sztHostAddress)) : u"";
}

std::u16string XcvPortConfig::snmpCommunity() {
    PORT_DATA_1 data;
    return query(data) ? boundedText(data.sztSNMPCommunity, std::size(data.sztSNMPCommunity)) : u"";
}
