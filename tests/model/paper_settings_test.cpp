// What a device answers, and the list of its trays.
#include "database/device/device_information.h"
#include "described_model.h"

namespace {

// Answers from its own members, which a test changes between two passes to play a device whose
// state has changed.
struct FakeDeviceInformation : DeviceInformation {
    std::u16string modelName() const override { return model; }
    bool getTrays(std::vector<DeviceTrayRecord>& answer) override {
        answer = trays;
        return true;
    }
    bool getCopyControlSettings(CopyControlSettings& answer) override {
        // The answer is filled in even if the function then returns false. A pass that looked at
        // the contents and not at the result would switch copy control on.
        answer = {true, u"driver", u"copyguard"};
        return answersCopyControl;
    }
    bool getGenericFunctionTypes(WideStrings& answer) override {
        // The model below has items for two function types only, so the third answer has no item
        // to go to.
        answer = {u"fax", u"scan", u"copy"};
        return true;
    }

    std::u16string model;
    std::vector<DeviceTrayRecord> trays;
    bool answersCopyControl = true;
};

class PaperSettingsTest : public DescribedModelTest {
protected:
    void SetUp() override {
        // Option tray2 is constrained while acc_tray2 is off, which is how a test takes the tray
        // away. The name a:b contains the separator of the list, so its rows show the escaped
        // form, a backslash and c in place of the colon.
        load(pickOne("acc_tray2", {"on", "off"}, "option") +
             "<item name='papersettings_inputtray' category='feature' type='pickone' "
             "default='tray1'><pickone name='tray1'/><pickone name='tray2'><constraint><condition "
             "expression='acc_tray2 == off'/></constraint></pickone><pickone name='a:b'/></item>" +
             pickOne("papersettings_papersize", {"unspecified", "a4", "a5"}) +
             pickOne("printer_copycontrolprint", {"off", "on"}) +
             pickOne("printer_copycontrolprint_mode", {"printer", "driver"}) +
             pickOne("genericfunctiontype1", {"none", "fax"}) +
             pickOne("genericfunctiontype2", {"none", "scan"}));
    }
    std::u16string list() const { return value(u"papersettings_list"); }
};

TEST_F(PaperSettingsTest, theListHasARowForEachUsableTray) {
    // Rows for unknown trays such as tray9 are dropped, and of two rows for one tray the first
    // counts, so tray1 gets a5. An empty paper or a row with a colon too many gives unspecified. A
    // tray that isn't named loses its paper: tray2 has a4 after the first case and unspecified
    // after the second.
    const struct {
        const char16_t *given, *list;
    } cases[] = {
        {u"tray2:a4;", u"tray1:unspecified;tray2:a4;a\\cb:unspecified;"},
        {u"tray9:a4;tray1:a5;tray1:a4;a\\cb:;", u"tray1:a5;tray2:unspecified;a\\cb:unspecified;"},
        {u"tray1:a4:b;", u"tray1:unspecified;tray2:unspecified;a\\cb:unspecified;"},
    };
    for (int mode : {SetNow, SetDeferred}) {
        for (const auto& [given, expected] : cases) {
            EXPECT_TRUE(set(u"papersettings_list", given, mode));
            EXPECT_EQ(list(), expected);
        }
    }
}

TEST_F(PaperSettingsTest, aTrayThatComesBackKeepsItsPaper) {
    set(u"papersettings_list", u"tray2:a4;");
    set(u"acc_tray2", u"off");
    // The row is gone while the tray is away, but its paper must be remembered, because the next
    // list shows a4 again without a new setting.
    EXPECT_EQ(list(), u"tray1:unspecified;a\\cb:unspecified;");
    set(u"acc_tray2", u"on");
    EXPECT_EQ(list(), u"tray1:unspecified;tray2:a4;a\\cb:unspecified;");
}

TEST_F(PaperSettingsTest, aResetForgetsThePaperOfTraysThatAreAway) {
    CapsItem& item = *table->find(u"papersettings_list");
    set(u"acc_tray2", u"off");
    // The default is taken while tray2 is away, so it has no row for that tray. The reset below
    // therefore can't overwrite the remembered a4 with a row and has to forget it in another way.
    item.setDefault(list());
    set(u"acc_tray2", u"on");
    set(u"papersettings_list", u"tray2:a4;");
    set(u"acc_tray2", u"off");
    EXPECT_EQ(list(), u"tray1:unspecified;a\\cb:unspecified;");
    EXPECT_TRUE(item.resetCurrentValue());
    set(u"acc_tray2", u"on");
    EXPECT_EQ(list(), u"tray1:unspecified;tray2:unspecified;a\\cb:unspecified;");
}

TEST_F(PaperSettingsTest, theDevicesAnswersGoIntoTheItemsThatTellThem) {
    // A pass without a device is allowed. The second pass then shows that answers can still come
    // in later.
    runPaperSettingsPass(*table, nullptr);
    FakeDeviceInformation device;
    // The size a3 isn't among the paper sizes, so tray2 stays unspecified, and tray3 isn't an
    // option, so it gets no row. The device gives a:b as it is, and the list escapes it.
    device.trays = {{u"tray1", u"a4"}, {u"tray2", u"a3"}, {u"tray3", u"a4"}, {u"a:b", u"a5"}};
    runPaperSettingsPass(*table, &device);
    EXPECT_EQ(list(), u"tray1:a4;tray2:unspecified;a\\cb:a5;");
    EXPECT_EQ(value(u"printer_copycontrolprint") + value(u"printer_copycontrolprint_mode"),
              u"ondriver");
    EXPECT_EQ(value(u"genericfunctiontype1") + value(u"genericfunctiontype2"), u"faxscan");

    set(u"printer_copycontrolprint", u"off");
    // The device now gives no valid answer, so the off that was just set has to survive the pass.
    device.answersCopyControl = false;
    runPaperSettingsPass(*table, &device);
    EXPECT_EQ(value(u"printer_copycontrolprint"), u"off");
}

TEST_F(PaperSettingsTest, whatTheDeviceDoesntKnowStaysAsItWasSet) {
    set(u"papersettings_list", u"tray1:a4;tray2:a4;a\\cb:a5;");
    FakeDeviceInformation device;
    // Only tray1 has a paper to report. An empty paper for tray2 and no record for a:b both keep
    // what was set, a4 and a5.
    device.trays = {{u"tray1", u"a5"}, {u"tray2", u""}};
    // The second round checks that a repeated pass doesn't take the remembered papers away.
    for (int i = 0; i < 2; ++i) {
        runPaperSettingsPass(*table, &device);
        EXPECT_EQ(list(), u"tray1:a5;tray2:a4;a\\cb:a5;");
    }
}

TEST_F(PaperSettingsTest, aReportedTrayIsInstalledWhateverItsPaper) {
    FakeDeviceInformation device;
    // The device doesn't report tray2. With an empty model name acc_tray2 stays on; with the name
    // set below, the same report switches it off.
    device.trays = {{u"tray1", u"a4"}, {u"a:b", u"a4"}};
    runPaperSettingsPass(*table, &device);
    EXPECT_EQ(value(u"acc_tray2"), u"on");
    device.model = u"MORVA P 3100";
    runPaperSettingsPass(*table, &device);
    EXPECT_EQ(value(u"acc_tray2"), u"off");
    device.trays.push_back({u"tray2", u""});
    // A record for tray2 switches the option on for either name, even with an empty paper. Only
    // the missing record is judged by the model. The option is set to off first, so that on can
    // only come from the pass.
    for (const char16_t* model : {u"MORVA P 3100", u"MORVA Sample"}) {
        set(u"acc_tray2", u"off");
        device.model = model;
        runPaperSettingsPass(*table, &device);
        EXPECT_EQ(value(u"acc_tray2"), u"on");
    }
}

}  // namespace
