// XML documents. Objects are counted, and every node keeps its document alive. Where nothing is
// found, the answer is S_FALSE with a null.
#pragma once

#include <oleauto.h>
#include <unknwn.h>
#include <winerror.h>

inline constexpr GUID CLSID_DOMDocument60{
    0x88D96A05, 0xF192, 0x11D4, {0xA6, 0x5F, 0x00, 0x40, 0x96, 0x32, 0x51, 0xE5}};
inline constexpr GUID IID_IXMLDOMDocument2{
    0x2933BF95, 0x7B36, 0x11D2, {0xB2, 0x0E, 0x00, 0xC0, 0x4F, 0x98, 0x3E, 0x60}};
inline constexpr GUID IID_IXMLDOMElement{
    0x2933BF86, 0x7B36, 0x11D2, {0xB2, 0x0E, 0x00, 0xC0, 0x4F, 0x98, 0x3E, 0x60}};
inline constexpr GUID IID_IXMLDOMAttribute{
    0x2933BF85, 0x7B36, 0x11D2, {0xB2, 0x0E, 0x00, 0xC0, 0x4F, 0x98, 0x3E, 0x60}};
inline constexpr GUID IID_IXMLDOMSelection{
    0xAA634FC7, 0x5888, 0x44A7, {0xA2, 0x57, 0x3A, 0x47, 0x15, 0x0D, 0x3A, 0x0E}};

inline constexpr LONG NODE_ELEMENT = 1;
inline constexpr LONG NODE_ATTRIBUTE = 2;

struct IXMLDOMNodeList;

struct IXMLDOMNode : IUnknown {
    virtual HRESULT get_nodeName(BSTR* name) = 0;
    virtual HRESULT get_baseName(BSTR* name) = 0;
    virtual HRESULT get_prefix(BSTR* prefix) = 0;
    virtual HRESULT get_namespaceURI(BSTR* uri) = 0;
    virtual HRESULT get_nodeTypeString(BSTR* type) = 0;
    // Of all that the node contains.
    virtual HRESULT get_text(BSTR* text) = 0;
    virtual HRESULT put_text(BSTR text) = 0;
    // VT_NULL for what has none, as an element.
    virtual HRESULT get_nodeValue(VARIANT* value) = 0;
    virtual HRESULT put_nodeValue(VARIANT value) = 0;
    virtual HRESULT hasChildNodes(VARIANT_BOOL* hasChildren) = 0;
    // Declarations of namespaces are among them.
    virtual HRESULT get_attributes(IXMLDOMNodeList** attributes) = 0;
    virtual HRESULT appendChild(IXMLDOMNode* child, IXMLDOMNode** appended) = 0;
    virtual HRESULT selectSingleNode(BSTR expression, IXMLDOMNode** node) = 0;
    virtual HRESULT selectNodes(BSTR expression, IXMLDOMNodeList** nodes) = 0;
    // Without the encoding, as the text has none.
    virtual HRESULT get_xml(BSTR* text) = 0;

protected:
    ~IXMLDOMNode() = default;
};

struct IXMLDOMAttribute : IXMLDOMNode {
protected:
    ~IXMLDOMAttribute() = default;
};

struct IXMLDOMElement : IXMLDOMNode {
    virtual HRESULT setAttributeNode(IXMLDOMAttribute* attribute, IXMLDOMAttribute** replaced) = 0;

protected:
    ~IXMLDOMElement() = default;
};

struct IXMLDOMNodeList : IUnknown {
    virtual HRESULT get_length(LONG* length) = 0;
    virtual HRESULT get_item(LONG index, IXMLDOMNode** node) = 0;

protected:
    ~IXMLDOMNodeList() = default;
};

// What a list of selected nodes is, too.
struct IXMLDOMSelection : IXMLDOMNodeList {
    // Takes the nodes out of their document.
    virtual HRESULT removeAll() = 0;

protected:
    ~IXMLDOMSelection() = default;
};

struct IXMLDOMDocument2 : IXMLDOMNode {
    virtual HRESULT put_preserveWhiteSpace(VARIANT_BOOL preserves) = 0;
    // "SelectionLanguage" ("XPath") and "SelectionNamespaces", the declarations of the prefixes
    // that expressions use.
    virtual HRESULT setProperty(BSTR name, VARIANT value) = 0;
    virtual HRESULT loadXML(BSTR text, VARIANT_BOOL* isLoaded) = 0;
    virtual HRESULT save(VARIANT path) = 0;
    virtual HRESULT createNode(VARIANT type, BSTR name, BSTR namespaceUri, IXMLDOMNode** node) = 0;
    virtual HRESULT createProcessingInstruction(BSTR target, BSTR data, IXMLDOMNode** node) = 0;

protected:
    ~IXMLDOMDocument2() = default;
};
