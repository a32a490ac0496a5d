// What is written about the settings: the usage log and the report for support staff.
#include "foundation/files/locked_files.h"
#include "gui/shortcuts_fixture.h"
#include "support/test_printer.h"
#include "window/driver_configuration_report.h"
#include "window/usage_log.h"

using ReportsTest = ShortcutsTest;

// Each collect() opens its own Sheet, so the counts must add up in storage: duplex is off once and
// on twice, colour is full three times. btn_help matches the pattern btn_.+ and is left out of the
// log.
TEST_F(ReportsTest, AppliedSettingsAreCountedByModel) {
    device.model = u"Model 2.0";
    device.addPickOne(u"btn_help", {u"x"});
    const auto collect = [this] {
        Sheet sheet(*this);
        UsageLog(&settings, sheet.storage, u"gui/log", u"feature_count", u"btn_.+|torviskportname")
            .collect();
    };
    collect();
    set(u"duplex", u"on");
    collect();
    collect();
    EXPECT_EQ(Sheet(*this).storage->serializeDocument(u"gui/log", u"feature_count", false),
              uR"({"Model 2.0":{"pickone":{"colour":{"full":3},"duplex":{"off":1,"on":2}},)"
              uR"("shortcut":{"default":3}}})"
              u"\n");
}

TEST_F(ReportsTest, TheReportTellsSettingsButNoSecrets) {
    device.addText(u"loginpassword", u"hunter2");
    device.addText(u"owner", u"Ann");
    device.addText(u"badge", u"B77");
    device.addNumber(u"scale", u"1250", 0, 9999, 2);
    device.addTable(u"users", u"name:usercode:scale;", u"Bob:1234:827;");
    device.addText(u"bidi_snmpcommunityname", u"in-house");
    device.addPickOne(u"btn_help", {u"x"});
    Sheet sheet(*this);
    const std::u16string path = u"C:\\report.txt";
    ASSERT_TRUE(DriverConfigurationReport(sheet.printer.get(), &settings, &lock, sheet.driverInfo,
                                          sheet.application, sheet.storage)
                    .write(path));
    Bytes bytes;
    ASSERT_TRUE(readFileLocked(path, bytes));
    const std::string text(bytes.begin(), bytes.end());
    // Lines end in two carriage returns and a line feed, and the texts repeat that byte for byte.
    // scale has two decimals, so 1250 is also shown as 12.50; in the table the column of that name
    // turns 827 into 8.27, while usercode becomes three asterisks.
    for (const char* expected : {
             "[OS Version]\r\r\n\r\r\nOSVERSIONINFOEX\r\r\n  dwMajorVersion : ",
             "\r\r\n\r\r\nPlatform : x86\r\r\n\r\r\n",
             "[Features]\r\r\n\r\r\n",
             "duplex <> :\r\r\n  off <>\r\r\n\r\r\n",
             "owner <> :\r\r\n  \"Ann\"\r\r\n",
             "scale <> :\r\r\n  1250 <12.50>\r\r\n",
             "users <> :\r\r\n  Bob <Bob>, ***, 827 <8.27>, \r\r\n",
             "loginpassword <> :\r\r\n  ***\r\r\n",
         })
        EXPECT_NE(text.find(expected), std::string::npos) << expected << "\n" << text;
    // The password's feature is listed above with its value masked, whereas the badge and the
    // button must be missing by name. Of the community name and the user code, the value is what
    // must not appear.
    for (const char* unexpected : {"hunter2", "1234", "in-house", "btn_help", "badge"})
        EXPECT_EQ(text.find(unexpected), std::string::npos) << unexpected;
    EXPECT_TRUE(text.ends_with("[Extensions]\r\r\n"));
}
