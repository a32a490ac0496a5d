// From an item of the model to the packet and back: printhost, the driver's modules, and a printer
// on the other end of a socket.
#include <gmock/gmock.h>
#include <signal.h>

#include <windows.h>

#include <fstream>

#include "foundation/storage/registry.h"
#include "foundation/text/text_conversion.h"
#include "printer_driver.h"
#include "printhost_fixture.h"
#include "support/sample_printer.h"

using ::testing::AllOf;
using ::testing::HasSubstr;
using ::testing::Not;

namespace {

// Each test starts with Office installed as a MORVA Sample, so an update that recognises the
// sample printer has a model to replace.
class PrinterUpdateTest : public PrinthostTest {
protected:
    void SetUp() override {
        ASSERT_EQ(run("install Office --model 'MORVA Sample'").status, 0);
        // Installed beside the driver's modules.
        WritePrivateProfileStringW(u"communication_scope", u"Device_AnswerSeconds", u"2",
                                   u"C:\\Windows\\System32\\spool\\drivers\\x64\\3\\lumbexcl.ini");
    }

    Outcome update(const std::string& address) { return run("update Office --address " + address); }
    std::string folder() const { return rootFolder() + "/printer"; }
};

TEST_F(PrinterUpdateTest, FindsTheModelAndWhatIsInstalled) {
    const SamplePrinter printer(folder());
    EXPECT_EQ(update(printer.address()).output,
              "Office is a MORVA M 4520MF, not a MORVA Sample.\n");
    // The new model's paper and the installed tray must reach the programs, not just the message.
    EXPECT_THAT(run("capabilities Office").output, AllOf(HasSubstr("SRA3"), HasSubstr("Tray 3")));
    // At the port that it has by now.
    EXPECT_EQ(run("update Office").output,
              "Office is a MORVA M 4520MF.\n    programs are told the same as before\n");
}

TEST_F(PrinterUpdateTest, APrinterIsWhatItsMakerCallsIt) {
    {
        // The description names no model that the driver knows. An update then keeps the model
        // that Office has, while a new printer becomes a Generic Model.
        const SamplePrinter foreign(folder(), "sysName Floor 3\nsysDescr Foreign Printer 7");
        EXPECT_EQ(update(foreign.address()).output,
                  "Office is a MORVA Sample.\n    programs are told the same as before\n");
        EXPECT_EQ(run("install Front --address " + foreign.address()).output,
                  "Installed Front, a Generic Model.\n");
    }
    // What follows the model in the description, here " / 1.03", must not keep it from being
    // recognised.
    const SamplePrinter printer(folder(), "sysName Floor 3\nsysDescr MORVA M 4520MF / 1.03");
    EXPECT_EQ(update(printer.address()).output,
              "Office is a MORVA M 4520MF, not a MORVA Sample.\n");
}

TEST_F(PrinterUpdateTest, ANewPrinterIsWhatAnswersAtItsAddress) {
    const SamplePrinter printer(folder());
    const std::string port = std::to_string(printer.port());
    // The same port is reached by IPv4 address, by name and by IPv6 address. The brackets separate
    // the address from the port, and the quotes keep the shell from reading them as a pattern.
    for (const std::string host : {"127.0.0.1:", "localhost:", "[::1]:"}) {
        EXPECT_EQ(run("install Front --address '" + host + port + "'").output,
                  "Installed Front, a MORVA M 4520MF.\n");
        EXPECT_THAT(run("capabilities Front").output, HasSubstr("Tray 3"));
        // Without this the next round would find Front installed already and not report a new
        // printer.
        run("remove Front");
    }
}

TEST_F(PrinterUpdateTest, APrinterWithAnAddressOfItsOwnKeepsItsPort) {
    const SamplePrinter printer(folder());
    // Stored before Front is installed, so that the new printer starts with an address entered by
    // hand.
    writeRegistryString(HKEY_LOCAL_MACHINE, u"SOFTWARE\\MORVA\\MORVA_DRV", u"RCFData",
                        u"<rcf version='1.0'><devicesettings independent='yes'>"
                        u"<item name='bidi_ipaddress_mode' value='manual'/>"
                        u"<item name='bidi_ipaddress' value='" +
                            utf8ToWide(printer.address()) + u"'/></devicesettings></rcf>");
    EXPECT_EQ(run("install Front").status, 0);
    // Names that end in .invalid never resolve, so no real host can answer by chance.
    const Outcome outcome = run("update Front --address printer.invalid");
    EXPECT_EQ(outcome.status, 1);
    EXPECT_THAT(outcome.output, HasSubstr("entered in its properties"));
    EXPECT_THAT(run("printers").output, Not(HasSubstr("printer.invalid")));
}

// Nobody waits for a wrong address.
TEST_F(PrinterUpdateTest, APrinterKeepsItsPortWhenTheUpdateIsInterrupted) {
    const SamplePrinter printer(folder());
    const BadLine line(printer, BadLine::Fault::Silent);
    const std::string processFile = rootFolder() + "/process";
    // The shell writes its own process number and then replaces itself by env, which in turn
    // becomes printhost. The number stays the same throughout, so the signal below reaches
    // printhost itself. A thread is needed because run returns only when the program has ended.
    std::thread waiting(
        [&] { run("update Office --address " + line.address(), "echo $$ >process; exec env"); });
    // Once a question has arrived, printhost is waiting for the answer, and the process file has
    // been written.
    while (line.badlyAnswered() == 0)
        std::this_thread::yield();
    pid_t process = 0;
    std::ifstream(processFile) >> process;
    EXPECT_EQ(kill(process, SIGINT), 0);
    waiting.join();
    // LPT1: is the port from before the update, so the new address must not have been kept.
    EXPECT_THAT(run("printers").output, AllOf(HasSubstr("LPT1:"), Not(HasSubstr("127.0.0.1"))));
    // Nor is the device asked again by the next upgrade.
    const int asked = line.badlyAnswered();
    run("install Office");
    EXPECT_EQ(line.badlyAnswered(), asked);
}

// They take over what the device told as soon as it is stored.
TEST_F(PrinterUpdateTest, SomebodyMayUseThePrinterMeanwhile) {
    const SamplePrinter printer(folder());
    std::atomic<bool> ends = false;
    std::thread user([&] {
        // Opens the printer anew each time, so that it meets every stage of the updates that run
        // beside it.
        while (!ends)
            PrinterDriver(u"Office", PRINTER_ALL_ACCESS).defaultSettings();
    });
    for (int round = 0; round < 3; ++round)
        EXPECT_THAT(update(printer.address()).output, HasSubstr("Office is a MORVA M 4520MF"));
    ends = true;
    user.join();
}

TEST_F(PrinterUpdateTest, OnAFullDiskAPrinterIsWhollyTheOldModelOrTheNewOne) {
    const SamplePrinter printer(folder());
    // Starts from a model without A3, so that accepting A3 further down tells the new model from
    // the old.
    run("remove Office");
    run("install Office --model 'MORVA P 3100'");
    for (const int blocks : {200, 500, 2000}) {
        // The limit on the size of a file stands in for a full disk. Exceeding it would normally
        // kill the process by XFSZ. As that is ignored, which programs inherit from the shell, the
        // write fails with an error instead.
        const Outcome outcome = run("update Office --address " + printer.address(),
                                    "trap '' XFSZ; ulimit -f " + std::to_string(blocks) + ";");
        const bool isNew = outcome.status == 0;
        // The smaller limits may end either way, but 2000 blocks must be enough.
        EXPECT_TRUE(isNew || blocks < 2000) << outcome.output;
        // A3 must be accepted exactly when the update reported success. A failure that left the
        // new model behind would show here, and so would a success that didn't store it.
        EXPECT_EQ(run("settings Office papersize=A3").status == 0, isNew) << blocks;
        EXPECT_THAT(run("install Office").output, HasSubstr("Upgraded"));
        // From here on Office is the new model, so a further round could no longer tell a failed
        // update from a successful one.
        if (isNew)
            break;
    }
}

TEST_F(PrinterUpdateTest, ABadLineGivesAClearResultAndNoWrongAnswer) {
    using Fault = BadLine::Fault;
    // It is repeated each second. Whoever doesn't answer it isn't asked another.
    constexpr int oneQuestion = 3;
    const SamplePrinter printer(folder());
    for (const Fault fault : {Fault::Silent, Fault::Rubbish, Fault::OtherRequests}) {
        const BadLine line(printer, fault);
        const Outcome outcome = update(line.address());
        EXPECT_EQ(outcome.status, 1);
        EXPECT_EQ(outcome.output, "printhost: Office doesn't answer at " + line.address() +
                                      "; nothing was changed\n");
        // Counts the first question with its repeats. Going on to further questions after silence
        // would exceed this.
        EXPECT_LE(line.badlyAnswered(), oneQuestion);
    }
    // After the printer's name and model nothing more comes.
    {
        // The model is known by then, so the update succeeds although the rest stays unanswered.
        const BadLine line(printer, Fault::Silent, 2);
        const Outcome outcome = update(line.address());
        EXPECT_EQ(outcome.status, 0);
        EXPECT_EQ(outcome.output, "Office is a MORVA M 4520MF, not a MORVA Sample.\n");
        EXPECT_LE(line.badlyAnswered(), oneQuestion);
    }
    const BadLine line(printer, Fault::Slow);
    // Office took on the new model in the block above, so the message no longer says "not a MORVA
    // Sample".
    EXPECT_THAT(update(line.address()).output, HasSubstr("Office is a MORVA M 4520MF.\n"));
}

}  // namespace
