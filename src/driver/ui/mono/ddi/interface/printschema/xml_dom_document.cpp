#include "printschema/xml_dom_document.h"

namespace {

struct FreeText {
    void operator()(WCHAR* text) const { SysFreeString(text); }
};
// A text as the service takes it.
class ServiceText {
public:
    explicit ServiceText(const std::u16string& text) : text_(SysAllocString(text.c_str())) {}
    operator BSTR() const { return text_.get(); }
    VARIANT variant() const {
        VARIANT value{VT_BSTR, {}};
        value.bstrVal = text_.get();
        return value;
    }

private:
    std::unique_ptr<WCHAR, FreeText> text_;
};

XmlDomNodes readList(const ComPointer<IXMLDOMNodeList>& list) {
    XmlDomNodes nodes;
    LONG length = 0;
    if (!list || FAILED(list->get_length(&length)))
        return nodes;
    for (LONG index = 0; index < length; ++index) {
        if (auto node = receive<IXMLDOMNode>(
                [&](IXMLDOMNode** item) { return list->get_item(index, item); }))
            nodes.push_back(std::move(node));
    }
    return nodes;
}

}  // namespace

std::u16string readXmlText(IXMLDOMNode& node, HRESULT (IXMLDOMNode::*property)(BSTR*)) {
    BSTR text = nullptr;
    const HRESULT result = (node.*property)(&text);
    const std::unique_ptr<WCHAR, FreeText> owner(text);
    return SUCCEEDED(result) && text ? text : std::u16string();
}

bool setXmlText(IXMLDOMNode& node, const std::u16string& text) {
    return node.put_text(ServiceText(text)) == S_OK;
}

XmlDomNodes getXmlAttributes(IXMLDOMNode& node) {
    return readList(receive<IXMLDOMNodeList>(
        [&](IXMLDOMNodeList** list) { return node.get_attributes(list); }));
}

XmlDomDocument::XmlDomDocument(ComPointer<IXMLDOMDocument2> document)
    : document_(std::move(document)) {
    document_->put_preserveWhiteSpace(VARIANT_TRUE);
    setProperty(u"SelectionLanguage", u"XPath");
}

std::optional<XmlDomDocument> XmlDomDocument::create() {
    // Not taken back: the caller gets the document, and goes on working with it on this thread.
    CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);
    auto document = receive<IXMLDOMDocument2>([](IXMLDOMDocument2** created) {
        return CoCreateInstance(CLSID_DOMDocument60, nullptr, CLSCTX_ALL, IID_IXMLDOMDocument2,
                                reinterpret_cast<LPVOID*>(created));
    });
    if (!document)
        return std::nullopt;
    return XmlDomDocument(std::move(document));
}

std::optional<XmlDomDocument> XmlDomDocument::attach(IXMLDOMDocument2* document) {
    if (!document)
        return std::nullopt;
    return XmlDomDocument(shareComponent(document));
}

bool XmlDomDocument::setProperty(const WCHAR* name, const std::u16string& value) {
    const ServiceText text(value);
    return document_->setProperty(ServiceText(name), text.variant()) == S_OK;
}

bool XmlDomDocument::setSelectionNamespaces(const std::u16string& declarations) {
    return setProperty(u"SelectionNamespaces", declarations);
}

XmlDomNodes XmlDomDocument::select(const std::u16string& expression) const {
    return readList(receive<IXMLDOMNodeList>([&](IXMLDOMNodeList** list) {
        return document_->selectNodes(ServiceText(expression), list);
    }));
}

XmlDomNode XmlDomDocument::selectSingleNode(const std::u16string& expression) const {
    return receive<IXMLDOMNode>([&](IXMLDOMNode** node) {
        return document_->selectSingleNode(ServiceText(expression), node);
    });
}

bool XmlDomDocument::removeSelected(const std::u16string& expression) {
    const auto list = receive<IXMLDOMNodeList>([&](IXMLDOMNodeList** found) {
        return document_->selectNodes(ServiceText(expression), found);
    });
    const auto selection = receive<IXMLDOMSelection>([&](IXMLDOMSelection** found) {
        return list ? list->QueryInterface(IID_IXMLDOMSelection, reinterpret_cast<void**>(found))
                    : E_FAIL;
    });
    return selection && selection->removeAll() == S_OK;
}

bool XmlDomDocument::appendProcessingInstruction(const std::u16string& target,
                                                 const std::u16string& data) {
    const auto instruction = receive<IXMLDOMNode>([&](IXMLDOMNode** node) {
        return document_->createProcessingInstruction(ServiceText(target), ServiceText(data), node);
    });
    return instruction && document_->appendChild(instruction.get(), nullptr) == S_OK;
}

XmlDomNode XmlDomDocument::createNode(LONG type, const std::u16string& name,
                                      const std::u16string& namespaceUri) {
    VARIANT kind{VT_I4, {}};
    kind.lVal = type;
    return receive<IXMLDOMNode>([&](IXMLDOMNode** node) {
        return document_->createNode(kind, ServiceText(name), ServiceText(namespaceUri), node);
    });
}

XmlDomNode XmlDomDocument::createElement(const std::u16string& name,
                                         const std::u16string& namespaceUri) {
    return createNode(NODE_ELEMENT, name, namespaceUri);
}

bool XmlDomDocument::setAttribute(IXMLDOMNode& element, const std::u16string& name,
                                  const std::u16string& value, const std::u16string& namespaceUri) {
    const auto target = receive<IXMLDOMElement>([&](IXMLDOMElement** found) {
        return element.QueryInterface(IID_IXMLDOMElement, reinterpret_cast<void**>(found));
    });
    const XmlDomNode node = createNode(NODE_ATTRIBUTE, name, namespaceUri);
    if (!target || !node || node->put_nodeValue(ServiceText(value).variant()) != S_OK)
        return false;
    const auto attribute = receive<IXMLDOMAttribute>([&](IXMLDOMAttribute** found) {
        return node->QueryInterface(IID_IXMLDOMAttribute, reinterpret_cast<void**>(found));
    });
    return attribute && target->setAttributeNode(attribute.get(), nullptr) == S_OK;
}

bool XmlDomDocument::save(const std::u16string& path) {
    return !path.empty() && document_->save(ServiceText(path).variant()) == S_OK;
}
