// What an application that stays open hears of its printer once the driver was upgraded.
#include <algorithm>

#include "driver_folder_fixture.h"
#include "foundation/files/zip_archive.h"
#include "support/test_package.h"

namespace {

class UpgradedDriverTest : public DriverFolderTest {
protected:
    // As a package whose models have no A3 any more.
    static void upgradeDescriptions() {
        const auto archive = ZipArchive::openZipArchive(u"C:\\driver\\lumbexcd.psz");
        std::vector<TestPackageEntry> entries;
        for (const std::u16string& name : archive->entryNames()) {
            // Without the finished models the descriptions count.
            if (name.ends_with(u".ssd") || name.ends_with(u".msl"))
                continue;
            Bytes bytes;
            archive->readFile(name, bytes);
            std::string text(bytes.begin(), bytes.end());
            constexpr std::string_view paper = "<pickone name=\"a3\"/>";
            for (std::size_t at; (at = text.find(paper)) != text.npos;)
                text.erase(at, paper.size());
            entries.push_back({std::string(name.begin(), name.end()), text});
        }
        writeTestPackage("driver/lumbexcd.psz", entries);
    }
    bool offersA3() {
        const auto ask = CALL(DrvDeviceCapabilities);
        std::vector<WORD> papers(ask(printer_, nullptr, DC_PAPERS, nullptr, nullptr));
        ask(printer_, nullptr, DC_PAPERS, papers.data(), nullptr);
        return std::ranges::find(papers, WORD{DMPAPER_A3}) != papers.end();
    }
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
    upgradeDescriptions();
    EXPECT_FALSE(keepsA3(devmode));
    EXPECT_FALSE(offersA3());
}

}  // namespace
