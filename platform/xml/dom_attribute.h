#pragma once

#include "xml/dom_object.h"
#include "xml/xml_tree.h"

namespace platform {

// An attribute that is in no element yet, or one as an element's list tells it: declarations of
// namespaces are attributes here, which the tree keeps apart.
class DomAttribute : public DomObject<IXMLDOMAttribute> {
public:
    DomAttribute(const std::string& qualifiedName, std::string namespaceUri, std::string value)
        : name_(qualifiedName), namespaceUri_(std::move(namespaceUri)), value_(std::move(value)) {}

    HRESULT QueryInterface(const GUID& interfaceId, void** object) override;
    HRESULT put_text(BSTR text) override;
    HRESULT get_xml(BSTR* text) override;

    // Makes the element have it; replaces the one of its name.
    bool setOn(xmlNode* element) const;

protected:
    std::string nodeName() const override;
    std::string baseName() const override { return name_.local; }
    std::string prefix() const override { return name_.prefix; }
    std::string namespaceUri() const override { return namespaceUri_; }
    std::string typeName() const override { return "attribute"; }
    std::string content() const override { return value_; }
    bool hasValue() const override { return true; }

private:
    XmlName name_;
    std::string namespaceUri_;
    std::string value_;
};

}  // namespace platform
