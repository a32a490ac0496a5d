#include <gmock/gmock.h>

#include "coordinator/displays/balloon_coordinator.h"
#include "coordinator/displays/config_list_coordinator.h"
#include "coordinator/displays/config_list_output.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/local_storage.h"
#include "script/di/bound_action.h"
#include "support/fake_device.h"
#include "support/fake_meta_data.h"
#include "support/fake_wordings.h"
#include "support/platform_test.h"
#include "support/test_package.h"
#include "window/application.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ExplanationsTest : public PlatformTest {
protected:
    ~ExplanationsTest() override {
        application.reset();
        EXPECT_EQ(device.lent, 0);
    }

    std::shared_ptr<LocalStorage> openPackage(const std::vector<TestPackageEntry>& files) {
        return LocalStorage::create(u"Driver", u"printer", writeTestPackage("p.cfz", files), {},
                                    u"cfz");
    }

    FakeDevice device;
    FakeWordings wordings;
    FakeMetaData settings{&device, &wordings};
    std::shared_ptr<Application> application =
        Application::create(&settings, nullptr, nullptr, nullptr);
};

// Keeps the rows as "path|key|text".
class RowRecorder : public ConfigListOutput {
public:
    WideStrings rows;

    void clear() override { rows.clear(); }
    void add(const std::u16string& path, const std::u16string& key,
             const std::u16string& text) override {
        rows.push_back(path + u"|" + key + u"|" + text);
    }
    void finish() override {}
};

class SettingsListTest : public ExplanationsTest {
protected:
    WideStrings list(const std::string& entries, bool serialized = false) {
        const auto output = std::make_shared<RowRecorder>();
        const auto coordinator = ConfigListCoordinator::create(
            u"list", application, nullptr, &settings,
            openPackage({{"gui/config/list.json", entries}}), u"local:gui/config/list.json",
            serialized, WideStrings{u"code"});
        coordinator->setOutput(output);
        coordinator->initialize();
        const WideStrings rows = output->rows;
        coordinator->refresh();
        EXPECT_EQ(output->rows, rows);
        return rows;
    }
};

TEST_F(SettingsListTest, ShowsSettingsInWordsBelowTheirGroups) {
    device.addPickOne(u"duplex", {u"off", u"on"});
    device.addText(u"code", u"1234");
    device.addText(u"empty", u"");
    device.addNumber(u"width", u"-1234", -9999, 9999, 2);
    wordings.texts = {{u"duplex_detail", u"Both sides: choose"}, {u"duplex_off", u"No"}};
    const std::string entries = R"json(["duplex",
        {"item":"unknown","children":["duplex"]},
        {"item":"empty","noblank_only":true},
        {"item":"duplex","display_name":"more","conditions":["duplex == off"],
         "children":["width","code"]},
        {"item":"duplex","conditions":["duplex==on"]},
        {"item":"duplex","conditions":["exist(unknown)"]}])json";
    EXPECT_THAT(list(entries),
                ElementsAre(u"|list|list: ", u"/list|duplex|Both sides: ", u"/list/duplex|off|No",
                            u"/list|more|more: ", u"/list/more|off|No", u"/list/more|width|width: ",
                            u"/list/more/width|-1234|-12.34", u"/list/more|code|code: ",
                            u"/list/more/code|****|****"));
}

TEST_F(SettingsListTest, ShowsTablesByRowsInOneLineOrByOneColumn) {
    device.addPickOne(u"tray", {u"one", u"two", u"three"});
    device.addNumber(u"pages", u"1", 1, 99);
    device.addTable(u"chapters", u"pages:tray", u"10:two;2:one;30:two;");
    wordings.texts = {{u"tray_one", u"First"}, {u"tray_two", u"Second"}};
    const std::string plain = R"(["chapters"])";
    EXPECT_THAT(list(plain, true).back(),
                u"/list/chapters|value|pages: 10, tray: Second, pages: 2, tray: First, pages: 30, "
                u"tray: Second");
    EXPECT_THAT(list(plain),
                ElementsAre(u"|list|list: ", u"/list|chapters|chapters: ",
                            u"/list/chapters|10|pages: 10", u"/list/chapters/10|two|tray: Second",
                            u"/list/chapters|2|pages: 2", u"/list/chapters/2|one|tray: First",
                            u"/list/chapters|30|pages: 30", u"/list/chapters/30|two|tray: Second"));
    EXPECT_EQ(list(R"([{"item":"chapters","collected_by":"tray"}])").back(),
              u"/list/tray|value|First, Second");
    EXPECT_EQ(list(R"([{"item":"chapters","collected_by":"pages"}])").back(),
              u"/list/pages|value|2, 10, 30");
}

class BalloonTest : public ExplanationsTest {
protected:
    BalloonTest() {
        wordings.texts = {{u"balloon_reason", u"$item is limited:"},
                          {u"balloon_condition_equal", u"[$sbj] is $obj"},
                          {u"balloon_condition_notequal", u"[$sbj] is not $obj"},
                          {u"balloon_locked_item", u"It is locked."},
                          {u"balloon_locked_element", u"The choice is locked."},
                          {u"grp_layout", u"Layout: all"}};
        device.addPickOne(u"duplex", {u"off", u"on"});
        device.addPickOne(u"staple", {u"none", u"two"});
        device.addPickOne(u"paper", {u"a4", u"a5", u"b5"});
    }

    // What a click on the icon shows.
    WideStrings explain(const std::u16string& item, const std::u16string& option = {}) {
        int opened = 0;
        const auto count = std::make_shared<BoundAction>([&](const ActionArguments&) {
            ++opened;
            return true;
        });
        const auto balloon =
            option.empty()
                ? BalloonCoordinator::create(item, application, nullptr, &settings, storage, count,
                                             true, u"page_basic")
                : BalloonCoordinator::createForFeature(item, option, application, nullptr,
                                                       &settings, storage, count, u"page_basic");
        balloon->update();
        EXPECT_EQ(opened, 1);
        return getJsonStringArray(storage->tempDocument(), u".balloon_message");
    }

    std::shared_ptr<LocalStorage> storage = openPackage(
        {{"gui/uiposition/uiposition.json", R"({"common":"c.json","model":{"Model":"m.json"}})"},
         {"gui/uiposition/c.json",
          R"({"feature_position":{"duplex":["x"],"paper":["page_other","paper"]},
              "none_display_ui":["page_basic"]})"},
         {"gui/uiposition/m.json",
          R"({"feature_position":{"duplex":["page_basic","grp_layout","duplex"]}})"}});
};

TEST_F(BalloonTest, NamesTheSettingsThatAreTheReason) {
    const auto text = [](const WCHAR* literal) { return const_cast<WCHAR*>(literal); };
    CDB_Condition_S paper{0, nullptr, text(u"paper"), text(u"!="), text(u"a4"), 0};
    CDB_Condition_S duplex{0, &paper, text(u"duplex"), text(u"=="), text(u"on"), 0};
    CDB_Condition_S hidden{0, nullptr, text(u"x"), text(u"=="), text(u"on"), 1};
    CDB_ConstraintRule_S onlyHidden{0, nullptr, 1, &hidden, nullptr};
    CDB_ConstraintRule_S rule{0, &onlyHidden, 1, &duplex, nullptr};

    EXPECT_THAT(explain(u"staple"), IsEmpty());
    FakeDevice::Item& staple = device.items[u"staple"];
    staple.constrained = true;
    staple.locked = true;
    staple.constraints = &rule;
    application->invalidate();
    EXPECT_THAT(explain(u"staple"),
                ElementsAre(u"staple is limited:",
                            u"- [Layout]-[duplex] is not off  [page_other]-[paper] is not a4  ",
                            u"It is locked."));

    staple.constrained = staple.locked = false;
    staple.options[0].locked = true;
    staple.options[1].constrained = true;
    staple.options[1].constraints = {rule};
    application->invalidate();
    const WideStrings both = explain(u"staple");
    ASSERT_EQ(both.size(), 5u);
    EXPECT_EQ(both[1], u"The choice is locked.");
    EXPECT_EQ(both[2], u"");
    EXPECT_EQ(both[3], u"two is limited:");
    EXPECT_THAT(explain(u"staple", u"none"), ElementsAre(u"none is limited:", both[1]));

    wordings.texts[u"balloon_staple"] = u"Ask the office.";
    EXPECT_THAT(explain(u"staple"), ElementsAre(u"Ask the office.\n"));
}

}  // namespace
