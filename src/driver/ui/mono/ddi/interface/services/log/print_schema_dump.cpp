#include "services/log/print_schema_dump.h"

#include <libxml/parser.h>

#include <memory>

#include "foundation/capabilities/secret_features.h"
#include "foundation/text/text_conversion.h"

namespace {

std::string textOf(const xmlChar* text) {
    return text ? reinterpret_cast<const char*>(text) : "";
}

std::string attributeValue(const xmlAttr* attribute) {
    const std::unique_ptr<xmlChar, decltype(xmlFree)> value(
        xmlNodeListGetString(attribute->doc, attribute->children, 1), xmlFree);
    return textOf(value.get());
}

bool namesUsersText(const xmlNode* element) {
    for (const xmlAttr* attribute = element->properties; attribute; attribute = attribute->next) {
        // The document chooses the prefix.
        const std::u16string name = utf8ToWide(attributeValue(attribute));
        if (secrecyOf(std::u16string_view(name).substr(name.rfind(u':') + 1)) != Secrecy::None)
            return true;
    }
    return false;
}

template <class Node>
std::string qualifiedName(const Node* node) {
    const std::string name = textOf(node->name);
    return node->ns && node->ns->prefix ? textOf(node->ns->prefix) + ":" + name : name;
}

std::string masked(std::string text) {
    const bool isBlank = text.find_first_not_of(" \t\r\n") == text.npos;
    return isBlank ? text : std::string(text.size(), '*');
}

// `isMasked`: some element above is about a text of the user.
void render(const xmlNode* node, bool isMasked, std::string& output) {
    if (node->type == XML_TEXT_NODE || node->type == XML_CDATA_SECTION_NODE ||
        node->type == XML_COMMENT_NODE) {
        const std::string text = textOf(node->content);
        output += isMasked ? masked(text) : text;
    }
    if (node->type != XML_ELEMENT_NODE)
        return;
    const std::string name = qualifiedName(node);
    output += "<" + name + " ";
    for (const xmlNs* space = node->nsDef; space; space = space->next)
        if (space->prefix && space->href)
            output += "xmlns:" + textOf(space->prefix) + "=\"" + textOf(space->href) + "\" ";
    if (const xmlAttr* const first = node->properties)
        output += qualifiedName(first) + "=\"" + attributeValue(first) + "\"";
    if (!node->children) {
        output += " />";
        return;
    }
    output += ">";
    isMasked = isMasked || namesUsersText(node);
    for (const xmlNode* child = node->children; child; child = child->next)
        render(child, isMasked, output);
    output += "</" + name + ">";
}

std::string readXml(IXMLDOMDocument2& document) {
    BSTR text = nullptr;
    if (document.get_xml(&text) != S_OK || !text)
        return {};
    const std::unique_ptr<WCHAR, decltype(&SysFreeString)> owner(text, &SysFreeString);
    return wideToUtf8(text);
}

}  // namespace

std::u16string dumpPrintSchemaDocument(IXMLDOMDocument2* document) {
    if (!document)
        return {};
    const std::string text = readXml(*document);
    const std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> parsed(
        text.empty() ? nullptr
                     : xmlReadMemory(text.data(), static_cast<int>(text.size()), "", "UTF-8",
                                     XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING),
        &xmlFreeDoc);
    std::string output;
    if (const xmlNode* const root = parsed ? xmlDocGetRootElement(parsed.get()) : nullptr) {
        render(root, false, output);
        output += "\n";
    }
    return u"[PT/PC_START]\n" + utf8ToWide(output) + u"[PT/PC_END]\n";
}
