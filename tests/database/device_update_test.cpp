// What an update makes of a printer's items.
#include "database/device/device_update.h"

#include "device_fixture.h"
#include "support/described_items.h"

namespace {

constexpr char sysName[] = ".1.3.6.1.2.1.1.5.0";

// Gives each test an archive with three models and a device that has no answers until the test
// sets them. The usual order is create(), then equip() or single fields of the device, then
// update(), and value() to see the outcome. The host's values live as long as the test, so a
// second create() starts from what the first database stored.
class DeviceUpdateTest : public DeviceTest {
protected:
    DeviceUpdateTest() {
        // These items are in all three models, so what happens to them when the model changes
        // depends on the rules of the update and not on a missing item.
        const std::string user =
            pickOne("userauthentication", {"off", "on"}) +
            "<item name='driverencryptionkey' category='feature' type='string' default=''>"
            "<constraint><condition expression='userauthentication == off'/></constraint>"
            "<string min='0' max='32' chartype='printableascii'/></item>" +
            pickOne("duplex", {"off", "on"}) + pickOne("bidi_ipaddress_mode", {"auto", "manual"}) +
            text("bidi_ipaddress") + pickOne("enable_snmpv3", {"off", "on"}) +
            text("snmpv3_authentication_account");
        // Just the two MORVA models have these. The codes 2 and 21 are what the device has to
        // report for acc_tray2 and finisher to be switched on.
        const std::string installed =
            option("acc_tray2", "on", "2") + option("finisher", "staple", "21") +
            pickOne("memory", {"256mb", "512mb"}, "option") +
            pickOne("postscript_type", {"emulationpostscript", "adobepostscript"}, "option") +
            pickOne("standardpages_mediatype", {"plain", "+custom1", "+custom2"}) +
            pickOne("papersettings_inputtray", {"tray1", "tray2"}) +
            pickOne("papersettings_papersize", {"unspecified", "a4", "a5"});
        // The two trays list their values in opposite order, so the result "onoff" can't come from
        // taking the same position in both.
        const std::string generic =
            pickOne("geneinneritem_modelcolortype", {"monochrome", "color"}) +
            pickOne("geneinneritem_maxpapersize", {"a4", "a3"}) +
            pickOne("geneinneritem_inputtray_tray1", {"off", "on"}) +
            pickOne("geneinneritem_inputtray_tray2", {"on", "off"});
        writeArchive(driverArchive,
                     {{u"innerdata.psd", shared},
                      {u"actiondata.psd", toBytes("<actionpsd><item name='finisher'><chain "
                                                  "trigger='off' target='duplex' value='off'/>"
                                                  "</item></actionpsd>")},
                      {u"models.psd",
                       toBytes("<psd version='1.2'>" + model("MORVA Sample", user + installed) +
                               model("MORVA Large", user + installed) +
                               model("Generic Model", user + generic) + "</psd>")}});
    }

    static std::string model(const std::string& name, const std::string& items) {
        return "<model id='" + name + "'>" + items + "</model>";
    }
    static std::string text(const std::string& name) {
        return "<item name='" + name + "' category='feature' type='string' default=''>" +
               "<string min='0' max='32' chartype='printableascii'/></item>";
    }
    // An installable option with the same code for both kinds of numbers.
    static std::string option(const std::string& name, const std::string& value,
                              const std::string& code) {
        // The name of the default, off, has no code, so no answer of a device can select it by
        // number.
        return "<item name='" + name + "' category='option' type='pickone' default='off'>" +
               "<pickone name='off'/><pickone name='" + value + "'><option id='" + code +
               "'/><localoption id='" + code + "'/></pickone></item>";
    }

    void create(const std::u16string& modelName) {
        const CDB_DataAccess_S data = host.dataAccess();
        CDB_PrinterInfoAccess_S printer{};
        // Every text asked for is the same literal, which is why freeText has nothing to release.
        printer.printerText2 = [](void*) { return const_cast<WCHAR*>(u"Office"); };
        printer.freeText = [](WCHAR*) {};
        database = CapsDatabase::create(modelName, DataAccessAdapter(&data),
                                        PrinterInfoAccessor(&printer), false, nullptr);
        ASSERT_TRUE(database);
    }

    // With true the device is asked. The tests that pass false expect results that depend on the
    // items alone.
    DWORD update() { return updateFromDevice(*database, true); }
    // A missing item yields a visible text instead of an empty one, so it shows up in the joined
    // strings that the tests compare.
    std::u16string value(std::u16string_view item) {
        return database->currentValue(item).value_or(u"(none)");
    }
    void set(std::u16string_view item, std::u16string_view to) {
        EXPECT_TRUE(database->setItemCurrentValue(item, to, false));
    }
    // A snapshot by name, for comparing the whole database before and after an update.
    std::map<std::u16string, std::u16string> allValues() {
        std::map<std::u16string, std::u16string> values;
        for (const auto& item : database->items())
            values[item->name()] = item->currentValue();
        return values;
    }

    // A printer that answers everything over its bidirectional port.
    void equip(const std::u16string& modelName) {
        device.hasBidiPort = true;
        device.modelName = modelName;
        // The answers fit the items of the constructor: question 2 brings the codes of acc_tray2
        // and finisher, and question 11 brings 524288, which is 512 times 1024 and so becomes
        // 512mb.
        device.numbers = {{1, {3, 4}}, {20, {8, 12}},  {21, {1, 1}}, {23, {0, 0}}, {2, {2, 21}},
                          {3, {2}},    {11, {524288}}, {80, {101}},  {81, {1}},    {83, {106}},
                          {310, {0}},  {311, {}},      {312, {}},    {320, {}}};
        device.texts = {{82, {"Blau"}}};
    }

    std::unique_ptr<CapsDatabase> database;
};

TEST_F(DeviceUpdateTest, writesWhatTheDeviceHasIntoTheItems) {
    create(u"MORVA Sample");
    equip(u"MORVA Sample");
    // The result tells how the model came out: 0 when it stays, 1 when another one was found, 2
    // when the generic model has to serve. 5 and 6 mean that nothing was learnt from the device.
    EXPECT_EQ(update(), 0u);
    EXPECT_EQ(value(u"acc_tray2") + value(u"finisher") + value(u"memory"), u"onstaple512mb");
    EXPECT_EQ(value(u"postscript_type"), u"adobepostscript");
    EXPECT_EQ(value(u"papersettings_list"), u"tray1:a4;tray2:a5;");
    EXPECT_EQ(database->displayString(u"standardpages_mediatype", u"+custom2"), u"Blau");

    // They stay when what the user chose is forgotten.
    set(u"duplex", u"on");
    // The values from the device must count as opened values, or finisher would fall back to off
    // along with duplex.
    database->restoreOpenedValues();
    EXPECT_EQ(value(u"finisher") + value(u"duplex"), u"stapleoff");
    // The names are there again for the next database.
    create(u"MORVA Sample");
    // No update has run on this database, so the name can only come from what the first one left
    // with the host.
    EXPECT_EQ(database->displayString(u"standardpages_mediatype", u"+custom2"), u"Blau");
}

// A change of model happens inside the same database object. Settings about the user go along, and
// those about the printer's abilities start again from the new model's defaults.
TEST_F(DeviceUpdateTest, anotherModelTakesTheUsersSettingsOver) {
    create(u"MORVA Sample");
    set(u"userauthentication", u"on");
    set(u"driverencryptionkey", u"key");
    set(u"duplex", u"on");
    equip(u"MORVA Large");
    EXPECT_EQ(update(), 1u);
    EXPECT_EQ(database->modelName(), u"MORVA Large");
    EXPECT_EQ(value(u"finisher"), u"staple");
    // The key has a constraint for the case that userauthentication is off, so both have to be
    // taken over for it to keep its value.
    EXPECT_EQ(value(u"userauthentication") + value(u"driverencryptionkey"), u"onkey");
    // Belongs to the model.
    EXPECT_EQ(value(u"duplex"), u"off");
    // A model found through the device doesn't count as one chosen by the user, so later updates
    // may change it again.
    EXPECT_EQ(value(u"modelselection"), u"auto");
}

TEST_F(DeviceUpdateTest, theGenericModelServesWhatNobodyKnowsUntilItIsKnown) {
    create(u"Generic Model");
    equip(u"Something Else");
    device.hasManagement = true;
    device.textObjects[sysName] = "Something Else";
    // The sides are in micrometres: 297000 by 420000 is 297 by 420 mm, which is A3.
    device.numberObjects = {{".1.3.6.1.2.1.43.10.2.1.6.1.1", 4},
                            {".1.3.6.1.2.1.43.13.4.1.3.1.1", 4},
                            {".1.3.6.1.2.1.43.13.4.1.5.1.1", 297000},
                            {".1.3.6.1.2.1.43.13.4.1.6.1.1", 420000}};
    // equip() answered 3 and 4 here. With the 3 alone, tray1 is on and tray2 is off.
    device.numbers[1] = {3};
    EXPECT_EQ(update(), 2u);
    EXPECT_EQ(database->modelName(), u"Generic Model");
    EXPECT_EQ(value(u"geneinneritem_modelcolortype") + value(u"geneinneritem_maxpapersize"),
              u"colora3");
    EXPECT_EQ(value(u"geneinneritem_inputtray_tray1") + value(u"geneinneritem_inputtray_tray2"),
              u"onoff");
    // The next update finds its way back.
    equip(u"MORVA Sample");
    // The management side still says "Something Else", so the name from the port is enough to
    // leave the generic model.
    EXPECT_EQ(update(), 1u);
    EXPECT_EQ(database->modelName(), u"MORVA Sample");
}

TEST_F(DeviceUpdateTest, aDeviceIsKnownByItsDescriptionWhateverItIsCalled) {
    constexpr char hrDeviceDescr[] = ".1.3.6.1.2.1.25.3.2.1.3.1";
    constexpr char sysDescr[] = ".1.3.6.1.2.1.1.1.0";
    // A description counts when it begins with a model's name and the name ends there or at a
    // space. "MORVA Large 1.03" passes, but "MORVA Largest" goes on within the word and "Next to
    // MORVA Large" begins with something else. The generic model is never found this way, although
    // it is in the archive.
    const struct {
        const char *name, *device, *system;
        std::u16string_view model;
    } cases[] = {
        {"MORVA Large", "", "", u"MORVA Large"},
        {"Floor 3", "MORVA Large", "", u"MORVA Large"},
        {"Floor 3", "Printer", "MORVA Large 1.03 / network board", u"MORVA Large"},
        {"Next to MORVA Large", "", "MORVA Largest", u"MORVA Sample"},
        {"Something Else", "Printer with auto feeder", "Generic Model", u"MORVA Sample"},
    };
    device.hasManagement = true;
    for (const auto& one : cases) {
        // Without this, a case would open with the values that the case before it stored.
        host.values.clear();
        create(u"MORVA Sample");
        set(u"finisher", u"staple");
        device.textObjects = {
            {sysName, one.name}, {hrDeviceDescr, one.device}, {sysDescr, one.system}};
        const bool isKept = one.model == u"MORVA Sample";
        EXPECT_EQ(update(), isKept ? 0u : 1u) << one.name;
        EXPECT_EQ(database->modelName(), one.model) << one.name;
        // The staple set above survives only while the model stays; a new model begins with off.
        EXPECT_EQ(value(u"finisher"), isKept ? u"staple" : u"off") << one.name;
    }
}

TEST_F(DeviceUpdateTest, theUsersChoiceOfAModelCountsMoreThanTheDevice) {
    create(u"MORVA Sample");
    set(u"modelselection", u"MORVA Large");
    // The device isn't asked, so the item alone brings about the change.
    EXPECT_EQ(updateFromDevice(*database, false), 1u);
    EXPECT_EQ(database->modelName() + value(u"modelselection"), u"MORVA LargeMORVA Large");
    equip(u"MORVA Sample");
    // The device is another model than the chosen one, so the choice stands and the result is 0
    // instead of 1.
    EXPECT_EQ(update(), 0u);
    // It isn't that printer's answers that this model needs.
    EXPECT_EQ(value(u"finisher"), u"off");
}

TEST_F(DeviceUpdateTest, changesNothingWhenNobodyAnswers) {
    create(u"MORVA Sample");
    set(u"duplex", u"on");
    // Drops what create() and set() stored, so that anything found at the end was put there by the
    // update.
    host.values.clear();
    const auto before = allValues();
    // 6 is for no way to reach a device at all; 5, below, is for a port that exists but reports a
    // bad state.
    EXPECT_EQ(update(), 6u);
    device.hasBidiPort = true;
    device.portState = 9;
    EXPECT_EQ(update(), 5u);
    EXPECT_EQ(allValues(), before);
    // MemoryHost adds an entry even when an unknown name is merely read, so this also proves that
    // the failed updates didn't look there for anything.
    EXPECT_TRUE(host.values.empty());
    // The port is still in its bad state, which doesn't matter when nobody is asked.
    EXPECT_EQ(updateFromDevice(*database, false), 0u);
}

TEST_F(DeviceUpdateTest, keepsWhatADyingDeviceDidNotTell) {
    // Whatever the answer after which the device falls silent, an item has its old value or the
    // device's.
    create(u"MORVA Sample");
    set(u"memory", u"512mb");
    set(u"papersettings_list", u"tray1:a5;");
    const auto before = allValues();
    equip(u"MORVA Sample");
    // 262144 is 256 times 1024, so a full update turns the 512mb set above into 256mb. With
    // equip()'s own number, old and new would be the same and the check would prove nothing.
    device.numbers[11] = {262144};
    update();
    const auto complete = allValues();
    // Taken after exactly one full update, this is the number of places where the device can fall
    // silent.
    const int questions = device.questions;
    ASSERT_NE(before, complete);
    // Starts at 1 because a device that gives no answer at all is a failed update, and stops
    // before the full count because that run is the complete one.
    for (int answers = 1; answers < questions; ++answers) {
        // Each round has to begin with the same values as the first, or an earlier round's partial
        // result would pass for an old value.
        host.values.clear();
        create(u"MORVA Sample");
        set(u"memory", u"512mb");
        set(u"papersettings_list", u"tray1:a5;");
        device.answersLeft = answers;
        EXPECT_EQ(update(), 0u);
        // Each item is judged by itself: some may be new while others are still old, but no value
        // may be a mixture or a default that neither snapshot has.
        for (const auto& [name, now] : allValues()) {
            // The list also loses and gains rows with the trays.
            if (name != u"papersettings_list")
                EXPECT_TRUE(now == before.at(name) || now == complete.at(name)) << answers;
            else
                EXPECT_TRUE(now.starts_with(u"tray1:a5;") || now == complete.at(name)) << answers;
        }
    }
}

TEST_F(DeviceUpdateTest, asksAtTheAddressAndAsTheUserThatTheItemsTell) {
    create(u"MORVA Sample");
    device.hasManagement = true;
    device.textObjects[sysName] = "MORVA Sample";
    update();
    // Without a port or any settings, the address is the fixture's and the community is the usual
    // "public".
    EXPECT_EQ(device.askedAddress + " " + device.community, "127.0.0.1 public");
    set(u"bidi_ipaddress_mode", u"manual");
    set(u"bidi_ipaddress", u"127.0.0.9:1161");
    set(u"enable_snmpv3", u"on");
    set(u"snmpv3_authentication_account", u"reader");
    // Behind the printer's port stands another one.
    equip(u"MORVA Large");
    // The port answers as MORVA Large, and the result would be 1 if it were asked. The address
    // entered by hand takes precedence, and there MORVA Sample answers.
    EXPECT_EQ(update(), 0u);
    EXPECT_EQ(device.askedAddress + " " + device.userName, "127.0.0.9:1161 reader");
    EXPECT_EQ(device.securityMode, securityByUser);
}

TEST_F(DeviceUpdateTest, aConnectionTestOnlyTellsWhoAnswers) {
    const DWORD secondType = 2;
    const auto* bytes = reinterpret_cast<const BYTE*>(&secondType);
    // The host keeps raw bytes, so the number is stored as the memory of a DWORD. It has to be
    // there before create() opens the database.
    host.values[u"common_scope::DriverType"].assign(bytes, bytes + sizeof(secondType));
    create(u"MORVA Sample");
    set(u"connection_test", u"on");
    EXPECT_EQ(update(), 6u);
    device.hasManagement = true;
    device.textObjects[sysName] = "MORVA Large";
    // The result is the same as for a real change of model, but the database must keep its own.
    EXPECT_EQ(update(), 1u);
    EXPECT_EQ(database->modelName(), u"MORVA Sample");
}

}  // namespace
