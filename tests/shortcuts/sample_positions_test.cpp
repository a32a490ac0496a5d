/*
 * Compares the table of setting positions with the layout texts in the UI package. Names are read
 * in two steps: a sheet's layout yields its pages, and each page's layout yields the names on it,
 * for which the table must give that page. Both the texts and the table come from the same package
 * object.
 */
#include <gtest/gtest.h>

#include "coordinator/displays/ui_position_table.h"
#include "foundation/storage/ini_configuration.h"
#include "foundation/storage/read_only_storage.h"
#include "foundation/system/environment.h"
#include "foundation/text/text_conversion.h"

namespace {

// The explanations lead to each setting by the page on which it stands.
class SamplePositionsTest : public testing::Test {
protected:
    // The quoted names in a screen's description.
    WideStrings namesIn(const std::u16string& screen) {
        WideStrings names;
        for (const WCHAR* extension : {u".dil", u".dij"}) {
            std::vector<Bytes> texts;
            package_->readAllLayers(texts, u"gui/layout", screen + extension);
            for (const Bytes& bytes : texts) {
                const std::u16string text = utf8ToWide(std::string(bytes.begin(), bytes.end()));
                // In the text `a "page_x" b` the quote is found at 2, the name starts at 3 and
                // ends before 9, and the search goes on at 10, behind the closing quote.
                for (std::size_t start = 0; (start = text.find(u'"', start)) != text.npos;) {
                    const std::size_t end = text.find(u'"', ++start);
                    names.push_back(text.substr(start, end - start));
                    start = end + 1;
                }
            }
        }
        return names;
    }

    std::shared_ptr<LocalStorage::ReadOnly> package_ = LocalStorage::ReadOnly::create(
        getModuleFolder(nullptr) + u"lumbexui.cfz", {}, getCommonAppDataFolder() + u"\\", u"cfz");
    // Loaded from package_, which must therefore stay declared above it: members are initialised
    // in the order of declaration.
    UiPositionTable positions_ = UiPositionTable::load(*package_, {});
};

TEST_F(SamplePositionsTest, AreThoseOfTheScreens) {
    // Shared by both sheets, so a name that stands in both is compared only with its place in the
    // document properties, which come first.
    std::set<std::u16string> seen;
    for (const std::u16string sheet : {u"documentproperties", u"deviceproperties"}) {
        for (const std::u16string& page : namesIn(sheet)) {
            // Small printers have some settings on another page.
            if (!page.starts_with(u"page_") || page == u"page_more")
                continue;
            for (const std::u16string& name : namesIn(page)) {
                // Quoted names without a position are left out before they enter `seen`, whose
                // size thus counts only names that were compared.
                WideStrings position = positions_.featurePosition(name);
                // Of several places the first one counts.
                if (position.empty() || !seen.insert(name).second)
                    continue;
                // Positions in the document properties are {page, name}; those in the device
                // properties have the sheet in front, {deviceproperties, page, name}.
                WideStrings expected{page, name};
                if (sheet == u"deviceproperties")
                    expected.insert(expected.begin(), sheet);
                EXPECT_EQ(position, expected) << wideToUtf8(name);
            }
        }
    }
    // Keeps the test from passing when the layouts yield few names or none.
    EXPECT_GT(seen.size(), 100u);
}

}  // namespace
