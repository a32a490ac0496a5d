/*
 * Checks which address and SNMP community a port's configuration reports, for local ports and
 * those of a print server.
 */
#include "foundation/printer/xcv_port_config.h"

#include "support/platform_test.h"
#include "support/test_printer.h"

namespace {

using XcvPortConfigTest = PlatformTest;

TEST_F(XcvPortConfigTest, TellsWhereANetworkPortLeads) {
    addNetworkPort(u"", u"IP_1", u"192.168.0.10");
    addNetworkPort(u"\\\\srv\\", u"IP_1", u"10.0.0.5");
    XcvPortConfig local(u"IP_1", u"");
    // Asking a second time has to give the same answers.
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
    // Questions about a missing port get empty answers, but opening it directly throws.
    EXPECT_THROW(XcvPortConfig(u"missing", u"").open(1), std::runtime_error);
}

}  // namespace
