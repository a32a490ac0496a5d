#include "model/extension_merger.h"

#include <gmock/gmock.h>

#include "database/description_fixture.h"
#include "input/psd_reader.h"

using testing::ElementsAre;

namespace {

class ExtensionMerger : public testing::Test {
protected:
    bool merge(std::string_view piece) { return mergeExtensionPsd(toBytes(piece), *model); }

    WideStrings names(const std::u16string& path, std::u16string_view attribute = u"name") {
        WideStrings found;
        for (const XmlNodeRecord& element : model->select(path))
            found.push_back(element.attributeText(attribute));
        return found;
    }

    std::unique_ptr<PsdReader> model = PsdReader::create(toBytes(R"(
        <psd version="1.2"><model id="One">
            <item name="duplex" default="off"><pickone name="off"/><pickone name="on"/></item>
            <item name="copies" default="1"/>
        </model><model id="Two"><item name="copies" default="1"/></model></psd>)"));
};

TEST_F(ExtensionMerger, CompletesWhatIsThereAndAddsWhatIsNot) {
    ASSERT_TRUE(merge(R"(<pluginpsd version="1.0">
        <merge txpath="/psd/model[@id='One']/item[@name='stamp']"><item name="stamp"/></merge>
        <merge txpath="/psd/model/item[@name='copies']"><item default="2" hidden="yes"/></merge>
        <merge txpath="//item[@name='stamp']"><item default="no"/><item><pickone name="no"/></item></merge>
        <merge txpath="//item[@name='duplex']"><item><pickone name="on"><constraint fixvalue="x"/></pickone>
            <pickone name="short"/></item></merge>
        <merge txpath="stamp"><item name="lost"/></merge><merge txpath="/psd["><item name="lost"/></merge>
        <merge/></pluginpsd>)"));
    EXPECT_THAT(names(u"/psd/model[@id='One']/item"), ElementsAre(u"duplex", u"copies", u"stamp"));
    EXPECT_THAT(names(u"//item[@name='stamp']", u"default"), ElementsAre(u"no"));
    EXPECT_THAT(names(u"//item[@name='stamp']/pickone"), ElementsAre(u"no"));
    EXPECT_THAT(names(u"//item[@name='copies']", u"default"), ElementsAre(u"1", u"1"));
    EXPECT_THAT(names(u"//item[@name='copies']", u"hidden"), ElementsAre(u"yes", u"yes"));
    EXPECT_THAT(names(u"//item[@name='duplex']/pickone"), ElementsAre(u"off", u"on", u"short"));
    EXPECT_THAT(names(u"//pickone[@name='on']/constraint", u"fixvalue"), ElementsAre(u"x"));
    EXPECT_TRUE(names(u"//item[@name='lost']").empty());
}

TEST_F(ExtensionMerger, RefusesOtherDocuments) {
    for (const char* piece : {"", "<pluginpsd", "<psd version='1.0'><merge/></psd>",
                              "<pluginpsd version='1.1'><merge/></pluginpsd>",
                              "<pluginpsd><merge/></pluginpsd>", "<extensionpsd version='1.0'/>"})
        EXPECT_FALSE(merge(piece)) << piece;
    EXPECT_TRUE(merge("<extensionpsd version='1.0'><merge/></extensionpsd>"));
}

TEST_F(ExtensionMerger, StopsAPieceThatGrowsOnItself) {
    for (const char* path : {"//*", "//*/missing"}) {
        std::string piece = "<pluginpsd version='1.0'>";
        for (int i = 0; i < 60; ++i)
            piece += "<merge txpath='" + std::string(path) + "'><item><more/></item></merge>";
        EXPECT_TRUE(merge(piece + "</pluginpsd>"));
        EXPECT_LT(model->select(u"//*").size(), 50000u);
    }
}

}  // namespace
