#include "input/xml_document.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::unique_ptr<XmlDocument> parse(std::string_view text) {
    return createXmlDocument(Bytes(text.begin(), text.end()));
}

// The values of one attribute over a selection.
WideStrings values(const XmlDocument& document, const std::u16string& path,
                   std::u16string_view attribute) {
    WideStrings texts;
    for (const XmlNodeRecord& element : document.select(path))
        texts.push_back(element.attributeText(attribute));
    return texts;
}

}  // namespace

TEST(XmlDocument, RefusesWhatIsNoDocument) {
    for (const char* text : {"", "\xEF\xBB\xBF", "<a", "<a><b></a>", "text", "<!-- only -->"})
        EXPECT_EQ(parse(text), nullptr) << text;
}

TEST(XmlDocument, SkipsAByteOrderMark) {
    const auto document = parse("\xEF\xBB\xBF<a/>");
    ASSERT_TRUE(document);
    EXPECT_EQ(document->nodeName(), u"a");
}

TEST(XmlDocument, RefusesEntitiesOfItsOwn) {
    std::string text = "<!DOCTYPE a [<!ENTITY e0 \"0123456789\">";
    for (char level = '1'; level <= '9'; ++level) {
        text += std::string("<!ENTITY e") + level + " \"";
        for (int i = 0; i < 10; ++i)
            text += std::string("&e") + char(level - 1) + ";";
        text += "\">";
    }
    EXPECT_EQ(parse(text + "]><a v=\"&e9;\">&e9;</a>"), nullptr);
    EXPECT_EQ(parse("<!DOCTYPE a [<!ENTITY f SYSTEM \"file:///etc/passwd\">]><a>&f;</a>"), nullptr);
    EXPECT_EQ(values(*parse("<a v='&lt;&#x263A;&amp;'/>"), u"/a", u"v").front(), u"<\u263A&");
}

TEST(XmlDocument, CursorStopsAtEveryKindOfNode) {
    const auto document = parse("<a> <b empty=''/><!-- c --></a>");
    ASSERT_TRUE(document->moveToFirstChild());
    EXPECT_TRUE(document->isNotElement());
    EXPECT_EQ(document->nodeName(), u"");
    EXPECT_FALSE(document->attribute(u"empty").isPresent());
    ASSERT_TRUE(document->moveToNextSibling());
    EXPECT_EQ(document->nodeName(), u"b");
    EXPECT_TRUE(document->attribute(u"empty").isPresent());
    EXPECT_FALSE(document->attribute(u"other").isPresent());
    ASSERT_TRUE(document->moveToNextSibling());
    EXPECT_FALSE(document->moveToNextSibling());
    document->moveToRoot();
    EXPECT_EQ(document->nodeName(), u"a");
}

TEST(XmlDocument, SelectsElementsOnly) {
    const auto document = parse("<a><b n='1'>text</b><b n='2'/></a>");
    EXPECT_THAT(values(*document, u"/a/b", u"n"), ElementsAre(u"1", u"2"));
    for (const char16_t* path : {u"/a/b/@n", u"/a/b/text()", u"/a/c", u"/a/b[", u"'text'", u""})
        EXPECT_THAT(document->select(path), IsEmpty());
}

TEST(XmlDocument, QuotesAnyTextForXPath) {
    const auto document =
        parse("<a><b n=\"it's\"/><b n='say \"x\"'/><b n=\"'&quot;\"/><b n='x'/></a>");
    for (const std::u16string name : {u"it's", u"say \"x\"", u"'\"", u"x"}) {
        EXPECT_THAT(values(*document, u"/a/b[@n=" + quoteXPathText(name) + u"]", u"n"),
                    ElementsAre(name));
    }
    EXPECT_THAT(document->select(u"/a/b[@n=" + quoteXPathText(u"' or '1'='1") + u"]"), IsEmpty());
}

TEST(XmlDocument, ReplacesEveryMatchByACopyOfTheFirst) {
    const auto here = parse("<a><b n='1'/><b n='2'/><c n='3'/></a>");
    const auto there = parse("<x><y n='7'><z/></y><y n='8'/></x>");
    const auto old = here->select(u"/a/b");
    EXPECT_TRUE(here->replaceSelected(u"/a/b", u"/x/y", *there));
    EXPECT_THAT(values(*here, u"/a/*", u"n"), ElementsAre(u"7", u"7", u"3"));
    EXPECT_EQ(here->select(u"/a/y/z").size(), 2u);
    EXPECT_EQ(old.front().attributeText(u"n"), u"1");
    EXPECT_FALSE(here->replaceSelected(u"/a/b", u"/x/y", *there));
    EXPECT_FALSE(here->replaceSelected(u"/a/c", u"/x/w", *there));
}

TEST(XmlDocument, ReplacesAndAppendsAtTheCursor) {
    const auto here = parse("<a><b/></a>");
    const auto there = parse("<x><y n='1'/></x>");
    ASSERT_TRUE(here->moveToFirstChild() && there->moveToFirstChild());
    EXPECT_TRUE(here->appendCurrentOf(*there));
    EXPECT_EQ(here->select(u"/a/b/y").size(), 1u);
    EXPECT_TRUE(here->replaceCurrentWith(*there));
    EXPECT_EQ(here->nodeName(), u"b");  // the cursor stays with the node that was taken out
    EXPECT_FALSE(here->replaceCurrentWith(*there));
    EXPECT_EQ(here->select(u"/a/y").size(), 1u);
}

TEST(XmlDocument, MergesByName) {
    const auto here = parse(
        "<m><item name='duplex' default='off'><pickone name='off'/></item><item "
        "name='copies'/></m>");
    const auto there = parse(
        "<p><item name='duplex' default='on' hidden='yes'><pickone name='off' code='1'/>"
        "<pickone name='on'/><pickone name='on'/><note/></item></p>");
    EXPECT_TRUE(here->mergeSelected(u"/m", u"/p", *there, u"name"));
    EXPECT_THAT(values(*here, u"/m/item", u"name"), ElementsAre(u"duplex", u"copies"));
    EXPECT_THAT(values(*here, u"/m/item[1]", u"default"), ElementsAre(u"off"));
    EXPECT_THAT(values(*here, u"/m/item[1]", u"hidden"), ElementsAre(u"yes"));
    EXPECT_THAT(values(*here, u"/m/item[1]/pickone", u"name"), ElementsAre(u"off", u"on", u"on"));
    EXPECT_THAT(values(*here, u"/m/item[1]/pickone", u"code"), ElementsAre(u"1", u"", u""));
    EXPECT_EQ(here->select(u"/m/item[1]/note").size(), 1u);
    EXPECT_FALSE(here->mergeSelected(u"/m", u"/q", *there, u"name"));
}
