#include "xml/dom_attribute.h"

#include <libxml/entities.h>

#include <memory>

namespace platform {

HRESULT DomAttribute::QueryInterface(const GUID& interfaceId, void** object) {
    if (!object || interfaceId != IID_IXMLDOMAttribute)
        return ComObject::QueryInterface(interfaceId, object);
    *object = static_cast<IXMLDOMAttribute*>(this);
    AddRef();
    return S_OK;
}

std::string DomAttribute::nodeName() const {
    return name_.prefix.empty() ? name_.local : name_.prefix + ":" + name_.local;
}

HRESULT DomAttribute::put_text(BSTR text) {
    value_ = textOf(text);
    return S_OK;
}

HRESULT DomAttribute::get_xml(BSTR* text) {
    const std::unique_ptr<xmlChar, decltype(xmlFree)> value(
        xmlEncodeSpecialChars(nullptr, xmlText(value_)), xmlFree);
    return giveText(nodeName() + "=\"" + plainText(value.get()) + "\"", text);
}

bool DomAttribute::setOn(xmlNode* element) const {
    if (name_.prefix == "xmlns" || (name_.prefix.empty() && name_.local == "xmlns")) {
        const xmlChar* prefix = name_.prefix.empty() ? nullptr : xmlText(name_.local);
        for (const xmlNs* space = element->nsDef; space; space = space->next)
            if (xmlStrEqual(space->prefix, prefix))
                return xmlStrEqual(space->href, xmlText(value_));
        return xmlNewNs(element, xmlText(value_), prefix) != nullptr;
    }
    if (name_.prefix.empty())
        return xmlSetNsProp(element, nullptr, xmlText(name_.local), xmlText(value_)) != nullptr;
    xmlNs* space = xmlSearchNs(element->doc, element, xmlText(name_.prefix));
    if (!space || !xmlStrEqual(space->href, xmlText(namespaceUri_)))
        space = xmlNewNs(element, xmlText(namespaceUri_), xmlText(name_.prefix));
    return space && xmlSetNsProp(element, space, xmlText(name_.local), xmlText(value_)) != nullptr;
}

}  // namespace platform
