#include <gtest/gtest.h>

#include "coordinator/ui_position_table.h"
#include "foundation/json/json_path.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/text/text_conversion.h"

namespace {

// The explanations lead to each setting by the screens on which it stands.
class SamplePositionsTest : public testing::Test {
protected:
    void check(const std::u16string& screen, WideStrings path) {
        path.push_back(screen);
        for (const Json::Value& control : layout(screen)["modules"]) {
            for (const std::u16string& inner :
                 getJsonStringArray(control, u".params.subscreen_names"))
                check(inner, path);
            const std::u16string name = getJsonString(control, u".name");
            // Of several places the first one counts.
            if (!getJsonString(control, u".type").ends_with(u"::Feature") ||
                !seen_.insert(name).second)
                continue;
            WideStrings expected = path;
            expected.push_back(name);
            EXPECT_EQ(positions_.featurePosition(name), expected) << wideToUtf8(name);
        }
    }
    WideStrings pagesOf(const std::u16string& sheet) {
        return getJsonStringArray(layout(sheet), u".params.page_names");
    }

private:
    Json::Value layout(const std::u16string& name) {
        const Json::Value* document = package_->getDocument(u"gui/layout", name + u".dij");
        return document ? *document : Json::Value();
    }

    std::shared_ptr<LocalStorage::ReadOnly> package_ =
        LocalStorage::ReadOnly::create(getModuleFolder(nullptr) + u"lumbexui.cfz", {}, {}, u"cfz");
    UiPositionTable positions_ = UiPositionTable::load(*package_, {});
    std::set<std::u16string> seen_;
};

TEST_F(SamplePositionsTest, AreThoseOfTheScreens) {
    for (const std::u16string& page : pagesOf(u"documentproperties"))
        check(page, {});
    for (const std::u16string& page : pagesOf(u"deviceproperties"))
        check(page, {u"deviceproperties"});
}

}  // namespace
