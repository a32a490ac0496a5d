// From an item of the model to the packet and back: printhost, the driver's modules, and a printer
// on the other end of a socket.
#include <gmock/gmock.h>

#include <windows.h>

#include <chrono>

#include "printhost_fixture.h"
#include "support/sample_printer.h"

using ::testing::HasSubstr;

namespace {

class PrinterUpdateTest : public PrinthostTest {
protected:
    void SetUp() override {
        ASSERT_EQ(run("install Office --model 'MORVA Sample'").status, 0);
        // Installed beside the driver's modules.
        WritePrivateProfileStringW(u"communication_scope", u"Device_AnswerSeconds", u"2",
                                   u"C:\\Windows\\System32\\spool\\drivers\\x64\\3\\lumbexcl.ini");
    }

    Outcome update(const std::string& address) {
        const auto start = std::chrono::steady_clock::now();
        const Outcome outcome = run("update Office --address " + address);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
        return outcome;
    }
    std::string folder() const { return rootFolder() + "/printer"; }
};

TEST_F(PrinterUpdateTest, FindsTheModelAndWhatIsInstalled) {
    const SamplePrinter printer(folder());
    EXPECT_EQ(update(printer.address()).output,
              "Office is a MORVA M 4520MF, not a MORVA Sample.\n");
    EXPECT_THAT(run("capabilities Office").output, HasSubstr("SRA3"));
    // At the port that it has by now.
    EXPECT_EQ(run("update Office").output,
              "Office is a MORVA M 4520MF.\n    programs are told the same as before\n");
}

TEST_F(PrinterUpdateTest, AForeignPrinterIsServedByTheGenericModel) {
    const SamplePrinter printer(folder(), "Foreign Printer 7");
    EXPECT_EQ(update(printer.address()).output, "Office is a Generic Model, not a MORVA Sample.\n");
}

TEST_F(PrinterUpdateTest, ABadLineGivesAClearResultAndNoWrongAnswer) {
    using Fault = BadLine::Fault;
    const SamplePrinter printer(folder());
    for (const Fault fault : {Fault::Silent, Fault::Rubbish, Fault::OtherRequests}) {
        const BadLine line(printer, fault);
        const Outcome outcome = update(line.address());
        EXPECT_EQ(outcome.status, 1);
        EXPECT_EQ(outcome.output, "printhost: Office doesn't answer at " + line.address() +
                                      "; nothing was changed\n");
    }
    // After the printer's name and model nothing more comes.
    {
        const BadLine line(printer, Fault::Silent, 2);
        const Outcome outcome = update(line.address());
        EXPECT_EQ(outcome.status, 0);
        EXPECT_EQ(outcome.output, "Office is a MORVA M 4520MF, not a MORVA Sample.\n");
    }
    const BadLine line(printer, Fault::Slow);
    EXPECT_THAT(update(line.address()).output, HasSubstr("Office is a MORVA M 4520MF.\n"));
}

}  // namespace
