// From an item of the model to the packet and back: printhost, the driver's modules, and a printer
// on the other end of a socket.
#include <gmock/gmock.h>

#include <chrono>
#include <fstream>

#include "printhost_fixture.h"
#include "support/sample_printer.h"

using ::testing::HasSubstr;
using ::testing::Not;

namespace {

class PrinterUpdateTest : public PrinthostTest {
protected:
    void SetUp() override {
        ASSERT_EQ(run("install Office --model 'MORVA Sample'").status, 0);
        // Installed beside the driver's modules.
        std::ofstream(rootFolder() + "/c/Windows/System32/spool/drivers/x64/3/lumbexcl.ini")
            << "[communication_scope]\nDevice_AnswerSeconds=2\n";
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
    const Outcome first = update(printer.address());
    EXPECT_EQ(first.status, 0);
    EXPECT_EQ(first.output,
              "Office is a MORVA M 4520MF, not a MORVA Sample.\n"
              "    postscript_type: emulationpostscript -> adobepostscript\n");
    EXPECT_THAT(update(printer.address()).output, HasSubstr("Office is a MORVA M 4520MF.\n"));
}

TEST_F(PrinterUpdateTest, AForeignPrinterIsServedByTheGenericModel) {
    const SamplePrinter printer(folder(), "Foreign Printer 7");
    const std::string output = update(printer.address()).output;
    EXPECT_THAT(output, HasSubstr("Office is a Generic Model"));
    EXPECT_THAT(output, HasSubstr("geneinneritem_maxpapersize: a4 -> a3"));
    // Nobody told of any trays.
    EXPECT_THAT(output, Not(HasSubstr("inputtray")));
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
        EXPECT_EQ(outcome.output,
                  "Office is a MORVA M 4520MF, not a MORVA Sample.\n    no item changed\n");
    }
    const BadLine line(printer, Fault::Slow);
    EXPECT_THAT(update(line.address()).output, HasSubstr("postscript_type"));
}

}  // namespace
