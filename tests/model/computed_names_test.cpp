#include "model/computed_names.h"

#include <securitybaseapi.h>

#include <gmock/gmock.h>

#include "input/printer_info_accessor.h"
#include "model/platform_helpers.h"
#include "model/storage_item.h"
#include "platform/control.h"
#include "small_model.h"
#include "support/platform_test.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

struct ComputedNamesTest : PlatformTest {
    SmallModel model;

    WideStrings resolve(const std::u16string& name) {
        return resolveComputedItemNames(&model.table, name, nullptr);
    }
};

}  // namespace

TEST_F(ComputedNamesTest, followTheUsersAndTheSystemsLocale) {
    const struct {
        LCID locale;
        const char16_t *measure, *paper, *punch;
    } cases[] = {
        {0x0409, u"inch", u"letter", u"northamerica"},
        {0x0407, u"mm", u"a4", u"europe"},
        {0x0411, u"mm", u"a4", u"japan"},
        {0x040B, u"mm", u"a4", u"northeurope"},
        {0x0416, u"mm", u"a4", u"europe"},  // country code 55
    };
    for (const auto& c : cases) {
        platform::setUserLocale(c.locale);
        platform::setSystemLocale(c.locale);
        EXPECT_THAT(resolve(u"@measure:mm,inch"), ElementsAre(c.measure));
        EXPECT_THAT(resolve(u"@paperlocale:a4,letter"), ElementsAre(c.paper));
        EXPECT_THAT(resolve(u"@punchlocale"), ElementsAre(c.punch));
    }
    EXPECT_THAT(resolve(u"@paperlocale"), ElementsAre(u""));
    EXPECT_THAT(resolve(u"x@measure:a,b"), ElementsAre(u"x@measure:a,b"));
}

TEST_F(ComputedNamesTest, followTheSettings) {
    model.pickOne(u"slipsheet", {u"off", u"on"});
    model.pickOne(u"standardpages_inputtray", {u"autotrayselect", u"tray1", u"tray2"});
    model.pickOne(u"frontcover", {u"on"});
    model.pickOne(u"chapterpages", {u"on"});
    model.pickOne(u"documentsize", {u"a4", u"custompapersize3"});
    model.add(std::make_unique<StorageItem>(u"chapterpages_setting", u"feature",
                                            u"a:b:tray1;c:d:tray2;"));
    EXPECT_THAT(resolve(u"@chapterpages_inputtray"), ElementsAre(u"tray1", u"tray2"));
    EXPECT_THAT(resolve(u"@documentbodyinputtray_exceptauto"), ElementsAre(u"tray1", u"tray2"));
    EXPECT_THAT(resolve(u"@refitem:documentsize"), ElementsAre(u"a4"));
    EXPECT_THAT(resolve(u"@documentsize_custompapersize"), ElementsAre(u"custompapersize"));
    EXPECT_THAT(expandComputedItemNames(model.table, u"@all_inputtray"),
                ElementsAre(u"standardpages_inputtray", u"frontcover_inputtray",
                            u"@chapterpages_inputtray"));

    model.table.find(u"slipsheet")->setCurrentValue(u"on", SetNow);
    model.table.find(u"documentsize")->setCurrentValue(u"custompapersize3", SetDeferred);
    EXPECT_THAT(resolve(u"@documentbodyinputtray_exceptauto"), IsEmpty());
    EXPECT_THAT(resolve(u"@documentsize_custompapersize"), ElementsAre(u"custompapersize3"));
    EXPECT_THAT(expandComputedItemNames(model.table, u"@documentbody_mediatype"),
                ElementsAre(u"transparency_mediatype", u"slipsheet_mediatype"));
}

TEST_F(ComputedNamesTest, aConditionOnThemTellsWhatItFound) {
    PickOneItem& paper = model.pickOne(u"papersize", {u"tray1"});
    paper.findOption(u"tray1")->setDisplayText(u"a4");
    ItemReference condition = model.condition(u"@base_pickoneelement:papersize,tray1 == a4");
    ASSERT_TRUE(condition.evaluate());
    EXPECT_EQ(condition.resolvedInfo().itemName, u"papersize_tray1");
    EXPECT_EQ(condition.resolvedInfo().value, u"papersize_a4");

    model.add(
        std::make_unique<StorageItem>(u"chapterpages_setting", u"feature", u"a:b:t1;c:d:t2;"));
    model.pickOne(u"chapterpages", {u"on"});
    ItemReference tray = model.condition(u"@all_inputtray == t2");
    ASSERT_TRUE(tray.evaluate());
    EXPECT_EQ(tray.resolvedInfo().itemName, u"chapterpages_inputtray");
}

TEST_F(ComputedNamesTest, nameTheUser) {
    platform::setProcessUser(u"anna", u"OFFICE");
    const PrinterInfoAccessor user(nullptr, u"anna");
    EXPECT_THAT(resolveComputedItemNames(nullptr, u"@loginname:guest", &user),
                ElementsAre(u"anna", u"guest"));
    EXPECT_THAT(resolveComputedItemNames(nullptr, u"@loginname", &user),
                ElementsAre(u"anna", u"unknown"));
    EXPECT_THAT(resolve(u"@loginname"), IsEmpty());
    EXPECT_THAT(resolve(u"@domainname"), ElementsAre(u"OFFICE"));
    EXPECT_EQ(StorageItem(u"user", u"attribute", u"@loginname", &user).currentValue(), u"anna");
    EXPECT_EQ(StorageItem(u"user", u"attribute", u"@loginname").currentValue(), u"");
}

TEST_F(ComputedNamesTest, theDomainIsReadWithoutGivingUpTheClient) {
    platform::setProcessUser(u"system", u"MACHINE");
    platform::setThreadUser(u"client");
    getUserDomainName();
    WCHAR name[64];
    DWORD size = 64;
    ASSERT_TRUE(GetUserNameW(name, &size));
    EXPECT_EQ(std::u16string(name), u"client");
    platform::setThreadUser(u"");
}
