// The buttons of the properties that ask the printer, with one on the other end of a socket.
#include <gmock/gmock.h>

#include "sheets/sheet_fixture.h"
#include "support/sample_printer.h"

namespace {

using testing::ElementsAre;

class DeviceButtonsTest : public SheetTest {
protected:
    void usePort(std::u16string name) {
        PRINTER_INFO_5W info{};
        info.pPortName = name.data();
        ASSERT_TRUE(SetPrinterW(printer_, 5, reinterpret_cast<const BYTE*>(&info), 0));
    }
};

TEST_F(DeviceButtonsTest, ThePrinterIsTestedAskedAndVisited) {
    const SamplePrinter device(platform::root() + "/printer");
    const std::u16string address = utf8ToWide(device.address());
    setModel(printerName_, u"MORVA P 3100");
    addNetworkPort(u"", u"IP_1", u"127.0.0.1");
    usePort(u"IP_1");
    WideStrings opened;
    platform::setProgramHandler([&](const platform::StartedProgram& program) {
        opened.push_back(program.file);
        return true;
    });
    openProperties([&] {
        showPage(u"Connection");
        choose(u"Printer's Address:", u"Manual");
        type(u"IP Address or Host Name:", address);
        platform::click(control(u"Test the Connection"));
        EXPECT_THAT(boxes_, ElementsAre("The printer answered."));
        platform::click(control(u"Open the Printer's Web Page"));
        EXPECT_THAT(opened, ElementsAre(u"http://127.0.0.1"));
        // A test changes nothing.
        showPage(u"Options");
        EXPECT_TRUE(platform::findControl(sheet_, u"Duplex Unit"));

        showPage(u"Connection");
        platform::click(control(u"Update Now"));
        EXPECT_FALSE(platform::findWindow(u"Update from the Printer"));
        EXPECT_EQ(GetFocus(), control(u"Update Now"));
        // It is another model, found where the user said.
        EXPECT_EQ(platform::textOf(field(u"IP Address or Host Name:")), address);
        showPage(u"Options");
        EXPECT_FALSE(platform::findControl(sheet_, u"Duplex Unit"));
        platform::click(control(u"Tray 3"));
        press(IDOK);
    });
    openProperties([&] {
        EXPECT_EQ(SendMessageW(control(u"Tray 3"), BM_GETCHECK, 0, 0), BST_CHECKED);
        showPage(u"Connection");
        EXPECT_EQ(platform::textOf(field(u"IP Address or Host Name:")), address);
    });
    EXPECT_EQ(boxes_.size(), 1u);
    platform::setProgramHandler({});
}

TEST_F(DeviceButtonsTest, WithoutAnAddressNobodyAnswers) {
    openProperties([&] {
        showPage(u"Connection");
        EXPECT_FALSE(IsWindowEnabled(control(u"Open the Printer's Web Page")));
        platform::click(control(u"Test the Connection"));
    });
    EXPECT_THAT(boxes_, ElementsAre("The printer didn't answer. Check the address, the user name "
                                    "and the passwords."));
}

}  // namespace
