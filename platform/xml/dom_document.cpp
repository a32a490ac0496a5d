#include "xml/dom_document.h"

#include <fileapi.h>
#include <libxml/parser.h>
#include <winbase.h>

#include "xml/dom_attribute.h"
#include "xml/dom_node.h"

namespace platform {

IXMLDOMNode* createDomNode(const std::shared_ptr<XmlTree>& tree, xmlNode* node) {
    if (node == tree->node())
        return new DomDocument(tree);
    return new DomNode(tree, node);
}

HRESULT createXmlDocument(const GUID& interfaceId, void** object) {
    auto* const document = new DomDocument(std::make_shared<XmlTree>());
    const HRESULT result = document->QueryInterface(interfaceId, object);
    document->Release();
    return result;
}

HRESULT DomDocument::QueryInterface(const GUID& interfaceId, void** object) {
    if (!object || interfaceId != IID_IXMLDOMDocument2)
        return ComObject::QueryInterface(interfaceId, object);
    *object = static_cast<IXMLDOMDocument2*>(this);
    AddRef();
    return S_OK;
}

std::string DomDocument::content() const {
    const std::unique_ptr<xmlChar, decltype(xmlFree)> text(
        tree_->root() ? xmlNodeGetContent(tree_->root()) : nullptr, xmlFree);
    return plainText(text.get());
}

HRESULT DomDocument::hasChildNodes(VARIANT_BOOL* hasChildren) {
    if (!hasChildren)
        return E_POINTER;
    const bool has = tree_->document()->children || !tree_->declaration.empty();
    *hasChildren = has ? VARIANT_TRUE : VARIANT_FALSE;
    return has ? S_OK : S_FALSE;
}

HRESULT DomDocument::appendChild(IXMLDOMNode* child, IXMLDOMNode** appended) {
    const auto* own = dynamic_cast<DomNode*>(child);
    if (!own || !own->isIn(*tree_))
        return E_INVALIDARG;
    xmlNode* const node = own->node();
    const bool isDeclaration = node->type == XML_PI_NODE && plainText(node->name) == "xml";
    if (isDeclaration) {
        if (tree_->document()->children || !tree_->declaration.empty())
            return E_FAIL;
        tree_->declaration = plainText(node->content);
        if (appended) {
            child->AddRef();
            *appended = child;
        }
        return S_OK;
    }
    const bool isElement = node->type == XML_ELEMENT_NODE;
    if ((isElement && tree_->root()) ||
        (!isElement && node->type != XML_PI_NODE && node->type != XML_COMMENT_NODE))
        return E_FAIL;
    return appendDomChild(*tree_, tree_->node(), child, appended);
}

HRESULT DomDocument::selectSingleNode(BSTR expression, IXMLDOMNode** node) {
    return selectSingleDomNode(tree_, tree_->node(), expression, node);
}

HRESULT DomDocument::selectNodes(BSTR expression, IXMLDOMNodeList** nodes) {
    return selectDomNodes(tree_, tree_->node(), expression, nodes);
}

HRESULT DomDocument::get_xml(BSTR* text) {
    return giveText(tree_->serialize(false), text);
}

HRESULT DomDocument::put_preserveWhiteSpace(VARIANT_BOOL preserves) {
    preservesWhiteSpace_ = preserves != VARIANT_FALSE;
    return S_OK;
}

HRESULT DomDocument::setProperty(BSTR name, VARIANT value) {
    if (value.vt != VT_BSTR)
        return E_INVALIDARG;
    const std::string property = textOf(name);
    const std::string text = textOf(value.bstrVal);
    if (property == "SelectionLanguage")
        return text == "XPath" ? S_OK : E_INVALIDARG;
    return property == "SelectionNamespaces" && tree_->setSelectionNamespaces(text) ? S_OK : E_FAIL;
}

HRESULT DomDocument::loadXML(BSTR text, VARIANT_BOOL* isLoaded) {
    const bool loaded = tree_->load(textOf(text), preservesWhiteSpace_);
    if (isLoaded)
        *isLoaded = loaded ? VARIANT_TRUE : VARIANT_FALSE;
    return loaded ? S_OK : S_FALSE;
}

HRESULT DomDocument::save(VARIANT path) {
    if (path.vt != VT_BSTR || !path.bstrVal || !*path.bstrVal)
        return E_INVALIDARG;
    const HANDLE file = CreateFileW(path.bstrVal, GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS,
                                    FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE)
        return E_FAIL;
    const std::string text = tree_->serialize(true);
    DWORD written = 0;
    const BOOL isWritten =
        WriteFile(file, text.data(), static_cast<DWORD>(text.size()), &written, nullptr);
    CloseHandle(file);
    return isWritten && written == text.size() ? S_OK : E_FAIL;
}

HRESULT DomDocument::createNode(VARIANT type, BSTR name, BSTR namespaceUri, IXMLDOMNode** node) {
    if (!node || type.vt != VT_I4)
        return E_INVALIDARG;
    *node = nullptr;
    const std::string qualifiedName = textOf(name);
    const std::string uri = textOf(namespaceUri);
    const XmlName parts(qualifiedName);
    const bool isDeclaration = type.lVal == NODE_ATTRIBUTE && parts.prefix == "xmlns";
    if (xmlValidateQName(xmlText(qualifiedName), 0) != 0 ||
        (!parts.prefix.empty() && uri.empty() && !isDeclaration))
        return E_FAIL;
    if (type.lVal == NODE_ATTRIBUTE) {
        *node = new DomAttribute(qualifiedName, uri, {});
        return S_OK;
    }
    if (type.lVal != NODE_ELEMENT)
        return E_INVALIDARG;
    xmlNode* const element =
        xmlNewDocNode(tree_->document(), nullptr, xmlText(parts.local), nullptr);
    if (!element)
        return E_OUTOFMEMORY;
    tree_->keepLoose(element);
    if (!uri.empty())
        element->ns =
            xmlNewNs(element, xmlText(uri), parts.prefix.empty() ? nullptr : xmlText(parts.prefix));
    *node = new DomNode(tree_, element);
    return S_OK;
}

HRESULT DomDocument::createProcessingInstruction(BSTR target, BSTR data, IXMLDOMNode** node) {
    if (!node)
        return E_POINTER;
    *node = nullptr;
    if (xmlValidateNCName(xmlText(textOf(target)), 0) != 0)
        return E_FAIL;
    xmlNode* const instruction =
        xmlNewDocPI(tree_->document(), xmlText(textOf(target)), xmlText(textOf(data)));
    if (!instruction)
        return E_OUTOFMEMORY;
    tree_->keepLoose(instruction);
    *node = new DomNode(tree_, instruction);
    return S_OK;
}

}  // namespace platform
