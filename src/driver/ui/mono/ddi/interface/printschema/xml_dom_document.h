#pragma once

#include <msxml6.h>

#include <optional>

#include "foundation/system/basic_types.h"
#include "foundation/system/com_pointer.h"

using XmlDomNode = ComPointer<IXMLDOMNode>;
using XmlDomNodes = std::vector<XmlDomNode>;

// A document of the XML service. Whatever it refuses is nothing found or false.
class XmlDomDocument {
public:
    // Both keep white space as it stands.
    static std::optional<XmlDomDocument> create();
    static std::optional<XmlDomDocument> attach(IXMLDOMDocument2* document);

    IXMLDOMDocument2& document() const { return *document_; }
    bool setSelectionNamespaces(const std::u16string& declarations);
    XmlDomNodes select(const std::u16string& expression) const;
    XmlDomNode selectSingleNode(const std::u16string& expression) const;
    bool removeSelected(const std::u16string& expression);
    bool appendProcessingInstruction(const std::u16string& target, const std::u16string& data);
    XmlDomNode createElement(const std::u16string& name, const std::u16string& namespaceUri);
    bool setAttribute(IXMLDOMNode& element, const std::u16string& name, const std::u16string& value,
                      const std::u16string& namespaceUri);
    bool save(const std::u16string& path);

private:
    explicit XmlDomDocument(ComPointer<IXMLDOMDocument2> document);
    bool setProperty(const WCHAR* name, const std::u16string& value);
    XmlDomNode createNode(LONG type, const std::u16string& name,
                          const std::u16string& namespaceUri);

    ComPointer<IXMLDOMDocument2> document_;
};

// What a node tells of itself, by the operation that asks for it.
std::u16string readXmlText(IXMLDOMNode& node, HRESULT (IXMLDOMNode::*property)(BSTR*));
bool setXmlText(IXMLDOMNode& node, const std::u16string& text);
// Declarations of namespaces are among them.
XmlDomNodes getXmlAttributes(IXMLDOMNode& node);
