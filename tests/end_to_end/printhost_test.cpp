/*
 * Runs printhost's commands one after the other and compares exit statuses and printed text with
 * what a user should see. Commands on printers work on what earlier runs stored under the test's
 * root folder, so their order within a test matters. The items command shows a model and its rules
 * without a printer being installed. Most texts are matched in part, but where the order or the
 * absence of other lines counts, the whole output is compared.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "printhost_fixture.h"

using ::testing::AllOf;
using ::testing::HasSubstr;
using ::testing::Not;

namespace {

TEST_F(PrinthostTest, InstallsListsAndRemovesAPrinter) {
    // The space tests the quoting, and the umlauts test the way from the command line to the
    // stored name and back.
    Outcome installed = run("install 'Büro Süd'");
    ASSERT_EQ(installed.status, 0) << installed.output;
    EXPECT_THAT(run("printers").output, HasSubstr("Büro Süd"));

    // Names differ only in case, which has to hold for ü as well as for plain letters.
    Outcome again = run("install 'büro süd'");
    EXPECT_EQ(again.status, 1);
    EXPECT_THAT(again.output, HasSubstr("there is a printer of that name already"));

    std::string module = rootFolder() + "/c/Windows/System32/spool/drivers/x64/3/lumbexui.dll";
    EXPECT_TRUE(std::filesystem::exists(module));
    Outcome removed = run("remove 'Büro Süd'");
    EXPECT_EQ(removed.status, 0) << removed.output;
    EXPECT_THAT(run("printers").output, Not(HasSubstr("Büro")));
    // With the last printer gone, the driver's files go too.
    EXPECT_FALSE(std::filesystem::exists(module));
}

TEST_F(PrinthostTest, AFullDiskStillTellsWhatItHolds) {
    // Installed on the ordinary disk. Its registry is copied to the small one, so there is a
    // printer to list there.
    ASSERT_EQ(run("install Office").status, 0);
    const auto program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "printhost";
    // The small disk is there for this shell alone, and goes with it.
    const std::string disk = rootFolder() + "/disk";
    const std::string printhost = "PLATFORM_ROOT=" + disk + " " + program.string();
    // At last with room for a part of the driver.
    const std::string script = "unshare -m true || exit 99; unshare -m sh -c 'mkdir " + disk +
                               " && mount -t tmpfs -o size=4m none " + disk + " || exit 99; cp " +
                               rootFolder() + "/registry.db* " + disk + "; cat /dev/zero >" + disk +
                               "/filling 2>/dev/null; " + printhost + " printers; " + printhost +
                               " install Hall; truncate -s -1M " + disk + "/filling; " + printhost +
                               " install Hall' >" + rootFolder() + "/output 2>&1";
    if (WEXITSTATUS(std::system(script.c_str())) == 99)
        GTEST_SKIP() << "no disk can be mounted here";
    std::ifstream output(rootFolder() + "/output");
    // Listing must work with no space left, and a failed installation must name the real cause.
    EXPECT_THAT(
        std::string(std::istreambuf_iterator<char>(output), {}),
        AllOf(HasSubstr("Office"), HasSubstr("the disk is full"), Not(HasSubstr("access denied"))));
}

TEST_F(PrinthostTest, SavesPicturesOfTheSheets) {
    // The system's libraries never free some of what they take for windows.
    const std::string noLeakCheck = "unset PLATFORM_LEAK_CHECK; ASAN_OPTIONS=detect_leaks=0";
    ASSERT_EQ(run("install Office").status, 0);
    for (const std::string sheet : {"preferences", "properties"}) {
        // The second assignment in noLeakCheck has no semicolon, so together with PLATFORM_ROOT it
        // applies to printhost itself. The folder for the pictures is relative to the root folder,
        // where run starts the program.
        const Outcome outcome = run(sheet + " Office --pictures " + sheet, noLeakCheck);
        EXPECT_EQ(outcome.status, 0) << outcome.output;
        EXPECT_TRUE(std::filesystem::exists(rootFolder() + "/" + sheet + "/3.png"));
    }
}

TEST_F(PrinthostTest, ChangesSettingsOfAPrinter) {
    // Works without a word about the model, too.
    ASSERT_EQ(run("install Office").status, 0);
    EXPECT_THAT(
        run("capabilities Office").output,
        AllOf(HasSubstr("A3 (297 x 420 mm)"), HasSubstr("Most copies:              999\n")));
    // Values are accepted in any case, as a3 shows. A value that doesn't hold is reported beside
    // the one that was asked for, and the command still prints the result.
    EXPECT_THAT(run("settings Office copies=3 papersize=a3 color=on --out office.settings").output,
                AllOf(HasSubstr("papersize = A3 (297 x 420 mm)\n"), HasSubstr("copies = 3\n"),
                      HasSubstr("color = off  (asked for on)\n")));

    // Another model reads the file that Office wrote. The copies carry over and the orientation
    // comes from the command line, but the paper is A4 here, not the A3 of the file.
    ASSERT_EQ(run("install Hall --model 'MORVA Sample'").status, 0);
    EXPECT_THAT(run("settings Hall orientation=landscape --in office.settings").output,
                AllOf(HasSubstr("orientation = landscape\n"), HasSubstr("copies = 3\n"),
                      HasSubstr("papersize = A4")));
}

TEST_F(PrinthostTest, ShowsPrintTicketsAndCapabilities) {
    ASSERT_EQ(run("install Office --model 'MORVA P 3100'").status, 0);
    EXPECT_THAT(run("ticket Office copies=3").output,
                HasSubstr("  <psf:ParameterInit name=\"psk:JobCopiesAllDocuments\">\n"
                          "    <psf:Value xsi:type=\"xsd:integer\">3</psf:Value>\n"
                          "  </psf:ParameterInit>\n"));
    // This model has A6 but no A3, so the list must follow the model and not be a general one.
    EXPECT_THAT(run("ticket Office --capabilities").output,
                AllOf(HasSubstr("<psf:PrintCapabilities "), HasSubstr("\"psk:ISOA6\""),
                      Not(HasSubstr("\"psk:ISOA3\""))));
    EXPECT_EQ(run("ticket Nowhere").status, 1);
}

TEST_F(PrinthostTest, ShowsAModelAndWhatFollowsFromASetting) {
    // A choice that a rule forbids at the moment is listed apart as "not now" instead of being
    // dropped.
    Outcome model = run("items 'MORVA Sample'");
    EXPECT_EQ(model.status, 0) << model.output;
    EXPECT_THAT(model.output, HasSubstr("standardpages_inputtray = tray1  (pickone)\n"
                                        "    options: tray1\n    not now: tray2\n"));

    // The same assignment is given twice on purpose. At first it is accepted, then thick paper
    // turns duplex off, and after that the rule refuses it. A refusal is a result to show, so the
    // status stays 0.
    Outcome settings =
        run("items 'MORVA Sample' duplex=longedgeleftortop standardpages_mediatype=thick "
            "duplex=longedgeleftortop");
    EXPECT_EQ(settings.status, 0);
    EXPECT_EQ(settings.output,
              "duplex=longedgeleftortop: accepted\n"
              "standardpages_mediatype=thick: accepted\n    duplex: longedgeleftortop -> off\n"
              "duplex=longedgeleftortop: refused by a rule\n");
}

TEST_F(PrinthostTest, NamesCustomPaperSizesInTheUsersLanguage) {
    // The same size in both notations: 210 mm / 25.4 is 8.27 inches, and 297 mm / 25.4 is 11.69.
    // The language decides on the name, the unit and the decimal comma.
    const std::string model = "items 'MORVA M 4520MF' ";
    EXPECT_THAT(run(model + "documentsize=custompapersize1").output,
                HasSubstr("shown as Custom Paper Size1(8.27\" x 11.69\")"));
    EXPECT_THAT(run(model + "--language de documentsize=custompapersize1").output,
                HasSubstr("shown as Eigenes Papierformat1(210,0 x 297,0 mm)"));
}

TEST_F(PrinthostTest, ShowsLocksAndPresets) {
    // The policy gives copies a default of 2 but doesn't lock it, so 1 is accepted. Duplex is
    // locked, and off is refused.
    EXPECT_THAT(run("items 'MORVA Sample' --policy duplex=off documentsize=a4 copies=1").output,
                HasSubstr("copies = 2  (default)\n"
                          "duplex=off: refused by a lock\n"
                          "documentsize=a4: accepted\ncopies=1: accepted\n"));
    ASSERT_EQ(run("install Office").status, 0);
    // For an installed printer the locked value stays, and the output names what was asked for.
    EXPECT_THAT(run("settings Office duplex=off").output,
                HasSubstr("duplex = horizontal  (asked for off)\n"));

    const std::string file = rootFolder() + "/office.xml";
    std::ofstream(file) << "<rcf version='1.0'><featurelock><item name='usercode' fixvalue='7'/>"
                           "</featurelock></rcf>";
    // The file locks usercode at 7, so 8 is refused, and a listing without assignments shows the
    // fixed value together with its lock.
    const std::string items = "items 'MORVA Sample' --customisation '" + file + "' ";
    EXPECT_EQ(run(items + "usercode=8").output, "usercode=8: refused by a lock\n");
    EXPECT_THAT(run(items).output, HasSubstr("usercode = 7  (string, locked)"));
}

TEST_F(PrinthostTest, ShowsALengthInTheOtherUnit) {
    // The numbers convert by 2.54: 2540 / 2.54 = 1000, and 500 * 2.54 = 1270. Each assignment
    // changes the other item, whichever of the two is set, and the second starts from the result
    // of the first.
    EXPECT_EQ(run("items 'MORVA M 4520MF' custompapersize_width_mm=2540 "
                  "custompapersize_width_inch=500")
                  .output,
              "custompapersize_width_mm=2540: accepted\n"
              "    custompapersize_width_inch: 827 -> 1000\n"
              "custompapersize_width_inch=500: accepted\n"
              "    custompapersize_width_mm: 2540 -> 1270\n");
}

TEST_F(PrinthostTest, TellsWhatIsWrongWithACommand) {
    // Status 2 means that the command line itself can't be used, and 1 that it was understood but
    // can't be carried out. No row installs a printer, so Office stays unknown throughout and the
    // rows don't depend on their order.
    const struct {
        const char* arguments;
        int status;
        const char* message;
    } cases[] = {
        {"", 2, "printhost install PRINTER"},
        {"print", 2, "unknown command print"},
        {"install", 2, "PRINTER is missing"},
        {"install Office --model", 2, "--model needs a value"},
        {"install Office --model ''", 2, "--model needs a value"},
        {"install Office --color", 2, "unknown option --color"},
        {"printers Office", 2, "unexpected Office"},
        {"remove Office", 1, "there is no such printer"},
        {"install 'A\\B'", 1, "a printer can't have the name \"A\\B\""},
        {"install Office --model Nothing", 1,
         "there is no model Nothing: it can be Generic Model, MORVA"},
        {"capabilities Office", 1, "there is no such printer"},
        {"items Nothing", 1, "there is no model Nothing"},
        {"items 'MORVA Sample' nothing=1", 1, "there is no item nothing"},
        {"items 'MORVA Sample' duplex=up", 1, "duplex can't be up"},
        {"items 'MORVA Sample' copies=1000", 1, "copies can't be 1000"},
        {"items 'MORVA M 4520MF' chapterpages=on 'chapterpages_setting=9999-10000:oneside:tray1;'",
         1, "chapterpages_setting can't be 9999-10000"},
        {"items 'MORVA Sample' --language xx", 2, "unknown language xx"},
        {"items 'MORVA Sample' duplex", 2, "name=value is needed"},
        {"items 'MORVA Sample' --customisation /missing.xml", 1, "can't read /missing.xml"},
    };
    for (const auto& [arguments, status, message] : cases) {
        Outcome outcome = run(arguments);
        EXPECT_EQ(outcome.status, status) << arguments;
        EXPECT_THAT(outcome.output, HasSubstr(message));
    }
}

}  // namespace
