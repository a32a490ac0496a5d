#pragma once

#include "xml/dom_object.h"
#include "xml/xml_tree.h"

namespace platform {

class DomDocument : public DomObject<IXMLDOMDocument2> {
public:
    explicit DomDocument(std::shared_ptr<XmlTree> tree) : tree_(std::move(tree)) {}

    HRESULT QueryInterface(const GUID& interfaceId, void** object) override;
    HRESULT hasChildNodes(VARIANT_BOOL* hasChildren) override;
    // One root element, and an XML declaration only as the first of all.
    HRESULT appendChild(IXMLDOMNode* child, IXMLDOMNode** appended) override;
    HRESULT selectSingleNode(BSTR expression, IXMLDOMNode** node) override;
    HRESULT selectNodes(BSTR expression, IXMLDOMNodeList** nodes) override;
    HRESULT get_xml(BSTR* text) override;

    HRESULT put_preserveWhiteSpace(VARIANT_BOOL preserves) override;
    HRESULT setProperty(BSTR name, VARIANT value) override;
    HRESULT loadXML(BSTR text, VARIANT_BOOL* isLoaded) override;
    HRESULT save(VARIANT path) override;
    HRESULT createNode(VARIANT type, BSTR name, BSTR namespaceUri, IXMLDOMNode** node) override;
    HRESULT createProcessingInstruction(BSTR target, BSTR data, IXMLDOMNode** node) override;

protected:
    std::string nodeName() const override { return "#document"; }
    std::string typeName() const override { return "document"; }
    std::string content() const override;

private:
    std::shared_ptr<XmlTree> tree_;
    bool preservesWhiteSpace_ = false;
};

// The object for a selected node, which may be the document itself.
IXMLDOMNode* createDomNode(const std::shared_ptr<XmlTree>& tree, xmlNode* node);

HRESULT createXmlDocument(const GUID& interfaceId, void** object);

}  // namespace platform
