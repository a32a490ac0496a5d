// What the exports write into their logs about a user's job.
#include <gmock/gmock.h>

#include "foundation/files/locked_files.h"
#include "settings_fixture.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class LoggedSettingsTest : public SettingsTest {
protected:
    // The folder and both files, which are empty, are in place before an export runs. logFolder_
    // can be used here because members are initialised before the constructor's body.
    LoggedSettingsTest() {
        createDirectoryLocked(logFolder_);
        writeFileLocked(u"C:\\ProgramData\\lsetting.json", {});
        writeFileLocked(u"C:\\ProgramData\\detaillsetting.json", {});
    }

    // Skips files that can't be read, so a missing log shows only in the count that the test
    // checks.
    std::vector<std::string> logs() const {
        std::vector<std::string> texts;
        for (const std::u16string& path : listFilesLocked(logFolder_)) {
            Bytes bytes;
            if (path.ends_with(u".log") && readFileLocked(path, bytes))
                texts.emplace_back(bytes.begin(), bytes.end());
        }
        return texts;
    }

    const std::u16string logFolder_ = u"C:\\ProgramData\\MORVA_DRV\\";
};

TEST_F(LoggedSettingsTest, NoExportTellsTheUsersPassword) {
    DrvDevmode_S devmode{};
    {
        // This scope writes the job's user ID and password into the devmode and closes the
        // settings again, before the exports get it as their input.
        OpenedSettings settings = open();
        ASSERT_TRUE(settings.validation().deserialize(nullptr, &devmode));
        ASSERT_TRUE(settings.set(u"jobtype", u"lockedprint"));
        ASSERT_TRUE(settings.set(u"userid", u"us3rid"));
        ASSERT_TRUE(settings.set(u"password", u"48151623"));
        ASSERT_TRUE(settings.validation().serialize());
    }
    DEVMODEW* const input = &devmode.dmPublic;
    // 100 bytes are too few, so that call has to return FALSE; the full size succeeds. Each round
    // has its own copy of size, because the export takes its address.
    for (LONG size : {LONG{100}, static_cast<LONG>(drvDevmodeSize)}) {
        const auto output = std::make_unique<BYTE[]>(size);
        const BOOL fits = static_cast<DWORD>(size) == drvDevmodeSize;
        EXPECT_EQ(
            CALL(DrvConvertDevMode)(printerName_.data(), input,
                                    reinterpret_cast<DEVMODEW*>(output.get()), &size, CDM_CONVERT),
            fits);
    }
    DrvDevmode_S output{};
    EXPECT_EQ(documentProperties(printer_, input, &output, DM_IN_BUFFER | DM_OUT_BUFFER), IDOK);

    const std::vector<std::string> texts = logs();
    // Three calls to two exports, but only two log files.
    EXPECT_EQ(texts.size(), 2u);
    for (const std::string& text : texts) {
        EXPECT_THAT(text, HasSubstr("[OUT]"));
        // Shows that the job's settings did reach the log. Without this, a log that left them out
        // would pass the checks for the missing password and user ID.
        EXPECT_THAT(text, HasSubstr("\"jobtype\":\"lockedprint\""));
        EXPECT_THAT(text, HasSubstr("\"userid\":\"******\""));
        EXPECT_THAT(text, Not(HasSubstr("48151623")));
        EXPECT_THAT(text, Not(HasSubstr("us3rid")));
    }
}

}  // namespace
