// The capabilities database as a host sees it: a module that is loaded by name, its exports, and
// blocks that go back to the module that made them.
#include <fileapi.h>
#include <synchapi.h>

#include <gmock/gmock.h>

#include <atomic>
#include <cstring>
#include <thread>

#include "capabilities_fixture.h"
#include "foundation/files/zip_archive.h"
#include "support/test_package.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;

namespace {

// CALL uses what GetProcAddress returns without a look, so a missing name would end as a call
// through null. This list names such an export plainly.
const char* const exportNames[] = {"CDB_CreateObject",          "CDB_DoUpdateNow",
                                   "CDB_GetAttributeNameList",  "CDB_GetDataItemList",
                                   "CDB_GetDisplayString",      "CDB_GetExtendDLLFileNameList",
                                   "CDB_GetFeatureNameList",    "CDB_GetItem",
                                   "CDB_GetItemCurrentValue",   "CDB_GetItemStaticInfo",
                                   "CDB_GetModelName",          "CDB_GetModelState",
                                   "CDB_GetOptionNameList",     "CDB_ReleaseList",
                                   "CDB_ReleaseObject",         "CDB_ReleaseStream",
                                   "CDB_ResetItemCurrentValue", "CDB_ResetMultiItemCurrentValue",
                                   "CDB_SetItemCurrentValue",   "CDB_SetMultiItemCurrentValue",
                                   "CDB_UpdateExtPSZ",          "CDB_UpdateSSD"};

}  // namespace

TEST_F(CapabilitiesDatabase, HasAllExports) {
    for (const char* name : exportNames)
        EXPECT_TRUE(GetProcAddress(module, name)) << name;
}

TEST_F(CapabilitiesDatabase, ListsItemsByType) {
    EXPECT_EQ(take(CALL(CDB_GetModelName)(database)), u"MORVA Sample");
    EXPECT_THAT(take(CALL(CDB_GetFeatureNameList)(database)), Contains(u"duplex"));
    EXPECT_THAT(take(CALL(CDB_GetOptionNameList)(database)), ElementsAre(u"acc_tray2"));
    EXPECT_THAT(take(CALL(CDB_GetAttributeNameList)(database)), Contains(u"psdversion"));
    // An empty list comes back as null, so there is nothing to release here.
    EXPECT_FALSE(CALL(CDB_GetExtendDLLFileNameList)(database));
}

TEST_F(CapabilitiesDatabase, DescribesAnItem) {
    CDB_Item_S* item = CALL(CDB_GetItem)(database, u"copies");
    ASSERT_TRUE(item);
    EXPECT_EQ(std::memcmp(&item->tag, "ITEM", 4), 0);
    // The right side is a string so that the texts are compared; two plain pointers would be
    // compared as addresses.
    EXPECT_EQ(item->kind, std::u16string(u"range"));
    EXPECT_EQ(item->resetValue, std::u16string(u"1"));
    // kindData has no type of its own: kind says which struct it is, and "range" stands for
    // CDB_RangeInfo_S.
    EXPECT_EQ(static_cast<CDB_RangeInfo_S*>(item->kindData)->maximum, 999);
    // The block goes back to the module that made it, after the last read from it.
    CALL(CDB_ReleaseList)(item);

    CDB_ItemStaticInfo_S* info = CALL(CDB_GetItemStaticInfo)(database, u"duplex");
    ASSERT_TRUE(info && info->options && info->options->next && info->dataItems);
    EXPECT_EQ(info->options->next->name, std::u16string(u"longedgeleftortop"));
    CALL(CDB_ReleaseList)(info);

    set(u"duplex", u"longedgeleftortop");
    // The expected "1" belongs to the option set just before, so the list is asked for after the
    // change.
    CDB_DataItem_S* data = CALL(CDB_GetDataItemList)(database, u"duplex");
    ASSERT_TRUE(data);
    EXPECT_EQ(data->number, -1);
    EXPECT_EQ(data->value, std::u16string(u"1"));
    CALL(CDB_ReleaseList)(data);
}

TEST_F(CapabilitiesDatabase, KeepsItsRules) {
    EXPECT_THAT(ruledOut(u"standardpages_inputtray"), ElementsAre(u"tray2"));
    // tray2 is refused while acc_tray2 is off, taken once it is on, so the order of these calls
    // matters.
    EXPECT_FALSE(set(u"standardpages_inputtray", u"tray2"));
    EXPECT_TRUE(set(u"acc_tray2", u"on"));
    EXPECT_TRUE(set(u"standardpages_inputtray", u"tray2"));
    // Without the tray the pages need another.
    EXPECT_TRUE(set(u"acc_tray2", u"off"));
    // Nothing here sets the input tray: switching acc_tray2 off has itself moved it from tray2 to
    // tray1.
    EXPECT_EQ(value(u"standardpages_inputtray"), u"tray1");

    // The maximum is 999, so 1000 is one too many. It is refused and not cut down to 999: copies
    // stays at 1.
    EXPECT_FALSE(set(u"copies", u"1000"));
    EXPECT_EQ(value(u"copies"), u"1");
}

TEST_F(CapabilitiesDatabase, EvaluatesADeferredChangeBeforeTheNextAnswer) {
    EXPECT_TRUE(set(u"duplex", u"longedgeleftortop"));
    // Mode 1 takes the value at once and leaves the rules for later. The read of duplex that
    // follows already sees their effect: thick has turned it off.
    EXPECT_TRUE(set(u"standardpages_mediatype", u"thick", 1));
    EXPECT_EQ(value(u"duplex"), u"off");
    // With plain back in place the rule no longer applies, and duplex can be set again.
    CALL(CDB_ResetItemCurrentValue)(database, u"standardpages_mediatype");
    EXPECT_EQ(value(u"standardpages_mediatype"), u"plain");
    EXPECT_TRUE(set(u"duplex", u"longedgeleftortop"));
}

TEST_F(CapabilitiesDatabase, ChangesSeveralItemsAtOnce) {
    // One bad entry doesn't spoil the others: the number 5 and the unknown name are passed over,
    // so documentsize keeps a4 while copies and usercode change.
    CALL(CDB_SetMultiItemCurrentValue)
    (database, uR"({"copies": "7", "usercode": "ab1", "documentsize": 5, "unknown": "x"})");
    EXPECT_EQ(value(u"copies") + value(u"usercode") + value(u"documentsize"), u"7ab1a4");
    // The number and the unknown name are skipped. usercode isn't in the list and keeps ab1.
    CALL(CDB_ResetMultiItemCurrentValue)(database, uR"(["copies", 1, "unknown"])");
    EXPECT_EQ(value(u"copies") + value(u"usercode"), u"1ab1");
    // Neither this cut-off object nor the text after it can be parsed, and copies keeps its value.
    CALL(CDB_SetMultiItemCurrentValue)(database, u"{\"copies\": ");
    CALL(CDB_ResetMultiItemCurrentValue)(database, u"no list");
    EXPECT_EQ(value(u"copies"), u"1");
}

TEST_F(CapabilitiesDatabase, AnswersWhatWasAskedWrongly) {
    EXPECT_FALSE(create(u"No such model"));
    EXPECT_FALSE(create(nullptr));
    // The cast gives the list one element type, which a bare nullptr would prevent. "Duplex" is
    // there because names are matched by case: duplex exists.
    for (const WCHAR* name : {static_cast<const WCHAR*>(nullptr), u"", u"Duplex", u"unknown"}) {
        EXPECT_FALSE(CALL(CDB_GetItem)(database, name));
        EXPECT_FALSE(CALL(CDB_GetItemStaticInfo)(database, name));
        EXPECT_FALSE(CALL(CDB_GetDataItemList)(database, name));
        EXPECT_FALSE(CALL(CDB_GetItemCurrentValue)(database, name));
        EXPECT_FALSE(CALL(CDB_GetDisplayString)(database, name, nullptr));
        EXPECT_FALSE(set(name, u"x"));
        CALL(CDB_ResetItemCurrentValue)(database, name);
    }
    EXPECT_FALSE(set(u"duplex", nullptr));
    EXPECT_FALSE(CALL(CDB_GetModelName)(nullptr));
    EXPECT_FALSE(CALL(CDB_GetItem)(nullptr, u"duplex"));
    EXPECT_FALSE(CALL(CDB_GetItemCurrentValue)(nullptr, u"duplex"));
    EXPECT_FALSE(CALL(CDB_GetFeatureNameList)(nullptr));
    // These calls give the test nothing to compare; coming back from them is the check. The
    // fixture relies on it too, as it releases a null database in the first open().
    CALL(CDB_SetMultiItemCurrentValue)(nullptr, nullptr);
    CALL(CDB_ResetMultiItemCurrentValue)(nullptr, nullptr);
    CALL(CDB_ReleaseObject)(nullptr);
    CALL(CDB_ReleaseList)(nullptr);
    CALL(CDB_ReleaseStream)(nullptr);
    // The missing driver name is what fails here. A null archive with a driver name succeeds in
    // LearnsModelsAfterItsInstallation.
    EXPECT_FALSE(CALL(CDB_UpdateExtPSZ)(nullptr, nullptr));
    EXPECT_FALSE(CALL(CDB_UpdateSSD)(u"C:\\missing.psz", u"C:\\output.psz"));
}

TEST_F(CapabilitiesDatabase, ThrowsNothingAtItsHost) {
    open(u"MORVA M 4520MF");
    // "many" is taken although it is no number. chapterpages_setting then can't be worked out, and
    // its calls must answer null instead of letting an exception reach the host.
    EXPECT_TRUE(set(u"chapterpages_maxpage", u"many"));
    EXPECT_FALSE(CALL(CDB_GetItem)(database, u"chapterpages_setting"));
    EXPECT_FALSE(CALL(CDB_GetItemCurrentValue)(database, u"chapterpages_setting"));
    set(u"chapterpages", u"on");
    EXPECT_FALSE(set(u"chapterpages_setting", u"1:oneside:tray1;"));
    EXPECT_EQ(value(u"copies"), u"1");
}

TEST_F(CapabilitiesDatabase, AnswersOutliveTheDatabase) {
    WCHAR* text = CALL(CDB_GetItemCurrentValue)(database, u"duplex");
    CDB_Name_S* names = CALL(CDB_GetFeatureNameList)(database);
    // The text and the list were fetched before this and are read and released after it, so they
    // must not depend on the database object.
    CALL(CDB_ReleaseObject)(database);
    // TearDown releases this pointer again unless it is null.
    database = nullptr;
    EXPECT_EQ(take(text), u"off");
    EXPECT_THAT(take(names), Contains(u"duplex"));
}

TEST_F(CapabilitiesDatabase, TheStoredCopyAnswersLikeTheFirstLoad) {
    for (const WCHAR* model : {u"MORVA Sample", u"MORVA M 4520MF"}) {
        // SetUp has already opened a model with this host, so what it stored must go before a
        // first load can be seen.
        host.values.clear();
        open(model);
        // With nothing stored, the second open would be another first load and the comparison
        // would prove nothing.
        ASSERT_FALSE(host.values.empty());
        const auto first = describeItems();
        open(model);
        EXPECT_EQ(describeItems(), first);
    }
}

TEST_F(CapabilitiesDatabase, LearnsModelsAfterItsInstallation) {
    // The database asks for this name through printerText1; the archive below is added under the
    // same name.
    driverName = u"Sample Driver";
    EXPECT_FALSE(create(u"Later Model"));
    const std::u16string raw = writeTestPackage(
        "extraw.psz",
        {{"later.psd",
          "<psd version='1.2'><model id='Later Model'><item name='speed' category='feature' "
          "type='range' default='7'><range min='1' max='9'/></item></model></psd>"}});
    ASSERT_TRUE(CALL(CDB_UpdateExtPSZ)(raw.c_str(), driverName.c_str()));
    open(u"Later Model");
    EXPECT_EQ(value(u"speed"), u"7");

    // Without a raw archive the driver has no such models.
    EXPECT_TRUE(CALL(CDB_UpdateExtPSZ)(nullptr, driverName.c_str()));
    // The stored copy of the model could otherwise still open it.
    host.values.clear();
    EXPECT_FALSE(create(u"Later Model"));
}

// Other programs have the archive open much of the time.
TEST_F(CapabilitiesDatabase, ModelsThatComeLaterAreWhole) {
    open(u"MORVA P 3100");
    const WideStrings features = take(CALL(CDB_GetFeatureNameList)(database));
    Bytes bytes;
    ASSERT_TRUE(ZipArchive::openZipArchive(getModuleFolder(nullptr) + u"lumbexcd.psz")
                    ->readFile(u"p3100.psd", bytes));
    std::string description(bytes.begin(), bytes.end());
    const std::string name = "MORVA P 3100";
    // find gives the place of id=" and the 4 steps over those four characters, so just the name is
    // replaced.
    description.replace(description.find("id=\"" + name) + 4, name.size(), "MORVA Extra");
    const std::u16string raw = writeTestPackage("extraw.psz", {{"extra.psd", description}});
    driverName = u"Sample Driver";

    // The flag is declared before the threads that read it, so it outlives them.
    std::atomic<bool> done = false;
    std::vector<std::jthread> readers;
    for (int i = 0; i < 2; ++i)
        readers.emplace_back([&] {
            while (!done) {
                CALL(CDB_ReleaseObject)(create(u"MORVA Sample"));
                Sleep(5);
            }
        });
    // A failure must not leave the test here: the readers would go on with done still false, and
    // their destructors would wait for them without end.
    for (int i = 0; i < 8; ++i)
        EXPECT_TRUE(CALL(CDB_UpdateExtPSZ)(raw.c_str(), driverName.c_str()));
    done = true;
    // Clearing joins the threads, which end only after done is set.
    readers.clear();
    open(u"MORVA Extra");
    // A description that was cut short on the way would lack some of the features of the model it
    // was copied from.
    EXPECT_THAT(take(CALL(CDB_GetFeatureNameList)(database)), IsSupersetOf(features));
}

TEST_F(CapabilitiesDatabase, UpdatesItsArchives) {
    EXPECT_EQ(CALL(CDB_DoUpdateNow)(database, FALSE), 0u);
    const std::u16string archive = getModuleFolder(nullptr) + u"lumbexcd.psz";
    EXPECT_TRUE(CALL(CDB_UpdateSSD)(archive.c_str(), u"C:\\with_models.psz"));
    // For a missing file GetFileAttributesW returns a value with all bits set, the directory bit
    // included, so this one check also proves that the file exists.
    EXPECT_EQ(GetFileAttributesW(u"C:\\with_models.psz") & FILE_ATTRIBUTE_DIRECTORY, 0u);
}
