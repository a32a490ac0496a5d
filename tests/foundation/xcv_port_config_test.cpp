#include "foundation/xcv_port_config.h"

#include <tcpxcv.h>
#include <windows.h>

#include "support/platform_test.h"

namespace {

class XcvPortConfigTest : public PlatformTest {
protected:
    static void addPort(const std::u16string& server, std::u16string_view name,
                        std::u16string_view address) {
        PRINTER_DEFAULTSW defaults{nullptr, nullptr, SERVER_ACCESS_ADMINISTER};
        HANDLE monitor = nullptr;
        ASSERT_TRUE(OpenPrinterW((server + u",XcvMonitor Standard TCP/IP Port").c_str(), &monitor,
                                 &defaults));
        PORT_DATA_1 data{};
        data.dwVersion = 1;
        name.copy(data.sztPortName, MAX_PORTNAME_LEN - 1);
        address.copy(data.sztHostAddress, MAX_NETWORKNAME_LEN - 1);
        std::u16string_view(u"public").copy(data.sztSNMPCommunity, MAX_SNMP_COMMUNITY_STR_LEN - 1);
        DWORD needed = 0;
        DWORD status = ERROR_SUCCESS;
        EXPECT_TRUE(XcvDataW(monitor, u"AddPort", reinterpret_cast<const BYTE*>(&data),
                             sizeof(data), nullptr, 0, &needed, &status));
        EXPECT_EQ(status, ERROR_SUCCESS);
        ClosePrinter(monitor);
    }
};

TEST_F(XcvPortConfigTest, TellsWhereANetworkPortLeads) {
    addPort(u"", u"IP_1", u"192.168.0.10");
    addPort(u"\\\\srv\\", u"IP_1", u"10.0.0.5");
    XcvPortConfig local(u"IP_1", u"");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(local.hostAddress(), u"192.168.0.10");
        EXPECT_EQ(local.snmpCommunity(), u"public");
    }
    EXPECT_EQ(XcvPortConfig(u"IP_1", u"\\\\srv").hostAddress(), u"10.0.0.5");
}

TEST_F(XcvPortConfigTest, OtherPortsHaveNoAddress) {
    for (const char16_t* port : {u"LPT1:", u"missing"}) {
        EXPECT_EQ(XcvPortConfig(port, u"").hostAddress(), u"");
        EXPECT_EQ(XcvPortConfig(port, u"").snmpCommunity(), u"");
    }
    EXPECT_THROW(XcvPortConfig(u"missing", u"").open(1), std::runtime_error);
}

}  // namespace
