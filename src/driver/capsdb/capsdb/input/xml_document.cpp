/*
 * Parses XML with libxml2 into a tree that can be walked with a cursor, queried by XPath and
 * extended from other documents. createXmlDocument hands the tree to an XmlDocument, which frees
 * it in its destructor; an XmlNodeRecord only points into the tree and must not outlive it.
 * Appending, replacing and merging work on deep copies, so the source document keeps its nodes.
 * Names and values are UTF-8 inside the tree and are converted to and from UTF-16 here.
 */
#include "input/xml_document.h"

#include <libxml/parser.h>
#include <libxml/xpath.h>

#include <map>
#include <mutex>
#include <string_view>

#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

namespace {

// One parse or release at a time in the whole module.
std::mutex xmlAccessLock;

// The release function is a template argument, so the deleter has no state and can't be null.
template <auto function>
struct XmlDeleter {
    template <class T>
    void operator()(T* object) const {
        function(object);
    }
};
using ParserContext = std::unique_ptr<xmlParserCtxt, XmlDeleter<xmlFreeParserCtxt>>;
using XPathContext = std::unique_ptr<xmlXPathContext, XmlDeleter<xmlXPathFreeContext>>;
using XPathObject = std::unique_ptr<xmlXPathObject, XmlDeleter<xmlXPathFreeObject>>;

const xmlChar* toXml(const char* text) {
    return reinterpret_cast<const xmlChar*>(text);
}

const char* fromXml(const xmlChar* text) {
    return reinterpret_cast<const char*>(text);
}

// Takes over a string that libxml2 allocated: copies it, then releases it. Null gives an empty
// text.
std::string takeText(xmlChar* text) {
    std::string result = text ? fromXml(text) : "";
    xmlFree(text);
    return result;
}

bool isElement(const xmlNode* node) {
    return node && node->type == XML_ELEMENT_NODE;
}

std::string attributeText(const xmlAttr* attribute) {
    // An attribute's value is a list of child nodes; the last argument asks for their text with
    // entity references replaced.
    return takeText(xmlNodeListGetString(attribute->doc, attribute->children, 1));
}

const xmlAttr* findAttribute(const xmlNode* node, std::string_view name) {
    // Text and comment nodes also arrive here from the loops over children; only an element has
    // attributes to search.
    if (!isElement(node))
        return nullptr;
    const xmlAttr* attribute = node->properties;
    while (attribute && fromXml(attribute->name) != name)
        attribute = attribute->next;
    return attribute;
}

std::u16string elementNameOf(const xmlNode* node) {
    return isElement(node) ? utf8ToWide(fromXml(node->name)) : std::u16string();
}

XmlValue attributeOf(const xmlNode* node, std::u16string_view name) {
    const xmlAttr* attribute = findAttribute(node, wideToUtf8(name));
    return attribute ? XmlValue(utf8ToWide(attributeText(attribute))) : XmlValue();
}

// Entities of its own make a document grow without bounds when it is read; no description needs
// them.
void refuseEntity(void* context, const xmlChar*, int, const xmlChar*, const xmlChar*, xmlChar*) {
    // The parser passes its own context to this handler. Clearing wellFormed makes the parse
    // return no document, since no recovery option is set, and createXmlDocument then answers
    // null.
    auto* parser = static_cast<xmlParserCtxt*>(context);
    xmlStopParser(parser);
    parser->wellFormed = 0;
}

bool appendCopy(xmlNode* parent, const xmlNode* source) {
    // The copy is made for the parent's document, with its attributes and its whole subtree.
    xmlNode* copy = xmlDocCopyNode(const_cast<xmlNode*>(source), parent->doc, 1);
    if (!copy)
        return false;
    // A text node may be joined to a neighbouring one and freed by this call, so the copy must not
    // be used after success. After a failure it still belongs to this function.
    if (xmlAddChild(parent, copy))
        return true;
    xmlFreeNode(copy);
    return false;
}

void copyMissingAttributes(xmlNode* destination, const xmlNode* source) {
    for (const xmlAttr* attribute = source->properties; attribute; attribute = attribute->next) {
        // Values in the destination win: a="1" merged with a="2" b="3" gives a="1" b="3".
        if (!findAttribute(destination, fromXml(attribute->name)))
            xmlNewProp(destination, attribute->name, toXml(attributeText(attribute).c_str()));
    }
}

// Children of the source are known by their "name", whatever the key of the destination is.
bool mergeElement(xmlNode* destination, const xmlNode* source, const std::string& key) {
    copyMissingAttributes(destination, source);

    // Indexes the children before anything is appended, so a source child never matches one added
    // in the same pass. If two children share a key value, emplace keeps the first.
    std::map<std::string, xmlNode*> existing;
    for (xmlNode* child = destination->children; child; child = child->next) {
        if (const xmlAttr* attribute = findAttribute(child, key))
            existing.emplace(attributeText(attribute), child);
    }

    bool appended = true;
    // Children without a "name", text nodes among them, are held back and appended after the named
    // ones, in their own order.
    std::vector<const xmlNode*> unnamed;
    for (const xmlNode* child = source->children; child; child = child->next) {
        const xmlAttr* name = findAttribute(child, "name");
        if (!name) {
            unnamed.push_back(child);
            continue;
        }
        const auto match = existing.find(attributeText(name));
        // The match depends on the attribute's text alone, not on the element's name. A matched
        // pair is merged recursively, so its attributes and children follow the same rules.
        if (match != existing.end())
            mergeElement(match->second, child, key);
        else
            appended &= appendCopy(destination, child);
    }
    for (const xmlNode* child : unnamed)
        appended &= appendCopy(destination, child);
    return appended;
}

}  // namespace

std::u16string XmlNodeRecord::elementName() const {
    return elementNameOf(node_);
}

XmlValue XmlNodeRecord::attributeValue(std::u16string_view name) const {
    return attributeOf(node_, name);
}

std::vector<XmlNodeRecord> XmlNodeRecord::children(std::u16string_view name) const {
    const std::string wanted = wideToUtf8(name);
    std::vector<XmlNodeRecord> found;
    for (xmlNode* child = node_->children; child; child = child->next) {
        // Only direct children count, and the text between them is skipped.
        if (isElement(child) && fromXml(child->name) == wanted)
            found.emplace_back(child);
    }
    return found;
}

std::u16string indexedPath(const std::u16string& path, std::size_t position) {
    // XPath counts positions from 1: the path "/psd/model" with position 2 becomes
    // "/psd/model[2]".
    return path + u"[" + toWideNumber(static_cast<long long>(position)) + u"]";
}

std::unique_ptr<XmlDocument> createXmlDocument(const Bytes& bytes) {
    std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    // The byte order mark goes first, so a file with nothing else counts as empty below.
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    // The size is passed to libxml2 as an int, hence the upper limit.
    if (text.empty() || text.size() > INT_MAX)
        return nullptr;

    // Declared before the parser context, so that the context is released while the lock is still
    // held.
    std::lock_guard lock(xmlAccessLock);
    const ParserContext parser(xmlNewParserCtxt());
    if (!parser)
        return nullptr;
    // Must be set before the parse starts; it replaces the handler for this parser only.
    parser->sax->entityDecl = refuseEntity;
    xmlDoc* document =
        xmlCtxtReadMemory(parser.get(), text.data(), static_cast<int>(text.size()), "", nullptr,
                          XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING);
    xmlNode* root = document ? xmlDocGetRootElement(document) : nullptr;
    if (!root) {
        // Also reached without a document, since xmlFreeDoc accepts null.
        xmlFreeDoc(document);
        xmlResetLastError();
        return nullptr;
    }
    return std::unique_ptr<XmlDocument>(new XmlDocument(document, root));
}

XmlDocument::XmlDocument(_xmlDoc* document, _xmlNode* root) : document_(document), cursor_(root) {}

XmlDocument::~XmlDocument() {
    std::lock_guard lock(xmlAccessLock);
    // Before the document, which owns the texts that they share.
    for (_xmlNode* node : replaced_)
        xmlFreeNode(node);
    xmlFreeDoc(document_);
}

void XmlDocument::moveToRoot() {
    cursor_ = xmlDocGetRootElement(document_);
}

bool XmlDocument::moveToFirstChild() {
    // On false the cursor stays where it was. The first child can be white space between elements,
    // for which isNotElement is true and nodeName is empty.
    if (!cursor_->children)
        return false;
    cursor_ = cursor_->children;
    return true;
}

bool XmlDocument::moveToNextSibling() {
    if (!cursor_->next)
        return false;
    cursor_ = cursor_->next;
    return true;
}

bool XmlDocument::isNotElement() const {
    return !isElement(cursor_);
}

std::u16string XmlDocument::nodeName() const {
    return elementNameOf(cursor_);
}

XmlValue XmlDocument::attribute(std::u16string_view name) const {
    return attributeOf(cursor_, name);
}

std::vector<XmlNodeRecord> XmlDocument::select(const std::u16string& path) const {
    std::vector<XmlNodeRecord> selected;
    const XPathContext context(xmlXPathNewContext(document_));
    if (!context)
        return selected;
    context->error = [](void*, xmlError*) {};  // else it goes to the host's standard error
    const XPathObject result(
        xmlXPathEvalExpression(toXml(wideToUtf8(path).c_str()), context.get()));
    // A malformed path, an expression that yields a number or text, and a path without matches all
    // give the same empty list.
    if (!result || result->type != XPATH_NODESET || !result->nodesetval)
        return selected;
    for (int i = 0; i < result->nodesetval->nodeNr; ++i) {
        xmlNode* node = result->nodesetval->nodeTab[i];
        // Attribute or text nodes that a path selects are left out, so the records here all refer
        // to elements.
        if (isElement(node))
            selected.emplace_back(node);
    }
    return selected;
}

bool XmlDocument::appendCurrentOf(const XmlDocument& other) {
    // Adds a copy of the other cursor's node as a child of this one's; neither cursor moves.
    return appendCopy(cursor_, other.cursor_);
}

bool XmlDocument::appendSelected(const std::u16string& here, const std::u16string& there,
                                 const XmlDocument& other) {
    const auto sources = other.select(there);
    bool appended = true;
    // Each target gets a copy of each source: two targets and three sources make six copies. With
    // no target or no source nothing is added and the answer is still true.
    for (const XmlNodeRecord& target : select(here)) {
        for (const XmlNodeRecord& source : sources)
            appended &= appendCopy(target.node_, source.node_);
    }
    return appended;
}

bool XmlDocument::replace(_xmlNode* target, const _xmlNode* source) {
    if (!target->parent)
        return false;  // replaced before
    xmlNode* copy = xmlDocCopyNode(const_cast<xmlNode*>(source), document_, 1);
    if (!copy)
        return false;
    // The old node is unlinked but not freed, because the cursor or a record may still point to
    // it. Once out of the tree it isn't reached by xmlFreeDoc, so replaced_ keeps it for the
    // destructor.
    replaced_.push_back(xmlReplaceNode(target, copy));
    return true;
}

bool XmlDocument::replaceCurrentWith(const XmlDocument& other) {
    // The cursor remains on the old node, which no longer has a parent or siblings; moveToRoot
    // leads back into the tree.
    return replace(cursor_, other.cursor_);
}

bool XmlDocument::replaceSelected(const std::u16string& here, const std::u16string& there,
                                  const XmlDocument& other) {
    const auto sources = other.select(there);
    if (sources.empty())
        return false;
    bool replaced = false;
    // Only the first source is used, and each target receives its own copy. One successful
    // replacement is enough for true.
    for (const XmlNodeRecord& target : select(here))
        replaced |= replace(target.node_, sources.front().node_);
    return replaced;
}

bool XmlDocument::mergeSelected(const std::u16string& here, const std::u16string& there,
                                const XmlDocument& other, const std::u16string& keyAttribute) {
    const std::string key = wideToUtf8(keyAttribute);
    const auto sources = other.select(there);
    bool merged = false;
    for (const XmlNodeRecord& target : select(here)) {
        // Sources are merged in document order, so an attribute set by an earlier one is not
        // overwritten by a later one. The answer is true once one merge has made all of its own
        // copies.
        for (const XmlNodeRecord& source : sources)
            merged |= mergeElement(target.node_, source.node_, key);
    }
    return merged;
}
