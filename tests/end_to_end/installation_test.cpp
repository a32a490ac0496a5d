// The life of a printer as its administrator sees it: installed, upgraded, removed, and cut short
// at any point.
#include <gmock/gmock.h>

#include <fstream>
#include <map>
#include <random>

#include "printhost_fixture.h"

using testing::HasSubstr;

namespace {

class InstallationTest : public PrinthostTest {
protected:
    struct File {
        std::filesystem::file_time_type time;
        std::string contents;
        bool operator==(const File&) const = default;
    };
    // What lies on drive C:, folders included.
    std::map<std::string, File> files() const {
        // Keyed by path, so two snapshots compare equal only if the same entries exist with the
        // same times and contents.
        std::map<std::string, File> found;
        for (const auto& entry :
             std::filesystem::recursive_directory_iterator(rootFolder() + "/c")) {
            File& file = found[entry.path()];
            // A folder keeps an empty entry. Its coming or going shows in a comparison, but its
            // time doesn't, as that changes with the files inside.
            if (!entry.is_regular_file())
                continue;
            file.time = entry.last_write_time();
            file.contents.resize(entry.file_size());
            std::ifstream(entry.path(), std::ios::binary)
                .read(file.contents.data(), static_cast<std::streamsize>(file.contents.size()));
        }
        return found;
    }
    // Folders that hold files, the system's own aside.
    std::vector<std::string> leftovers() const {
        std::vector<std::string> left;
        for (const auto& [path, file] : files())
            if (std::filesystem::is_regular_file(path))
                left.push_back(path);
        return left;
    }
    void runAndKill(const std::string& arguments, int milliseconds) const {
        char limit[32];
        // Milliseconds become the seconds that timeout expects: 1234 gives "1.234", and 7 gives
        // "0.007" thanks to the padding.
        std::snprintf(limit, sizeof limit, "%d.%03d", milliseconds / 1000, milliseconds % 1000);
        const auto program =
            std::filesystem::read_symlink("/proc/self/exe").parent_path() / "printhost";
        // KILL can't be caught, so the program gets no chance to tidy up.
        const std::string command = "PLATFORM_ROOT='" + rootFolder() + "' timeout -s KILL " +
                                    limit + " '" + program.string() + "' " + arguments +
                                    " >/dev/null 2>&1";
        // Whether the program was killed or had ended before is left open, so the status tells
        // nothing.
        [[maybe_unused]] const int status = std::system(command.c_str());
    }
};

TEST_F(InstallationTest, ASecondTimeWritesNothingAndRemovingLeavesNothing) {
    ASSERT_EQ(run("install Office").status, 0);
    ASSERT_EQ(run("settings Office copies=2").status, 0);
    // Taken after copies=2 was stored, so the upgrade has to keep that setting. As times are
    // compared too, even writing the same bytes again would show.
    const auto installed = files();
    EXPECT_EQ(run("install Office").output, "Upgraded Office.\n");
    EXPECT_EQ(files(), installed);

    // Removing one of two printers must leave what the other still needs, so Office is used once
    // more before it goes.
    ASSERT_EQ(run("install Workshop --model 'MORVA Sample'").status, 0);
    ASSERT_EQ(run("remove Workshop").status, 0);
    EXPECT_EQ(run("settings Office copies=2").status, 0);
    ASSERT_EQ(run("remove Office").status, 0);
    EXPECT_THAT(leftovers(), testing::IsEmpty());
    // A refused name must not leave files behind either.
    EXPECT_EQ(run("install 'A\\B'").status, 1);
    EXPECT_THAT(leftovers(), testing::IsEmpty());
}

TEST_F(InstallationTest, WhatASetUpProgramLeftOutlivesAKilledInstallation) {
    const std::string data = rootFolder() + "/c/ProgramData/";
    const auto leaveSettings = [&] {
        std::filesystem::create_directories(data);
        std::ofstream(data + "mpdinstv.ini") << "[Office]\nSetOwnerID=Karl\n";
    };
    // The file must be gone after a successful installation. Removing the printer makes the next
    // call install a new one instead of upgrading.
    const auto ticketOfNewPrinter = [&] {
        EXPECT_EQ(run("install Office").status, 0);
        const std::string ticket = run("ticket Office").output;
        EXPECT_FALSE(std::filesystem::exists(data + "mpdinstv.ini"));
        EXPECT_EQ(run("remove Office").status, 0);
        return ticket;
    };
    // Without the file there is no Karl, so in the rounds below the name can only come from there.
    EXPECT_THAT(ticketOfNewPrinter(), testing::Not(HasSubstr("Karl")));
    // The fixed seed gives the same delays in each run of the test.
    std::minstd_rand random(1);
    for (int round = 0; round < 4; ++round) {
        leaveSettings();
        // Round 0 shows the undisturbed case. In the others the killed installation may have read
        // the file already, and the next one must still find Karl.
        if (round > 0)
            runAndKill("install Office", static_cast<int>(random() % 1500));
        EXPECT_THAT(ticketOfNewPrinter(), HasSubstr("Karl")) << round;
    }
}

TEST_F(InstallationTest, WhoeverIsKilledOnTheWayLeavesWorkThatTheNextRunEnds) {
    std::minstd_rand random(1);
    for (int round = 0; round < 6; ++round) {
        SCOPED_TRACE(round);
        runAndKill("install Office", static_cast<int>(random() % 1500));
        EXPECT_EQ(run("install Office").status, 0);
        EXPECT_THAT(run("settings Office copies=4").output, HasSubstr("copies"));
        runAndKill("install Office", static_cast<int>(random() % 1500));
        EXPECT_EQ(run("settings Office copies=4").status, 0);
        runAndKill("remove Office", static_cast<int>(random() % 1000));
        // The killed removal may have got as far as taking the printer off the list or not. The
        // next removal succeeds only if it is still listed, and otherwise reports 1.
        const bool isLeft = run("printers").output.find("Office") != std::string::npos;
        EXPECT_EQ(run("remove Office").status, isLeft ? 0 : 1);
    }
    // A last undisturbed round, after which nothing of the killed ones may be left.
    run("install Office");
    EXPECT_EQ(run("remove Office").status, 0);
    EXPECT_THAT(leftovers(), testing::IsEmpty());
}

}  // namespace
