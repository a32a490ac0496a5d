// What all objects of a document share.
#pragma once

#include <msxml6.h>

#include "com/object.h"
#include "text/utf.h"

namespace platform {

// S_FALSE and a null for the empty text.
inline HRESULT giveText(const std::string& text, BSTR* output) {
    if (!output)
        return E_POINTER;
    *output = text.empty() ? nullptr : SysAllocString(toWide(text).c_str());
    return text.empty() ? S_FALSE : *output ? S_OK : E_OUTOFMEMORY;
}

inline std::string textOf(BSTR text) {
    return text ? toUtf8(text) : std::string();
}

// A node that answers what it is by one operation, and otherwise can nothing.
template <class Interface>
class DomObject : public ComObject<Interface> {
public:
    HRESULT get_nodeName(BSTR* name) override { return giveText(nodeName(), name); }
    HRESULT get_baseName(BSTR* name) override { return giveText(baseName(), name); }
    HRESULT get_prefix(BSTR* text) override { return giveText(prefix(), text); }
    HRESULT get_namespaceURI(BSTR* uri) override { return giveText(namespaceUri(), uri); }
    HRESULT get_nodeTypeString(BSTR* type) override { return giveText(typeName(), type); }
    HRESULT get_text(BSTR* text) override {
        if (!text)
            return E_POINTER;
        *text = SysAllocString(toWide(content()).c_str());
        return *text ? S_OK : E_OUTOFMEMORY;
    }
    HRESULT put_text(BSTR) override { return E_FAIL; }
    HRESULT get_nodeValue(VARIANT* value) override {
        if (!value)
            return E_POINTER;
        value->vt = hasValue() ? VT_BSTR : VT_NULL;
        return hasValue() ? get_text(&value->bstrVal) : S_FALSE;
    }
    HRESULT put_nodeValue(VARIANT value) override {
        return hasValue() && value.vt == VT_BSTR ? put_text(value.bstrVal) : E_FAIL;
    }
    HRESULT hasChildNodes(VARIANT_BOOL* hasChildren) override {
        if (!hasChildren)
            return E_POINTER;
        *hasChildren = VARIANT_FALSE;
        return S_FALSE;
    }
    HRESULT get_attributes(IXMLDOMNodeList** attributes) override {
        return giveNothing(attributes);
    }
    HRESULT appendChild(IXMLDOMNode*, IXMLDOMNode**) override { return E_FAIL; }
    HRESULT selectSingleNode(BSTR, IXMLDOMNode** node) override { return giveNothing(node); }
    HRESULT selectNodes(BSTR, IXMLDOMNodeList** nodes) override { return giveNothing(nodes); }

protected:
    virtual std::string nodeName() const = 0;
    virtual std::string baseName() const { return {}; }
    virtual std::string prefix() const { return {}; }
    virtual std::string namespaceUri() const { return {}; }
    virtual std::string typeName() const = 0;
    virtual std::string content() const = 0;
    virtual bool hasValue() const { return false; }

    template <class Object>
    static HRESULT giveNothing(Object** object) {
        if (!object)
            return E_POINTER;
        *object = nullptr;
        return S_FALSE;
    }
};

}  // namespace platform
