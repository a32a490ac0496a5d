#pragma once

#include "xml/dom_object.h"
#include "xml/xml_tree.h"

namespace platform {

// A node of a document.
class DomNode : public DomObject<IXMLDOMElement> {
public:
    DomNode(std::shared_ptr<XmlTree> tree, xmlNode* node) : tree_(std::move(tree)), node_(node) {}

    xmlNode* node() const { return node_; }
    bool isIn(const XmlTree& tree) const { return tree_.get() == &tree; }

    HRESULT QueryInterface(const GUID& interfaceId, void** object) override;
    HRESULT put_text(BSTR text) override;
    HRESULT hasChildNodes(VARIANT_BOOL* hasChildren) override;
    HRESULT get_attributes(IXMLDOMNodeList** attributes) override;
    HRESULT appendChild(IXMLDOMNode* child, IXMLDOMNode** appended) override;
    HRESULT selectSingleNode(BSTR expression, IXMLDOMNode** node) override;
    HRESULT selectNodes(BSTR expression, IXMLDOMNodeList** nodes) override;
    HRESULT get_xml(BSTR* text) override;
    HRESULT setAttributeNode(IXMLDOMAttribute* attribute, IXMLDOMAttribute** replaced) override;

protected:
    std::string nodeName() const override;
    std::string baseName() const override;
    std::string prefix() const override;
    std::string namespaceUri() const override;
    std::string typeName() const override;
    std::string content() const override;
    bool hasValue() const override { return node_->type != XML_ELEMENT_NODE; }

private:
    std::shared_ptr<XmlTree> tree_;
    xmlNode* node_;
};

// The operations that a document has in common with its nodes.
HRESULT selectSingleDomNode(const std::shared_ptr<XmlTree>& tree, xmlNode* from, BSTR expression,
                            IXMLDOMNode** node);
HRESULT selectDomNodes(const std::shared_ptr<XmlTree>& tree, xmlNode* from, BSTR expression,
                       IXMLDOMNodeList** nodes);
HRESULT appendDomChild(XmlTree& tree, xmlNode* parent, IXMLDOMNode* child, IXMLDOMNode** appended);

}  // namespace platform
