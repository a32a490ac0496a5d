// What an administrator decides, as the hosts of the capabilities database see it.
#include <winreg.h>

#include <gmock/gmock.h>
#include <platform/control.h>

#include "capabilities_fixture.h"
#include "foundation/storage/registry.h"

using testing::ElementsAre;

namespace {

const std::u16string policyKey = u"Software\\Policies\\Morva\\MORVA_DRV";
// Read in place of policyKey once gpoemulation is set there, as TheOutsidePoliciesReplaceTheOwn
// shows.
const std::u16string outsideKey = u"Software\\Policies\\Example\\Printing";

// The customisation file and the policies take effect when a database is opened, so a test writes
// them first and then calls customise() or open().
class Customisation : public CapabilitiesDatabase {
protected:
    void customise(std::string_view sections) {
        std::string file = "<rcf version='1.0'>";
        file.append(sections).append("</rcf>");
        // assign replaces the file of an earlier call, and the bytes are stored without a closing
        // zero.
        host.values[u"UI_Customize"].assign(file.begin(), file.end());
        open(u"MORVA M 4520MF");
    }

    // Without this, policies in the registry change nothing; GroupPoliciesOverrideTheFile checks
    // that first.
    void switchPoliciesOn() {
        host.values[u"common_scope::DriverType"] = {2, 0, 0, 0};
        writeRegistryDword(HKEY_CURRENT_USER, policyKey, u"Settings", 1);
    }
    // A policy is two values of the same name: what to set under Settings, and how firmly under
    // CustomType. An empty type locks just as "lock" does, while "default" gives a preset.
    void addPolicy(const WCHAR* item, const WCHAR* value, const WCHAR* type) {
        writeRegistryString(HKEY_CURRENT_USER, policyKey + u"\\Settings", item, value);
        writeRegistryString(HKEY_CURRENT_USER, policyKey + u"\\CustomType", item, type);
    }

    bool isCustomised() { return value(u"customize_enable") == u"on"; }
    void reset(const WCHAR* item) { CALL(CDB_ResetItemCurrentValue)(database, item); }

    // "locked", "preset", or neither.
    std::u16string stateOf(const WCHAR* item, const WCHAR* wanted, const WCHAR* other) {
        // Any value but the wanted one counts as free, so wanted should differ from what the model
        // starts with.
        if (value(item) != wanted)
            return u"free";
        // This really changes a preset item, so its value is other afterwards. That must be a
        // valid option: a refusal for another reason would look like a lock.
        return set(item, other) ? u"preset" : u"locked";
    }
};

}  // namespace

TEST_F(Customisation, NobodyLeavesALock) {
    // duplex is named twice and the first entry holds. A list of options leaves a choice:
    // imageprocessing may be highquality or best, and starts with the first of them.
    customise(R"(<featurelock>
        <item name="duplex" fixvalue="shortedgetoporleft"/>
        <item name="duplex" fixvalue="off"/>
        <item name="imageprocessing"><pickone name="highquality"/><pickone name="best"/><pickone name="none"/></item>
        <item name="username" fixvalue="@loginname"/>
        <item name="graphicsmode" fixvalue="no such option"/>
        <item name="copies" fixvalue="2"/>
        <item name="userid"/>
        <item name="nothing" fixvalue="1"/></featurelock>)");
    EXPECT_TRUE(isCustomised());
    // A deferred change must not get round a lock either, so both modes are tried.
    for (DWORD mode : {0, 1}) {
        EXPECT_FALSE(set(u"duplex", u"off", mode));
        EXPECT_FALSE(set(u"username", u"me", mode));
        EXPECT_FALSE(set(u"imageprocessing", u"standard", mode));
    }
    // The calls for several items report nothing, so the values below have to show that the locks
    // held.
    CALL(CDB_SetMultiItemCurrentValue)(database, uR"({"duplex": "off", "username": "me"})");
    CALL(CDB_ResetMultiItemCurrentValue)(database, uR"(["duplex", "username", "imageprocessing"])");
    EXPECT_EQ(value(u"duplex"), u"shortedgetoporleft");
    // "@loginname" stands for the user name that create() passes, which is tester.
    EXPECT_EQ(value(u"username"), u"tester");
    EXPECT_EQ(value(u"imageprocessing"), u"highquality");
    EXPECT_TRUE(set(u"imageprocessing", u"best"));
    EXPECT_THAT(ruledOut(u"imageprocessing"), ElementsAre(u"standard"));

    // What can't be locked to its value stays free.
    EXPECT_TRUE(set(u"graphicsmode", u"raster") && set(u"copies", u"3"));
    EXPECT_TRUE(set(u"userid", u"me", 1));
}

TEST_F(Customisation, PresetsAreWhereTheUserBegins) {
    customise(R"(<devicesettings independent="yes">
            <item name="duplex" value="shortedgetoporleft"/><item name="copies" value="3"/>
            <item name="printqualitypreset" hidden="yes"/></devicesettings>
        <devicesettings independent="no" drivername="Other"><item name="copies" value="4"/></devicesettings>
        <devicesettings><item name="copies" value="5"/></devicesettings>)");
    // The first block gives 3. The second is for another driver, and the third comes too late to
    // replace it with 5.
    EXPECT_EQ(value(u"copies"), u"3");
    EXPECT_TRUE(set(u"duplex", u"off"));
    reset(u"duplex");
    // A reset goes back to the preset, not to the model's own default.
    EXPECT_EQ(value(u"duplex"), u"shortedgetoporleft");
    CDB_Item_S* item = CALL(CDB_GetItem)(database, u"printqualitypreset");
    EXPECT_TRUE(item->hidden);
    CALL(CDB_ReleaseList)(item);

    // The file is still in the host, so open() is enough to apply it under the new access mode.
    // The same preset can't be changed now.
    accessMode = 2;
    open(u"MORVA M 4520MF");
    EXPECT_FALSE(set(u"duplex", u"off"));
}

TEST_F(Customisation, AModelLearnsNewLimitsAndFacts) {
    customise(R"(<customer id="Office 7"/><updatewithbidi timing="devprop" value="off"/>
        <updatewithbidi timing="start" value="on"/><updatewithbidi value="on"/>
        <modifyitem>
          <item name="usercode"><string max="3x" chartype="alphabet"/><string max="8"/></item>
          <item name="duplex"><pickone name="longedgeleftortop"><datavalue id="0" value="77"/></pickone></item>
          <item name="graphicsmode"><pickone name="vector"><datavalue id=" 0" value="77"/></pickone></item>
        </modifyitem>)");
    EXPECT_EQ(value(u"customerid"), u"Office 7");
    EXPECT_EQ(value(u"updatewithbidi_devprop") + value(u"updatewithbidi_start"), u"offon");
    // The file decides this item; a host can read it but not set it.
    EXPECT_FALSE(set(u"updatewithbidi_devprop", u"on"));
    // "3x" counts as 3 and the later maximum of 8 doesn't loosen it, so abcd is too long. 12 is
    // short enough but has no letters.
    EXPECT_FALSE(set(u"usercode", u"abcd") || set(u"usercode", u"12"));
    EXPECT_TRUE(set(u"usercode", u"abc"));
    // The id must match exactly: "0" reaches the data value and gives 77, while " 0" with its
    // space matches nothing and graphicsmode keeps 0.
    for (const auto& [name, expected] : {std::pair{u"duplex", u"77"}, {u"graphicsmode", u"0"}}) {
        CDB_DataItem_S* data = CALL(CDB_GetDataItemList)(database, name);
        EXPECT_EQ(data->value, std::u16string(expected));
        CALL(CDB_ReleaseList)(data);
    }
}

TEST_F(Customisation, NothingHappensWithoutAReadableFile) {
    open(u"MORVA M 4520MF");
    EXPECT_FALSE(isCustomised());
    // An empty file, one whose root isn't closed and one with the wrong root. The last two carry a
    // customer entry, so a reader that took them anyway would be noticed.
    for (const char* file : {"", "<rcf version='1.0'><customer id='1'/>",
                             "<modification version='1.0'><customer id='1'/></modification>"}) {
        const std::string_view text = file;
        host.values[u"UI_Customize"].assign(text.begin(), text.end());
        open(u"MORVA M 4520MF");
        EXPECT_FALSE(isCustomised()) << file;
    }
}

TEST_F(Customisation, HalfLocksDependOnTheAccess) {
    switchPoliciesOn();
    addPolicy(u"imageprocessing", u"best", u"halflock");
    // Both half locks hold for access mode 0 on system version 10. Elsewhere they differ: the
    // file's entry drops out altogether, while the policy still sets its value but lets the user
    // change it.
    for (const auto& [mode, major, file, policy] : {std::tuple{0, 10, u"locked", u"locked"},
                                                    {1, 10, u"free", u"preset"},
                                                    {2, 10, u"free", u"preset"},
                                                    {0, 5, u"free", u"preset"}}) {
        accessMode = mode;
        // Version and access mode have to be in place before customise() opens the database.
        platform::setSystemVersion(major, 0, 1);
        customise(R"(<featurelock>
            <item name="duplex" fixvalue="shortedgetoporleft" except="application"/></featurelock>)");
        EXPECT_EQ(stateOf(u"duplex", u"shortedgetoporleft", u"off"), file) << mode;
        EXPECT_EQ(stateOf(u"imageprocessing", u"best", u"standard"), policy) << mode;
    }
}

TEST_F(Customisation, GroupPoliciesOverrideTheFile) {
    const char* const file = R"(<featurelock>
        <item name="duplex" fixvalue="longedgeleftortop"/><item name="imageprocessing" fixvalue="best"/>
        <item name="graphicsmode" fixvalue="raster"/></featurelock>)";
    addPolicy(u"duplex", u"shortedgetoporleft", u"");
    addPolicy(u"imageprocessing", u"highquality", u"halflock");
    // With an empty value the policy locks what the file has chosen, here raster.
    addPolicy(u"graphicsmode", u"", u"lock");
    addPolicy(u"copies", u"2", u"default");
    // This value comes out as an empty text, and the item is locked to that.
    addPolicy(u"username", u"me@home", u"");
    writeRegistryString(HKEY_CURRENT_USER, policyKey + u"\\ModifyString", u"usercode::max", u"2");
    // The name has one part too many and is passed over. If it counted, the limit would be 1 and
    // "12" would be refused below.
    writeRegistryString(HKEY_CURRENT_USER, policyKey + u"\\ModifyString", u"usercode::max::x",
                        u"1");
    customise(file);
    // duplex comes from the file and copies from the model.
    EXPECT_EQ(value(u"duplex") + value(u"copies"), u"longedgeleftortop1") << "policies are off";

    switchPoliciesOn();
    // Opened again because the database before it was made without the policies.
    customise(file);
    EXPECT_EQ(stateOf(u"duplex", u"shortedgetoporleft", u"off"), u"locked");
    EXPECT_EQ(stateOf(u"imageprocessing", u"highquality", u"standard"), u"preset");
    EXPECT_EQ(stateOf(u"graphicsmode", u"raster", u"vector"), u"locked");
    EXPECT_EQ(stateOf(u"copies", u"2", u"1"), u"preset");
    EXPECT_EQ(stateOf(u"username", u"", u"me"), u"locked");
    EXPECT_TRUE(set(u"usercode", u"12"));
    EXPECT_FALSE(set(u"usercode", u"123"));
}

TEST_F(Customisation, TheOutsidePoliciesReplaceTheOwn) {
    switchPoliciesOn();
    addPolicy(u"copies", u"2", u"default");
    writeRegistryDword(HKEY_CURRENT_USER, policyKey, u"gpoemulation", 1);
    // The rows share one registry: DuplexDefault is overwritten from row to row and ends at 0, so
    // it no longer acts in the last two. 102 and 2 choose the same option, but 102 also locks it.
    const struct {
        const WCHAR* name;
        DWORD number;
        const WCHAR* item;
        const WCHAR* option;
        const WCHAR* state;
    } cases[] = {
        {u"DuplexDefault", 102, u"duplex", u"shortedgetoporleft", u"locked"},
        {u"DuplexDefault", 2, u"duplex", u"shortedgetoporleft", u"preset"},
        {u"DuplexDefault", 0, u"duplex", u"shortedgetoporleft", u"free"},
        {u"PrivatePrintDefault", 4, u"jobtype", u"lockedprint", u"free"},
        {u"EconomodeDefault", 1, u"tonersaving", u"on", u"preset"},
    };
    for (const auto& [name, number, item, option, state] : cases) {
        writeRegistryDword(HKEY_CURRENT_USER, outsideKey, name, number);
        open(u"MORVA M 4520MF");
        // The own policy asks for 2 copies. Seeing 1 shows that it is left out.
        EXPECT_EQ(value(u"copies"), u"1");
        // Where "free" is expected the value already differs, so stateOf returns before it tries
        // "off", which jobtype needn't know.
        EXPECT_EQ(stateOf(item, option, u"off"), state) << number;
    }
}

TEST_F(Customisation, PopupsAskBeforePrinting) {
    const char* const file = R"(
        <popupbeforeprint type="authentications"/><popupbeforeprint type="singlesignon"/>
        <popupbeforeprint type="jobtype"><item name="userid" defaultstring="loginname" store="yes"/>
            <item name="password" defaultstring="blank" store="maybe"/></popupbeforeprint>
        <popupbeforeprint type="billingcode" featurelock="enable" onetime="yes"/>
        <featurelock><item name="userid" fixvalue="me"/><item name="billingcode" fixvalue="7"/></featurelock>)";
    customise(file);
    EXPECT_EQ(
        value(u"popup_authentications") + value(u"popup_singlesignon") + value(u"popup_usercode"),
        u"onoffoff");
    // The attribute doesn't exist at all here, which is not the same as being "no".
    EXPECT_EQ(value(u"popup_singlesignon_onetime"), u"(null)");
    EXPECT_EQ(value(u"popup_billingcode_onetime") + value(u"popup_billingcode_store"), u"yesyes");
    // The display chosen for the password also holds for the document server's password, and
    // "maybe" is read as no.
    EXPECT_EQ(value(u"popup_password_display") + value(u"popup_documentserver_password_display") +
                  value(u"popup_password_store"),
              u"blankblankno");
    // The lock stands in the way of the login name.
    EXPECT_EQ(value(u"userid") + value(u"popup_userid_display"), u"medefault");
    CDB_Item_S* item = CALL(CDB_GetItem)(database, u"loginusername");
    EXPECT_FALSE(static_cast<CDB_StringInfo_S*>(item->kindData)->required);
    CALL(CDB_ReleaseList)(item);

    // printTime is passed when a database is created, so the same file is applied once more.
    printTime = TRUE;
    customise(file);
    // At print time the popup wins over the lock: userid is the login name tester and no longer
    // "me".
    EXPECT_EQ(value(u"userid") + value(u"popup_userid_display") + value(u"popup_userid_store"),
              u"testerloginnameyes");
    // billingcode has a popup as well, but its lock still holds.
    EXPECT_FALSE(set(u"billingcode", u"8"));
    item = CALL(CDB_GetItem)(database, u"loginusername");
    EXPECT_TRUE(static_cast<CDB_StringInfo_S*>(item->kindData)->required);
    CALL(CDB_ReleaseList)(item);
}
