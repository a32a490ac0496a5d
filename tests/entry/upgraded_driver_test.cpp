// What an application that stays open hears of its printer once the driver was upgraded.
#include <algorithm>

#include "driver_folder_fixture.h"

namespace {

class UpgradedDriverTest : public DriverFolderTest {
protected:
    // With no buffer the driver returns just the number of papers, which sizes the vector for the
    // second call to fill.
    bool offersA3() {
        const auto ask = CALL(DrvDeviceCapabilities);
        std::vector<WORD> papers(ask(printer_, nullptr, DC_PAPERS, nullptr, nullptr));
        ask(printer_, nullptr, DC_PAPERS, papers.data(), nullptr);
        return std::ranges::find(papers, WORD{DMPAPER_A3}) != papers.end();
    }
    // The devmode comes by value, so the caller's copy keeps its own paper. DM_PAPERSIZE has to be
    // set, as dmFields tells which members of the input count.
    bool keepsA3(DrvDevmode_S devmode) {
        devmode.dmPublic.dmPaperSize = DMPAPER_A3;
        devmode.dmPublic.dmFields |= DM_PAPERSIZE;
        DrvDevmode_S merged{};
        EXPECT_EQ(
            documentProperties(printer_, &devmode.dmPublic, &merged, DM_IN_BUFFER | DM_OUT_BUFFER),
            IDOK);
        return merged.dmPublic.dmPaperSize == DMPAPER_A3;
    }
};

TEST_F(UpgradedDriverTest, NobodyIsOfferedWhatIsGone) {
    loadDriver();
    const DrvDevmode_S devmode = defaultDevmode(printer_);
    EXPECT_TRUE(offersA3());
    EXPECT_TRUE(keepsA3(devmode));
    changeDescriptions("<pickone name=\"a3\"/>", "");
    // The devmode is the one from before the change, and the driver isn't loaded again in between.
    EXPECT_FALSE(keepsA3(devmode));
    EXPECT_FALSE(offersA3());
}

}  // namespace
