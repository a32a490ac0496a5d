/*
 * Tests how the network address and SNMP community of a printer are found. Each test adds printers
 * and gives them one or more sources: the platform's network devices, QelApi, the port's monitor,
 * the port's name or the printer's own data. Where several sources know an address, the expected
 * answer shows which one goes first.
 */
#include "database/device/device_address.h"

#include <winreg.h>
#include <winspool.h>

#include "device_fixture.h"
#include "foundation/text/strings.h"
#include "support/test_printer.h"

namespace {

class DeviceAddressTest : public DeviceTest {
protected:
    static void setData(const WCHAR* name, const std::u16string& text) {
        HANDLE printer = nullptr;
        // Writing printer data needs more than the access a handle gets by default.
        PRINTER_DEFAULTSW defaults{nullptr, nullptr, PRINTER_ALL_ACCESS};
        ASSERT_TRUE(OpenPrinterW(u"Office", &printer, &defaults));
        // Without the terminator.
        SetPrinterDataW(printer, name, REG_SZ, reinterpret_cast<const BYTE*>(text.data()),
                        static_cast<DWORD>(text.size() * sizeof(WCHAR)));
        ClosePrinter(printer);
    }
};

TEST_F(DeviceAddressTest, comesFromTheFirstWhoKnowsIt) {
    EXPECT_EQ(findDeviceAddress(u"Office"), u"");
    addTestPrinter(u"Office");
    EXPECT_EQ(findDeviceAddress(u"Office"), u"");
    platform::setNetworkDevices({{u"LPT2:", u"uuid:1", {u"http://a"}, {u"127.0.0.1"}},
                                 {u"LPT1:", u"uuid:2", {u"http://b"}, {u"127.0.0.2", u"::1"}}});
    // The second device answers with the first of its two addresses, so the list's order doesn't
    // decide.
    EXPECT_EQ(findDeviceAddress(u"Office"), u"127.0.0.2");
    device.offerQelApi();
    // Sources are added from weakest to strongest: QelApi overrides the network devices, and the
    // printer's own data overrides QelApi. The port after the colon is dropped.
    EXPECT_EQ(findDeviceAddress(u"Office"), u"127.0.0.1");
    setData(u"NovellSNMPAddressAndPort", u"127.0.0.3:161");
    EXPECT_EQ(findDeviceAddress(u"Office"), u"127.0.0.3");
    // The list belongs to the platform and not to the fixture, which doesn't reset it.
    platform::setNetworkDevices({});
}

TEST_F(DeviceAddressTest, ofANetworkPortComesFromItsMonitor) {
    addNetworkPort(u"", u"NET_1", u"127.0.0.4");
    addTestPrinter(u"Office", u"Sample Driver", u"", u"NET_1");
    EXPECT_EQ(findDeviceAddress(u"Office"), u"127.0.0.4");
    EXPECT_EQ(findSnmpCommunity(u"Office"), u"public");
}

TEST_F(DeviceAddressTest, mayStandInThePortsName) {
    // The host is what follows the scheme, without port or path. A name without a scheme is not
    // taken for an address.
    const struct {
        const char16_t *port, *host;
    } cases[] = {
        {u"http://printer.example:631/ipp/print", u"printer.example"},
        {u"https://printer.example/ipp", u"printer.example"},
        {u"http://[fe80::1]:631/ipp", u"[fe80::1]:631"},
        {u"printer.example", u""},
    };
    int number = 0;
    for (const auto& [port, host] : cases) {
        addLocalPort(port);
        // Printers stay for the whole test, so each case gets a new name.
        const std::u16string printer = u"Printer " + toWideNumber(++number);
        addTestPrinter(printer, u"Sample Driver", u"", port);
        EXPECT_EQ(findDeviceAddress(printer), host);
    }
}

TEST_F(DeviceAddressTest, theCommunityIsTheUsualOneUnlessAnotherIsSet) {
    addTestPrinter(u"Office");
    EXPECT_EQ(findSnmpCommunity(u"Office"), u"public");
    setData(u"NovellSNMPCommunityName", u"secret");
    EXPECT_EQ(findSnmpCommunity(u"Office"), u"secret");
}

}  // namespace
