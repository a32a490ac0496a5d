#include "xml/xml_tree.h"

#include <libxml/parser.h>
#include <libxml/xpath.h>
#include <libxml/xpathInternals.h>

#include <algorithm>

namespace platform {
namespace {

constexpr int quietly = XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING;

void ignoreError(void*, xmlErrorPtr) {}

struct ResultFree {
    void operator()(xmlXPathObject* object) const { xmlXPathFreeObject(object); }
};

// Makes a namespace of one node's the equal one that is declared above it.
void replaceNamespace(xmlNode* node, const xmlNs* old, xmlNs* other) {
    if (node->type != XML_ELEMENT_NODE)
        return;
    if (node->ns == old)
        node->ns = other;
    for (xmlAttr* attribute = node->properties; attribute; attribute = attribute->next)
        if (attribute->ns == old)
            attribute->ns = other;
    for (xmlNode* child = node->children; child; child = child->next)
        replaceNamespace(child, old, other);
}

void dropRepeatedNamespaces(xmlNode* node) {
    xmlNs** place = &node->nsDef;
    while (xmlNs* own = *place) {
        xmlNs* const above = xmlSearchNs(node->doc, node->parent, own->prefix);
        if (above && xmlStrEqual(above->href, own->href)) {
            replaceNamespace(node, own, above);
            *place = own->next;
            xmlFreeNs(own);
        } else {
            place = &own->next;
        }
    }
}

}  // namespace

void XmlTree::FreeContext::operator()(xmlXPathContext* context) const {
    xmlXPathFreeContext(context);
}

XmlTree::XmlTree() : document_(xmlNewDoc(nullptr)), context_(xmlXPathNewContext(document_)) {
    if (!document_ || !context_) {
        xmlFreeDoc(document_);
        throw std::bad_alloc();
    }
    context_->error = ignoreError;
}

XmlTree::~XmlTree() {
    for (xmlNode* node : loose_)
        xmlFreeNode(node);
    for (xmlDoc* document : former_)
        xmlFreeDoc(document);
    xmlFreeDoc(document_);
}

bool XmlTree::load(std::string_view text, bool preservesWhiteSpace) {
    // The declaration tells the encoding of some file; this text has its own.
    std::string declared;
    if (text.starts_with("<?xml ")) {
        const std::size_t end = std::min(text.find("?>"), text.size());
        declared = text.substr(6, end - 6);
        text.remove_prefix(std::min(end + 2, text.size()));
    }
    while (!text.empty() && std::string_view(" \t\r\n").find(text[0]) != std::string_view::npos)
        text.remove_prefix(1);
    xmlDoc* const loaded =
        xmlReadMemory(text.data(), static_cast<int>(text.size()), nullptr, "UTF-8",
                      quietly | (preservesWhiteSpace ? 0 : XML_PARSE_NOBLANKS));
    if (!loaded || loaded->intSubset) {
        xmlFreeDoc(loaded);
        return false;
    }
    // Objects of the former nodes keep what they stand for.
    former_.push_back(document_);
    document_ = loaded;
    declaration = declared;
    return true;
}

bool XmlTree::setSelectionNamespaces(const std::string& declarations) {
    const std::string text = "<x " + declarations + "/>";
    xmlDoc* const parsed =
        xmlReadMemory(text.data(), static_cast<int>(text.size()), nullptr, "UTF-8", quietly);
    if (!parsed)
        return false;
    xmlXPathRegisteredNsCleanup(context_.get());
    for (const xmlNs* space = xmlDocGetRootElement(parsed)->nsDef; space; space = space->next)
        if (space->prefix)
            xmlXPathRegisterNs(context_.get(), space->prefix, space->href);
    xmlFreeDoc(parsed);
    return true;
}

bool XmlTree::select(xmlNode* from, const std::string& expression,
                     std::vector<xmlNode*>& nodes) const {
    context_->doc = document_;
    context_->node = from;
    const std::unique_ptr<xmlXPathObject, ResultFree> result(
        xmlXPathEvalExpression(xmlText(expression), context_.get()));
    if (!result || result->type != XPATH_NODESET)
        return false;
    if (!result->nodesetval)
        return true;
    xmlXPathNodeSetSort(result->nodesetval);
    for (int index = 0; index < result->nodesetval->nodeNr; ++index) {
        // The copies that stand for namespaces go with the result.
        if (xmlNode* node = result->nodesetval->nodeTab[index]; node->type != XML_NAMESPACE_DECL)
            nodes.push_back(node);
    }
    return true;
}

void XmlTree::attach(xmlNode* child, xmlNode* parent) {
    std::erase(loose_, child);
    xmlUnlinkNode(child);
    xmlAddChild(parent, child);
    if (child->type == XML_ELEMENT_NODE)
        dropRepeatedNamespaces(child);
}

void XmlTree::remove(xmlNode* node) {
    xmlUnlinkNode(node);
    // The namespaces of the elements that were above it are declared in it now.
    if (node->type == XML_ELEMENT_NODE)
        xmlReconciliateNs(document_, node);
    loose_.push_back(node);
}

std::string serializeNode(xmlNode* node) {
    const std::unique_ptr<xmlBuffer, decltype(&xmlBufferFree)> buffer(xmlBufferCreate(),
                                                                      xmlBufferFree);
    xmlNodeDump(buffer.get(), node->doc, node, 0, 0);
    return plainText(xmlBufferContent(buffer.get()));
}

std::string XmlTree::serialize(bool withEncoding) const {
    std::string text;
    if (!declaration.empty()) {
        std::string attributes = declaration;
        if (const auto start = attributes.find(" encoding=");
            !withEncoding && start != std::string::npos) {
            const auto end = attributes.find(attributes[start + 10], start + 11);
            attributes.erase(start, end == std::string::npos ? end : end + 1 - start);
        }
        text = "<?xml " + attributes + "?>\r\n";
    }
    for (xmlNode* node = document_->children; node; node = node->next)
        text += serializeNode(node) + "\r\n";
    return text;
}

XmlName::XmlName(const std::string& qualifiedName) {
    const std::size_t colon = qualifiedName.find(':');
    prefix = colon == std::string::npos ? "" : qualifiedName.substr(0, colon);
    local = colon == std::string::npos ? qualifiedName : qualifiedName.substr(colon + 1);
}

}  // namespace platform
