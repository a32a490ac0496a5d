// Ports and their monitors: "Local Port" keeps names alone, "Standard TCP/IP Port" where a port
// leads.
#include <tcpxcv.h>
#include <windows.h>
#include <winspool.h>

#include <algorithm>
#include <cstring>

#include "com/network_devices.h"
#include "spooler/port.h"
#include "spooler/server.h"
#include "text/fold_name.h"

namespace platform::spooler {
namespace {

constexpr std::u16string_view builtInPorts[] = {u"COM1:", u"COM2:", u"COM3:", u"COM4:", u"FILE:",
                                                u"LPT1:", u"LPT2:", u"LPT3:", u"NUL:"};

registry::KeyId findPort(const std::u16string& path, std::u16string_view port) {
    if (port.empty() || port.find(u'\\') != port.npos)
        return 0;
    return registry::findKey(registry::localMachine(), path + u'\\' + std::u16string(port));
}

bool isLocalPort(std::u16string_view server, std::u16string_view port) {
    return std::any_of(std::begin(builtInPorts), std::end(builtInPorts),
                       [&](std::u16string_view name) { return sameName(name, port); }) ||
           findPort(localPortsPath(server), port);
}

// A field of a record: its characters up to the first zero.
template <std::size_t size>
std::u16string fieldText(const WCHAR (&field)[size]) {
    return {field, std::find(field, field + size, u'\0')};
}

template <std::size_t size>
void setField(WCHAR (&field)[size], const std::u16string& text) {
    field[text.copy(field, size - 1)] = u'\0';
}

class LocalPortChannel : public PortChannel {
public:
    explicit LocalPortChannel(std::u16string_view port) : port_(port) {}

    DWORD request(std::u16string_view dataName, const BYTE*, DWORD, BYTE* output, DWORD outputSize,
                  DWORD* needed) override {
        const std::u16string identity = deviceBehindPort(port_);
        if (dataName != u"DeviceID" || identity.empty())
            return ERROR_INVALID_PARAMETER;
        *needed = static_cast<DWORD>((identity.size() + 1) * sizeof(WCHAR));
        if (!output || outputSize < *needed)
            return ERROR_INSUFFICIENT_BUFFER;
        std::memcpy(output, identity.c_str(), *needed);
        return ERROR_SUCCESS;
    }

private:
    std::u16string port_;
};

class TcpPortChannel : public PortChannel {
public:
    explicit TcpPortChannel(registry::KeyId port) : port_(port) {}

    DWORD request(std::u16string_view dataName, const BYTE* input, DWORD inputSize, BYTE* output,
                  DWORD outputSize, DWORD* needed) override {
        if (dataName != u"GetConfigInfo")
            return ERROR_INVALID_PARAMETER;
        CONFIG_INFO_DATA_1 question;
        if (!input || inputSize < sizeof(question))
            return ERROR_INVALID_DATA;
        std::memcpy(&question, input, sizeof(question));
        if (question.dwVersion != 1)
            return ERROR_INVALID_LEVEL;
        *needed = sizeof(PORT_DATA_1);
        if (!output || outputSize < sizeof(PORT_DATA_1))
            return ERROR_INSUFFICIENT_BUFFER;
        PORT_DATA_1 answer{};
        DWORD code = registry::inTransaction(registry::Access::Read, [&]() -> DWORD {
            if (!registry::keyExists(port_))
                return ERROR_UNKNOWN_PORT;
            answer = read();
            return ERROR_SUCCESS;
        });
        if (code == ERROR_SUCCESS)
            std::memcpy(output, &answer, sizeof(answer));
        return code;
    }

private:
    PORT_DATA_1 read() const {
        PORT_DATA_1 data{};
        data.dwVersion = 1;
        data.cbSize = sizeof(data);
        data.dwProtocol = readNumber(port_, u"Protocol");
        data.dwPortNumber = readNumber(port_, u"PortNumber");
        data.dwSNMPEnabled = readNumber(port_, u"SNMP Enabled");
        data.dwSNMPDevIndex = readNumber(port_, u"SNMP Index");
        setField(data.sztPortName, readText(port_, u"Name"));
        setField(data.sztHostAddress, readText(port_, u"HostName"));
        setField(data.sztIPAddress, readText(port_, u"IPAddress"));
        setField(data.sztSNMPCommunity, readText(port_, u"SNMP Community"));
        setField(data.sztQueue, readText(port_, u"Queue"));
        return data;
    }

    registry::KeyId port_;
};

// Adds ports. What the request holds is up to the monitor.
class MonitorChannel : public PortChannel {
public:
    MonitorChannel(std::u16string server, DWORD access)
        : server_(std::move(server)), access_(access) {}

    DWORD request(std::u16string_view dataName, const BYTE* input, DWORD inputSize, BYTE*, DWORD,
                  DWORD*) override {
        if (dataName != u"AddPort")
            return ERROR_INVALID_PARAMETER;
        if (!(access_ & SERVER_ACCESS_ADMINISTER))
            return ERROR_ACCESS_DENIED;
        return registry::inTransaction(registry::Access::Write,
                                       [&] { return addPort(input, inputSize); });
    }

protected:
    virtual DWORD addPort(const BYTE* input, DWORD inputSize) = 0;

    // 0 when the name is taken or can't be used.
    registry::KeyId createPort(const std::u16string& path, const std::u16string& name) {
        if (name.empty() || name.find(u'\\') != name.npos || portExists(server_, name))
            return 0;
        registry::KeyId port = registry::createKey(registry::localMachine(), path + u'\\' + name);
        writeText(port, u"Name", name);
        return port;
    }

    const std::u16string server_;

private:
    DWORD access_;
};

class LocalMonitorChannel : public MonitorChannel {
    using MonitorChannel::MonitorChannel;

    DWORD addPort(const BYTE* input, DWORD inputSize) override {
        std::u16string name(inputSize / sizeof(WCHAR), u'\0');
        if (!name.empty())
            std::memcpy(name.data(), input, name.size() * sizeof(WCHAR));
        name.resize(std::min(name.find(u'\0'), name.size()));
        return createPort(localPortsPath(server_), name) ? ERROR_SUCCESS : ERROR_INVALID_NAME;
    }
};

class TcpMonitorChannel : public MonitorChannel {
    using MonitorChannel::MonitorChannel;

    DWORD addPort(const BYTE* input, DWORD inputSize) override {
        PORT_DATA_1 data;
        if (!input || inputSize < sizeof(data))
            return ERROR_INVALID_DATA;
        std::memcpy(&data, input, sizeof(data));
        if (data.dwVersion != 1)
            return ERROR_INVALID_LEVEL;
        registry::KeyId port = createPort(tcpPortsPath(server_), fieldText(data.sztPortName));
        if (!port)
            return ERROR_INVALID_NAME;
        writeText(port, u"HostName", fieldText(data.sztHostAddress));
        writeText(port, u"IPAddress", fieldText(data.sztIPAddress));
        writeText(port, u"SNMP Community", fieldText(data.sztSNMPCommunity));
        writeText(port, u"Queue", fieldText(data.sztQueue));
        writeNumber(port, u"Protocol", data.dwProtocol);
        writeNumber(port, u"PortNumber", data.dwPortNumber);
        writeNumber(port, u"SNMP Enabled", data.dwSNMPEnabled);
        writeNumber(port, u"SNMP Index", data.dwSNMPDevIndex);
        return ERROR_SUCCESS;
    }
};

}  // namespace

std::shared_ptr<PortChannel> openPortChannel(const PrinterName& name, DWORD access) {
    if (auto port = name.suffixArgument(u"XcvPort"); !port.empty()) {
        if (registry::KeyId key = findPort(tcpPortsPath(name.server), port))
            return std::make_shared<TcpPortChannel>(key);
        if (isLocalPort(name.server, port))
            return std::make_shared<LocalPortChannel>(port);
    }
    std::u16string_view monitor = name.suffixArgument(u"XcvMonitor");
    if (sameName(monitor, u"Local Port"))
        return std::make_shared<LocalMonitorChannel>(name.server, access);
    if (sameName(monitor, u"Standard TCP/IP Port"))
        return std::make_shared<TcpMonitorChannel>(name.server, access);
    return nullptr;
}

bool portExists(std::u16string_view server, std::u16string_view port) {
    return isLocalPort(server, port) || findPort(tcpPortsPath(server), port);
}

}  // namespace platform::spooler

using namespace platform;

BOOL XcvDataW(HANDLE channel, LPCWSTR dataName, const BYTE* input, DWORD inputSize, BYTE* output,
              DWORD outputSize, DWORD* needed, DWORD* status) {
    auto object = findObject<spooler::PortChannel>(channel);
    if (!object)
        return FALSE;
    if (!dataName || !needed || !status || (inputSize != 0 && !input))
        return spooler::report(ERROR_INVALID_PARAMETER);
    *needed = 0;
    *status = object->request(dataName, input, inputSize, output, outputSize, needed);
    return TRUE;
}
