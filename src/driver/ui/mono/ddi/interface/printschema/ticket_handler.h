#pragma once

#include <map>

#include "printschema/xml_dom_document.h"

// A print ticket or a document of print capabilities as the scripts work on it. Texts are narrow:
// names, values and expressions in the code page of the user interface, what is read and what
// setText takes in UTF-8.
class TicketHandler {
public:
    // Null when there is no document. Changes go to the document itself.
    static std::unique_ptr<TicketHandler> attach(IXMLDOMDocument2* document);
    static std::unique_ptr<TicketHandler> createEmpty();

    ComPointer<IXMLDOMDocument2> document() const { return shareComponent(&xml_.document()); }

    // The declarations of the prefixes that expressions use; without them these select nothing.
    bool setNamespace(const std::string& declarations);
    std::string parameterInitValue(const std::string& parameter) const;
    std::string scoredPropertyValue(const std::string& feature, const std::string& option,
                                    const std::string& property) const;
    // Of the last node selected.
    std::string selectedText(const std::string& expression) const;
    bool hasSelection(const std::string& expression) const;
    std::vector<std::string> attributeValues(const std::string& expression,
                                             const std::string& attribute) const;
    std::vector<std::string> parameterInitNames() const;
    std::vector<std::string> featureNames() const;
    std::vector<std::string> optionNames() const;
    std::vector<std::string> optionNames(const std::string& feature) const;
    std::vector<std::string> propertyNames() const;
    std::vector<std::string> scoredPropertyNames(const std::string& feature,
                                                 const std::string& option) const;

    // The XML declaration.
    bool setProcessingInstruction(const std::string& data);
    // Below "/" there is one element only.
    bool appendElement(const std::string& parent, const std::string& name,
                       const std::string& namespaceUri);
    bool appendElement(const std::string& parent, const std::string& name,
                       const std::string& attribute, const std::string& value,
                       const std::string& namespaceUri);
    bool setAttribute(const std::string& expression, const std::string& name,
                      const std::string& value, const std::string& namespaceUri);
    bool setText(const std::string& expression, const std::string& text);
    bool deleteNodes(const std::string& expression);
    bool saveXml(const std::string& path);

    // As the root element declares them; empty for an unknown one.
    std::string prefixOfUri(const std::string& uri) const;
    std::string uriOfPrefix(const std::string& prefix) const;

    // The ticket brings another job code, which the conversion has to keep.
    void markJobCodeChanged() { jobCodeChanged_ = true; }
    bool jobCodeChanged() const { return jobCodeChanged_; }

private:
    explicit TicketHandler(XmlDomDocument xml) : xml_(std::move(xml)) {}
    void reloadNamespaces();
    XmlDomNode createChild(const std::string& parent, const std::string& name,
                           const std::string& namespaceUri, XmlDomNode& element);

    XmlDomDocument xml_;
    // Prefixes by URI.
    std::map<std::string, std::string> prefixes_;
    bool jobCodeChanged_ = false;
};
