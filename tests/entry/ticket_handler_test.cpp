/*
 * Builds small print tickets with TicketHandler and checks them as text, as a saved file, through
 * XPath questions and as DOM nodes. Each test starts from the fixture's document, a root with
 * three features. Changes answer whether they worked, and a refused one must leave the document as
 * it was. Prefixes in a path are known only once setNamespace has declared them, so the fixture
 * calls it before its first path with psf. The text is read with textOf from the document that the
 * handler itself works on.
 */
#include "printschema/ticket_handler.h"

#include <gmock/gmock.h>

#include "foundation/files/locked_files.h"
#include "support/platform_test.h"
#include "ticket_provider.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const std::string schema = "u:schema";
const std::string declarations = "xmlns:psf='u:schema'";

class TicketHandlerTest : public PlatformTest {
protected:
    TicketHandlerTest() {
        ticket_ = TicketHandler::createEmpty();
        ticket_->setProcessingInstruction("version=\"1.0\" encoding=\"UTF-8\"");
        ticket_->appendElement("/", "psf:T", schema);
        // Declares k in the document itself, so that prefixOfUri can find it. The declaration for
        // paths in the next line is a separate matter and names only psf.
        ticket_->setAttribute("/*", "xmlns:k", "u:k", "");
        ticket_->setNamespace(declarations);
        // The second name holds both kinds of quotation mark. An XPath 1.0 literal has no escapes
        // and can't contain both, so simply putting quotes around a name fails for it.
        for (const char* name : {"k:A", "k:B'\"", "k:C"})
            EXPECT_TRUE(ticket_->appendElement("/psf:T", "psf:Feature", "name", name, schema));
    }

    std::string text() const { return textOf(*ticket_->document()); }

    std::unique_ptr<TicketHandler> ticket_;
};

TEST_F(TicketHandlerTest, DocumentsAreWritten) {
    EXPECT_TRUE(ticket_->appendElement("//psf:Feature[1]", "psf:Option", "name", "k:O", schema));
    EXPECT_TRUE(ticket_->setText("//psf:Feature[2]", "a<ä>"));
    EXPECT_TRUE(ticket_->deleteNodes("//psf:Feature[3]"));
    // The text of the document leaves out the encoding, while the saved file checked below has it.
    EXPECT_EQ(text(),
              "<?xml version=\"1.0\"?>\r\n"
              "<psf:T xmlns:psf=\"u:schema\" xmlns:k=\"u:k\">"
              "<psf:Feature name=\"k:A\"><psf:Option name=\"k:O\"/></psf:Feature>"
              "<psf:Feature name=\"k:B'&quot;\">a&lt;ä&gt;</psf:Feature></psf:T>\r\n");
    EXPECT_TRUE(ticket_->saveXml("C:\\ticket.xml"));
    Bytes bytes;
    ASSERT_TRUE(readFileLocked(u"C:\\ticket.xml", bytes));
    EXPECT_THAT(std::string(bytes.begin(), bytes.end()),
                testing::StartsWith("<?xml version=\"1.0\" encoding=\"UTF-8\"?>\r\n<psf:T"));

    const std::string before = text();
    // In turn: a second root, a path without a match, an invalid element name, an attribute on an
    // attribute, an undeclared prefix, a malformed path, a second processing instruction and an
    // empty file name.
    EXPECT_FALSE(ticket_->appendElement("/", "psf:T", schema));
    EXPECT_FALSE(ticket_->appendElement("//missing", "psf:T", schema));
    EXPECT_FALSE(ticket_->appendElement("/*", "not a name", schema));
    EXPECT_FALSE(ticket_->setAttribute("//psf:Feature/@name", "x", "y", ""));
    EXPECT_FALSE(ticket_->setAttribute("/*", "unknown:x", "y", ""));
    EXPECT_FALSE(ticket_->setText("//psf:Feature[", "x"));
    EXPECT_FALSE(ticket_->setProcessingInstruction("version=\"1.0\""));
    EXPECT_FALSE(ticket_->saveXml(""));
    EXPECT_EQ(text(), before);
}

TEST_F(TicketHandlerTest, DocumentsAreRead) {
    ticket_->setText("//psf:Feature[1]", "first");
    ticket_->setText("//psf:Feature[3]", "last");
    // Where several nodes match, the text of the last one counts: the third feature gives last,
    // and its name gives k:C.
    EXPECT_EQ(ticket_->selectedText("//psf:Feature"), "last");
    EXPECT_EQ(ticket_->selectedText("//psf:Feature/@name"), "k:C");
    EXPECT_THAT(ticket_->featureNames(), ElementsAre("k:A", "k:B'\"", "k:C"));
    EXPECT_EQ(ticket_->prefixOfUri("u:k"), "k");
    EXPECT_EQ(ticket_->uriOfPrefix("psf"), schema);
    EXPECT_EQ(ticket_->prefixOfUri("u:other"), "");

    // A name from somebody's ticket never becomes part of the question.
    ticket_->appendElement("//psf:Feature[2]", "psf:Option", "name", "k:O", schema);
    EXPECT_THAT(ticket_->optionNames("k:B'\""), ElementsAre("k:O"));
    // Pasted between quotes in a condition, this would be true for each feature and find k:O.
    // Taken as a name it matches none.
    EXPECT_THAT(ticket_->optionNames("x' or '1'='1"), IsEmpty());
    // An undeclared prefix, a malformed path, an expression that yields a number instead of nodes,
    // and no expression at all: each just answers false.
    for (const char* wrong : {"//other:Feature", "//psf:Feature[", "1 + 1", ""})
        EXPECT_FALSE(ticket_->hasSelection(wrong)) << wrong;
    // New declarations replace the former ones, so psf is unknown to paths from here on.
    EXPECT_TRUE(ticket_->setNamespace("xmlns:other='u:schema'"));
    EXPECT_TRUE(ticket_->hasSelection("//other:Feature"));
    EXPECT_FALSE(ticket_->hasSelection("//psf:Feature"));
    EXPECT_FALSE(ticket_->setNamespace("xmlns:other="));
}

TEST_F(TicketHandlerTest, NodesOutliveTheirDocument) {
    auto document = ticket_->document();
    const BSTR expression = SysAllocString(u"//psf:Feature");
    const auto feature = receive<IXMLDOMNode>(
        [&](IXMLDOMNode** node) { return document->selectSingleNode(expression, node); });
    SysFreeString(expression);
    // The node is taken out of the tree, the content of the document is replaced, and then both
    // references to the document are dropped. From there only the node's own reference keeps it,
    // and its name must still be readable.
    ticket_->deleteNodes("//psf:Feature");
    const BSTR other = SysAllocString(u"<other/>");
    EXPECT_EQ(document->loadXML(other, nullptr), S_OK);
    SysFreeString(other);
    ticket_.reset();
    document.reset();
    ASSERT_TRUE(feature);
    EXPECT_EQ(readXmlText(*feature, &IXMLDOMNode::get_nodeName), u"psf:Feature");
    EXPECT_EQ(getXmlAttributes(*feature).size(), 2u);
}

}  // namespace
