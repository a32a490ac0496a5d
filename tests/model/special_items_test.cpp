// The items that the driver adds to every model, and those that depend on its type.
#include <algorithm>

#include "described_model.h"
#include "platform/control.h"
#include "support/test_printer.h"

using testing::ElementsAre;

namespace {

// The mixed case and the empty entry are deliberate input: the item made from this text offers en,
// fr and ja, sorted, in small letters and without a gap.
const WCHAR* displayLanguages(void*, const WCHAR*) {
    return u"EN,ja,,fr";
}

WCHAR* officePrinter(void*) {
    // The caller gets a pointer to writable characters, so the array must outlive the call and
    // can't be a literal.
    static WCHAR name[] = u"Office";
    return name;
}

class SpecialItemsTest : public DescribedModelTest {
protected:
    void setNumber(const WCHAR* name, DWORD number) {
        // The host keeps values as bytes with the lowest first. Only that byte is filled, so
        // numbers up to 255 are possible.
        host.values[name] = {static_cast<BYTE>(number), 0, 0, 0};
    }
};

TEST_F(SpecialItemsTest, onlyTheSecondDriverTypeHasItsItems) {
    const char16_t* const names[] = {u"userdomainname_type",
                                     u"userdomainname",
                                     u"processname_support",
                                     u"headerfootersupport",
                                     u"unregisteredpreset_hidden",
                                     u"displaylanguage",
                                     u"connection_test"};
    for (DWORD type : {0, 1, 2}) {
        // The number has to be set before load, which builds the items.
        setNumber(u"common_scope::DriverType", type);
        load("");
        for (const char16_t* name : names)
            EXPECT_EQ(table->find(name) != nullptr, type == 2) << type;
        EXPECT_TRUE(table->find(u"os_architecture"));
    }
}

TEST_F(SpecialItemsTest, aDescriptionMayDeclareItemsOfTheDriverType) {
    setNumber(u"common_scope::DriverType", 2);
    printer.componentText = displayLanguages;
    load("");
    EXPECT_THAT(options(u"displaylanguage"), ElementsAre(u"system", u"en", u"fr", u"ja"));
    // An item in the description takes the place of the one that the driver would add. The count
    // below makes sure that there aren't two of the same name, which find alone wouldn't show.
    load(pickOne("displaylanguage", {"own"}));
    EXPECT_EQ(value(u"displaylanguage"), u"own");
    EXPECT_EQ(std::count_if(table->begin(), table->end(),
                            [](const auto& item) { return item->name() == u"displaylanguage"; }),
              1);
}

TEST_F(SpecialItemsTest, theDomainIsTheUsersUntilAnotherIsNamed) {
    setNumber(u"common_scope::DriverType", 2);
    platform::setProcessUser(u"tester", u"SALES-1");
    load("");
    EXPECT_EQ(value(u"userdomainname"), u"SALES-1");
    // The domain is fixed to that of the user until the type is userdefined. Only then does the
    // item accept another name.
    EXPECT_FALSE(set(u"userdomainname", u"other"));
    set(u"userdomainname_type", u"userdefined");
    EXPECT_TRUE(set(u"userdomainname", u"other.org"));
    // A name with a space is refused, and the one set before stays.
    EXPECT_FALSE(set(u"userdomainname", u"a b"));
    EXPECT_EQ(value(u"userdomainname"), u"other.org");
}

TEST_F(SpecialItemsTest, modelsAreChosenByNameAndKept) {
    coreModels = {{u"Generic Model", u"1.0"}, {u"A", u"1.2"}};
    load("");
    // The value auto comes first and the models follow in their own order, whereas the list of
    // core models is sorted.
    EXPECT_THAT(options(u"modelselection"), ElementsAre(u"auto", u"Generic Model", u"A", u"B"));
    EXPECT_THAT(options(u"core_modelselection"), ElementsAre(u"A", u"Generic Model"));
    EXPECT_FALSE(table->find(u"ext_modelselection"));
    EXPECT_TRUE(set(u"modelselection", u"B"));
    // B is the fourth option but has the data value 2, so the position in the list can't be used
    // in its place.
    EXPECT_EQ(table->find(u"modelselection")->dataValue(0), u"2");
    // A reset must not change the chosen model, unlike the value of a usual item.
    table->find(u"modelselection")->resetCurrentValue();
    EXPECT_EQ(value(u"modelselection"), u"B");
}

TEST_F(SpecialItemsTest, settingsLieWhereTheHostKeepsThem) {
    for (DWORD number : {0, 1, 2}) {
        setNumber(u"UserSettingRepository", number);
        load("");
        // Only the number 1 leads to the local file. Both 0 and 2 end at the current user.
        EXPECT_EQ(value(u"usersetting_repository"), number == 1 ? u"localfile" : u"currentuser");
    }
}

TEST_F(SpecialItemsTest, supportFollowsWhatIsInstalledAndNotTheUsersSettings) {
    // The percent sign marks where each case puts its text. It stands inside the element, so a
    // case can also close the item and open a second one of the same name.
    const std::string items = pickOne("unit", {"off", "on"}, "option") +
                              pickOne("media", {"thick", "plain"}) +
                              "<item name='duplex' category='feature' type='pickone' default='off'>"
                              "<pickone name='off'/>%</item>";
    // The support is off if off is the only option, or if a constraint fixes it there and depends
    // on the unit alone. The media starts at thick, so conditions on it do hold, yet a constraint
    // that contains one is left out of account, even together with a condition on the unit.
    const struct {
        const char* contents;
        const char16_t *withoutUnit, *withUnit;
    } cases[] = {
        {"", u"off", u"off"},
        {"<pickone name='on'/>", u"on", u"on"},
        {"<pickone name='on'/><constraint fixvalue='off'><condition expression='unit == "
         "off'/></constraint>",
         u"off", u"on"},
        {"<pickone name='on'/><constraint fixvalue='on'><condition expression='unit == "
         "off'/></constraint>",
         u"on", u"on"},
        {"<pickone name='on'/><constraint fixvalue='off'><condition expression='media == "
         "thick'/></constraint>",
         u"on", u"on"},
        {"<pickone name='on'/><constraint fixvalue='off'><condition expression='unit == off'/>"
         "<condition expression='media == thick'/></constraint>",
         u"on", u"on"},
        // Each constraint has its own conditions, also in the second element of a name.
        {"<pickone name='on'/></item><item name='duplex'><constraint fixvalue='off'><condition "
         "expression='unit == off'/></constraint>",
         u"off", u"on"},
    };
    for (const auto& [contents, withoutUnit, withUnit] : cases) {
        // A copy, because replace changes the string and the next case needs the percent sign
        // again.
        std::string description = items;
        load(description.replace(description.find('%'), 1, contents));
        EXPECT_EQ(value(u"supportduplex"), withoutUnit) << contents;
        set(u"unit", u"on");
        EXPECT_EQ(value(u"supportduplex"), withUnit) << contents;
    }
    // These look at the model of the last case, which declares nothing about collating or
    // stapling: the first is taken as supported, the second isn't.
    EXPECT_EQ(value(u"supportcollate"), u"on");
    EXPECT_EQ(value(u"supportstaple"), u"off");
}

TEST_F(SpecialItemsTest, declaredAttributesDecideOnCollationAndEncryption) {
    load(pickOne("enablecollate", {"off"}) + fact("controllerplatformtype", "2") +
         pickOne("supportstaple", {"own"}));
    // Collation is off because enablecollate offers nothing but off. The platform type 2 brings
    // the encryption item, while the type 1, used if none is declared, does without it. A declared
    // supportstaple keeps its own value.
    EXPECT_EQ(value(u"supportcollate"), u"off");
    EXPECT_EQ(value(u"withencryption"), u"on");
    EXPECT_EQ(value(u"supportstaple"), u"own");
    load("");
    EXPECT_EQ(value(u"controllerplatformtype"), u"1");
    EXPECT_FALSE(table->find(u"withencryption"));
}

TEST_F(SpecialItemsTest, theWebPageButtonNeedsTheDevicesAddress) {
    load("");
    EXPECT_TRUE(table->find(u"btn_torvisk")->detail().constrained);

    // The printer leads to the port by its name, IP_1, and the port has the address. All of this
    // must be in place before load, which looks it up.
    addNetworkPort(u"", u"IP_1", u"fe80::1%12");
    addTestPrinter(u"Office", u"Sample Driver", u"", u"IP_1");
    printer.printerText2 = officePrinter;
    load("");
    EXPECT_FALSE(table->find(u"btn_torvisk")->detail().constrained);
    EXPECT_TRUE(set(u"torviskportname", u"elsewhere"));
    EXPECT_TRUE(set(u"btn_torvisk", u"pressed"));
    // Both calls report success but leave no trace: together the two items hold just the address,
    // without the zone that followed the percent sign.
    EXPECT_EQ(value(u"torviskportname") + value(u"btn_torvisk"), u"fe80::1");
}

}  // namespace
