#include "xml/dom_node.h"

#include <libxml/entities.h>

#include "xml/dom_attribute.h"
#include "xml/dom_document.h"
#include "xml/dom_list.h"

namespace platform {

HRESULT DomNode::QueryInterface(const GUID& interfaceId, void** object) {
    if (!object || interfaceId != IID_IXMLDOMElement || node_->type != XML_ELEMENT_NODE)
        return ComObject::QueryInterface(interfaceId, object);
    *object = static_cast<IXMLDOMElement*>(this);
    AddRef();
    return S_OK;
}

std::string DomNode::baseName() const {
    const bool isNamed = node_->type == XML_ELEMENT_NODE || node_->type == XML_ATTRIBUTE_NODE ||
                         node_->type == XML_PI_NODE;
    return isNamed ? plainText(node_->name) : std::string();
}

std::string DomNode::prefix() const {
    const bool isNamed = node_->type == XML_ELEMENT_NODE || node_->type == XML_ATTRIBUTE_NODE;
    return isNamed && node_->ns ? plainText(node_->ns->prefix) : std::string();
}

std::string DomNode::namespaceUri() const {
    const bool isNamed = node_->type == XML_ELEMENT_NODE || node_->type == XML_ATTRIBUTE_NODE;
    return isNamed && node_->ns ? plainText(node_->ns->href) : std::string();
}

std::string DomNode::nodeName() const {
    switch (node_->type) {
        case XML_TEXT_NODE:
            return "#text";
        case XML_CDATA_SECTION_NODE:
            return "#cdata-section";
        case XML_COMMENT_NODE:
            return "#comment";
        default:
            return prefix().empty() ? baseName() : prefix() + ":" + baseName();
    }
}

std::string DomNode::typeName() const {
    switch (node_->type) {
        case XML_ELEMENT_NODE:
            return "element";
        case XML_ATTRIBUTE_NODE:
            return "attribute";
        case XML_CDATA_SECTION_NODE:
            return "cdatasection";
        case XML_COMMENT_NODE:
            return "comment";
        case XML_PI_NODE:
            return "processinginstruction";
        default:
            return "text";
    }
}

std::string DomNode::content() const {
    const std::unique_ptr<xmlChar, decltype(xmlFree)> text(xmlNodeGetContent(node_), xmlFree);
    return plainText(text.get());
}

HRESULT DomNode::put_text(BSTR text) {
    const std::unique_ptr<xmlChar, decltype(xmlFree)> escaped(
        xmlEncodeSpecialChars(node_->doc, xmlText(textOf(text))), xmlFree);
    if (node_->type == XML_ELEMENT_NODE) {
        while (node_->children)
            tree_->remove(node_->children);
    }
    const bool takesEntities = node_->type == XML_ELEMENT_NODE || node_->type == XML_ATTRIBUTE_NODE;
    xmlNodeSetContent(node_, takesEntities ? escaped.get() : xmlText(textOf(text)));
    return S_OK;
}

HRESULT DomNode::hasChildNodes(VARIANT_BOOL* hasChildren) {
    if (!hasChildren)
        return E_POINTER;
    *hasChildren = node_->children ? VARIANT_TRUE : VARIANT_FALSE;
    return node_->children ? S_OK : S_FALSE;
}

HRESULT DomNode::get_attributes(IXMLDOMNodeList** attributes) {
    if (!attributes || node_->type != XML_ELEMENT_NODE)
        return giveNothing(attributes);
    auto* const list = new DomList();
    for (const xmlNs* space = node_->nsDef; space; space = space->next) {
        const std::string name = space->prefix ? "xmlns:" + plainText(space->prefix) : "xmlns";
        list->add(new DomAttribute(name, "http://www.w3.org/2000/xmlns/", plainText(space->href)));
    }
    for (xmlAttr* attribute = node_->properties; attribute; attribute = attribute->next)
        list->add(new DomNode(tree_, reinterpret_cast<xmlNode*>(attribute)));
    *attributes = list;
    return S_OK;
}

HRESULT DomNode::appendChild(IXMLDOMNode* child, IXMLDOMNode** appended) {
    if (node_->type != XML_ELEMENT_NODE)
        return E_FAIL;
    return appendDomChild(*tree_, node_, child, appended);
}

HRESULT DomNode::selectSingleNode(BSTR expression, IXMLDOMNode** node) {
    return selectSingleDomNode(tree_, node_, expression, node);
}

HRESULT DomNode::selectNodes(BSTR expression, IXMLDOMNodeList** nodes) {
    return selectDomNodes(tree_, node_, expression, nodes);
}

HRESULT DomNode::get_xml(BSTR* text) {
    return giveText(serializeNode(node_), text);
}

HRESULT DomNode::setAttributeNode(IXMLDOMAttribute* attribute, IXMLDOMAttribute** replaced) {
    if (replaced)
        *replaced = nullptr;
    const auto* own = dynamic_cast<DomAttribute*>(attribute);
    return own && node_->type == XML_ELEMENT_NODE && own->setOn(node_) ? S_OK : E_FAIL;
}

HRESULT selectDomNodes(const std::shared_ptr<XmlTree>& tree, xmlNode* from, BSTR expression,
                       IXMLDOMNodeList** nodes) {
    if (!nodes)
        return E_POINTER;
    *nodes = nullptr;
    std::vector<xmlNode*> found;
    if (!tree->select(from, textOf(expression), found))
        return E_FAIL;
    *nodes = new DomSelection(tree, std::move(found));
    return S_OK;
}

HRESULT selectSingleDomNode(const std::shared_ptr<XmlTree>& tree, xmlNode* from, BSTR expression,
                            IXMLDOMNode** node) {
    if (!node)
        return E_POINTER;
    *node = nullptr;
    std::vector<xmlNode*> found;
    if (!tree->select(from, textOf(expression), found))
        return E_FAIL;
    if (found.empty())
        return S_FALSE;
    *node = createDomNode(tree, found.front());
    return S_OK;
}

HRESULT appendDomChild(XmlTree& tree, xmlNode* parent, IXMLDOMNode* child, IXMLDOMNode** appended) {
    const auto* own = dynamic_cast<DomNode*>(child);
    if (!own || !own->isIn(tree))
        return E_INVALIDARG;
    for (const xmlNode* above = parent; above; above = above->parent)
        if (above == own->node())
            return E_FAIL;
    tree.attach(own->node(), parent);
    if (appended) {
        child->AddRef();
        *appended = child;
    }
    return S_OK;
}

}  // namespace platform
