// The buttons of the properties that ask the printer, with one on the other end of a socket.
#include <gmock/gmock.h>

#include "sheets/sheet_fixture.h"
#include "support/sample_printer.h"

namespace {

using testing::ElementsAre;

// Presses the buttons that ask a printer and checks what the sheet makes of the answer. A
// SamplePrinter answers at its address as long as the object lives, so it is created before the
// sheet opens and ends with its scope. The sheet gets to it by an address typed on the Connection
// page or by the port that usePort() gives the printer. What came of it shows in the equipment, in
// the fields and in boxes_.
class DeviceButtonsTest : public SheetTest {
protected:
    // The name is taken by value because the structure wants a pointer to text that may be
    // changed. A failed ASSERT_TRUE leaves this method but not the test.
    void usePort(std::u16string name) {
        PRINTER_INFO_5W info{};
        info.pPortName = name.data();
        ASSERT_TRUE(SetPrinterW(printer_, 5, reinterpret_cast<const BYTE*>(&info), 0));
    }
};

// Goes from a test of the connection to an update that is saved. The test may change nothing; the
// update replaces the model and its equipment but leaves the connection settings.
TEST_F(DeviceButtonsTest, ThePrinterIsTestedAskedAndVisited) {
    const SamplePrinter device(platform::root() + "/printer");
    const std::u16string address = utf8ToWide(device.address());
    setModel(printerName_, u"MORVA P 3100");
    addNetworkPort(u"", u"IP_1", u"127.0.0.1");
    WideStrings opened;
    // Takes the place of starting a browser and reports success. It refers to a local list, so it
    // has to be removed before the test ends.
    platform::setProgramHandler([&](const platform::StartedProgram& program) {
        opened.push_back(program.file);
        return true;
    });
    openProperties([&] {
        // Only now, as nobody answers there.
        usePort(u"IP_1");
        showPage(u"Connection");
        choose(u"Printer's Address:", u"Manual");
        type(u"IP Address or Host Name:", address);
        platform::click(control(u"Test the Connection"));
        EXPECT_THAT(boxes_, ElementsAre("The printer answered."));
        platform::click(control(u"Open the Printer's Web Page"));
        EXPECT_THAT(opened, ElementsAre(u"http://127.0.0.1"));
        // A test changes nothing.
        showPage(u"Options");
        // The present model has this unit and the one that answers doesn't, so its presence tells
        // which model the sheet has.
        EXPECT_TRUE(platform::findControl(sheet_, u"Duplex Unit"));

        showPage(u"Connection");
        // Turns the box off, so that its state differs from the one it came up with. The update
        // must not turn it on again.
        platform::click(control(u"Let Users Update from the Printer"));
        platform::click(control(u"Update Now"));
        // The window that shows the progress is gone by the time the click returns, and the focus
        // is back where it was.
        EXPECT_FALSE(platform::findWindow(u"Update from the Printer"));
        EXPECT_EQ(GetFocus(), control(u"Update Now"));
        // It is another model; where it was found and who may ask it stay.
        EXPECT_EQ(platform::textOf(field(u"IP Address or Host Name:")), address);
        EXPECT_EQ(SendMessageW(control(u"Let Users Update from the Printer"), BM_GETCHECK, 0, 0),
                  BST_UNCHECKED);
        showPage(u"Options");
        EXPECT_FALSE(platform::findControl(sheet_, u"Duplex Unit"));
        EXPECT_EQ(SendMessageW(control(u"Tray 3"), BM_GETCHECK, 0, 0), BST_CHECKED);
        press(IDOK);
    });
    // Opened again to see that the answers were saved and not just shown.
    openProperties([&] {
        EXPECT_EQ(SendMessageW(control(u"Tray 3"), BM_GETCHECK, 0, 0), BST_CHECKED);
        showPage(u"Connection");
        EXPECT_EQ(platform::textOf(field(u"IP Address or Host Name:")), address);
    });
    // The message came from the test of the connection. An update that succeeds gives none.
    EXPECT_EQ(boxes_.size(), 1u);
    platform::setProgramHandler({});
}

TEST_F(DeviceButtonsTest, OnlyTheRightPasswordsPassATest) {
    const SamplePrinter device(platform::root() + "/printer");
    openProperties([&] {
        showPage(u"Connection");
        choose(u"Printer's Address:", u"Manual");
        type(u"IP Address or Host Name:", utf8ToWide(device.address()));
        platform::click(control(u"Use SNMPv3"));
        type(u"Account Name (up to 32 characters):", u"reader");
        choose(u"Authentication Algorithm:", u"SHA-1");
        choose(u"Encryption Algorithm:", u"AES-128");
        // Each click adds a message, so the last one is the answer to the present pair of
        // passwords. Without any message there would be no last one to read.
        const auto answers = [&](std::u16string_view authentication,
                                 std::u16string_view encryption) {
            type(u"Authentication Password (8 to 32 characters):", authentication);
            type(u"Encryption Password (8 to 32 characters):", encryption);
            platform::click(control(u"Test the Connection"));
            return boxes_.back() == "The printer answered.";
        };
        // Each password is wrong once while the other is right, so both have to count. The right
        // pair comes again at the end because a refusal must not spoil later tests.
        EXPECT_TRUE(answers(u"authentication", u"encryption"));
        EXPECT_FALSE(answers(u"other words", u"encryption"));
        EXPECT_FALSE(answers(u"authentication", u"other words"));
        EXPECT_TRUE(answers(u"authentication", u"encryption"));
        // What was typed is still to be applied.
        EXPECT_EQ(platform::textOf(field(u"Account Name (up to 32 characters):")), u"reader");
        EXPECT_TRUE(IsWindowEnabled(control(u"Apply")));
    });
}

// For a while the port leads to a printer of another model, and a limited user opens the
// properties meanwhile. The tray that was ticked before has to outlast that.
TEST_F(DeviceButtonsTest, AnotherPrinterAtTheAddressForAWhileLeavesTheEquipmentAlone) {
    openProperties([&] {
        platform::click(control(u"Tray 3"));
        press(IDOK);
    });
    platform::setLimitedUsers({u"guest"});
    {
        // This printer answers until the end of the block. After that the port is changed as well,
        // so the last look at the sheet depends on nothing but what was saved.
        const SamplePrinter other(platform::root() + "/printer", "sysName MORVA P 3100");
        addNetworkPort(u"", u"IP_1", utf8ToWide(other.address()));
        usePort(u"IP_1");
        actAs(u"guest");
        openProperties([&] { EXPECT_TRUE(platform::findControl(sheet_, u"Duplex Unit")); });
    }
    actAs(u"tester");
    usePort(u"LPT1:");
    openProperties(
        [&] { EXPECT_EQ(SendMessageW(control(u"Tray 3"), BM_GETCHECK, 0, 0), BST_CHECKED); });
    EXPECT_TRUE(boxes_.empty());
}

TEST_F(DeviceButtonsTest, WithoutAnAddressNobodyAnswers) {
    openProperties([&] {
        showPage(u"Connection");
        EXPECT_FALSE(IsWindowEnabled(control(u"Open the Printer's Web Page")));
        platform::click(control(u"Test the Connection"));
        // Only who asks is told. A model that was chosen meanwhile keeps what it has.
        EXPECT_EQ(boxes_.size(), 1u);
        showPage(u"Options");
        // The model is changed after the first failure and before the second, so the failed update
        // meets a choice that isn't applied yet.
        choose(u"Choose Model:", u"MORVA M 4520MF PS");
        tick(u"Hard Disk");
        showPage(u"Connection");
        platform::click(control(u"Update Now"));
        showPage(u"Options");
        EXPECT_EQ(SendMessageW(control(u"Hard Disk"), BM_GETCHECK, 0, 0), BST_UNCHECKED);
    });
    const std::string answer =
        "The printer didn't answer. Check the address, the user name and the passwords.";
    // One message is from the test and one from the update. Opening the sheet and choosing a model
    // add none.
    EXPECT_THAT(boxes_, ElementsAre(answer, answer));
}

}  // namespace
