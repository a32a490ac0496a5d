#include "printschema/ticket_handler.h"

#include <algorithm>

#include "foundation/text/text_conversion.h"
#include "foundation/text/xpath_text.h"

namespace {

std::u16string wide(const std::string& text) {
    const auto isAscii = [](char character) { return static_cast<signed char>(character) >= 0; };
    // Every code page has these as they are.
    if (std::ranges::all_of(text, isAscii))
        return {text.begin(), text.end()};
    return multiByteToWide(text, getUiCodePage());
}

// An element of the print schema by its "name", which may come from somebody else's ticket.
std::u16string named(const WCHAR* element, const std::string& name) {
    return element + (u"[@name=" + quoteXPathText(wide(name))) + u"]";
}

std::vector<std::string> attributesOf(const XmlDomNodes& nodes, const std::u16string& name) {
    std::vector<std::string> values;
    for (const XmlDomNode& node : nodes) {
        for (const XmlDomNode& attribute : getXmlAttributes(*node)) {
            if (readXmlText(*attribute, &IXMLDOMNode::get_nodeName) == name)
                values.push_back(wideToUtf8(readXmlText(*attribute, &IXMLDOMNode::get_text)));
        }
    }
    return values;
}

std::string lastText(const XmlDomNodes& nodes) {
    return nodes.empty() ? std::string()
                         : wideToUtf8(readXmlText(*nodes.back(), &IXMLDOMNode::get_text));
}

}  // namespace

std::unique_ptr<TicketHandler> TicketHandler::attach(IXMLDOMDocument2* document) {
    auto xml = XmlDomDocument::attach(document);
    if (!xml)
        return nullptr;
    std::unique_ptr<TicketHandler> handler(new TicketHandler(std::move(*xml)));
    handler->reloadNamespaces();
    return handler;
}

std::unique_ptr<TicketHandler> TicketHandler::createEmpty() {
    auto xml = XmlDomDocument::create();
    return xml ? std::unique_ptr<TicketHandler>(new TicketHandler(std::move(*xml))) : nullptr;
}

void TicketHandler::reloadNamespaces() {
    const XmlDomNode root = xml_.selectSingleNode(u"/*");
    if (!root)
        return;
    for (const XmlDomNode& attribute : getXmlAttributes(*root)) {
        if (readXmlText(*attribute, &IXMLDOMNode::get_prefix) == u"xmlns")
            prefixes_[wideToUtf8(readXmlText(*attribute, &IXMLDOMNode::get_text))] =
                wideToUtf8(readXmlText(*attribute, &IXMLDOMNode::get_baseName));
    }
}

bool TicketHandler::setNamespace(const std::string& declarations) {
    if (!xml_.setSelectionNamespaces(wide(declarations)))
        return false;
    reloadNamespaces();
    return true;
}

std::string TicketHandler::parameterInitValue(const std::string& parameter) const {
    return lastText(xml_.select(u"//" + named(u"psf:ParameterInit", parameter) + u"/psf:Value"));
}

std::string TicketHandler::scoredPropertyValue(const std::string& feature,
                                               const std::string& option,
                                               const std::string& property) const {
    return lastText(xml_.select(u"//" + named(u"psf:Feature", feature) + u"/" +
                                named(u"psf:Option", option) + u"/" +
                                named(u"psf:ScoredProperty", property) + u"/psf:Value"));
}

std::string TicketHandler::selectedText(const std::string& expression) const {
    return lastText(xml_.select(wide(expression)));
}

bool TicketHandler::hasSelection(const std::string& expression) const {
    return !xml_.select(wide(expression)).empty();
}

std::vector<std::string> TicketHandler::attributeValues(const std::string& expression,
                                                        const std::string& attribute) const {
    return attributesOf(xml_.select(wide(expression)), wide(attribute));
}

std::vector<std::string> TicketHandler::parameterInitNames() const {
    return attributesOf(xml_.select(u"//psf:ParameterInit"), u"name");
}

std::vector<std::string> TicketHandler::featureNames() const {
    return attributesOf(xml_.select(u"//psf:Feature"), u"name");
}

std::vector<std::string> TicketHandler::optionNames() const {
    return attributesOf(xml_.select(u"//psf:Option"), u"name");
}

std::vector<std::string> TicketHandler::optionNames(const std::string& feature) const {
    return attributesOf(xml_.select(u"//" + named(u"psf:Feature", feature) + u"/psf:Option"),
                        u"name");
}

std::vector<std::string> TicketHandler::propertyNames() const {
    return attributesOf(xml_.select(u"//psf:Property"), u"name");
}

std::vector<std::string> TicketHandler::scoredPropertyNames(const std::string& feature,
                                                            const std::string& option) const {
    return attributesOf(xml_.select(u"//" + named(u"psf:Feature", feature) + u"/" +
                                    named(u"psf:Option", option) + u"/psf:ScoredProperty"),
                        u"name");
}

bool TicketHandler::setProcessingInstruction(const std::string& data) {
    const bool isAppended = xml_.appendProcessingInstruction(u"xml", wide(data));
    reloadNamespaces();
    return isAppended;
}

// The parent and the new element, which isn't in it yet; both or none.
XmlDomNode TicketHandler::createChild(const std::string& parent, const std::string& name,
                                      const std::string& namespaceUri, XmlDomNode& element) {
    if (parent == "/" && xml_.selectSingleNode(u"/*"))
        return nullptr;
    XmlDomNode found = xml_.selectSingleNode(wide(parent));
    if (found)
        element = xml_.createElement(wide(name), wide(namespaceUri));
    return element ? std::move(found) : nullptr;
}

bool TicketHandler::appendElement(const std::string& parent, const std::string& name,
                                  const std::string& namespaceUri) {
    XmlDomNode element;
    const XmlDomNode target = createChild(parent, name, namespaceUri, element);
    return target && target->appendChild(element.get(), nullptr) == S_OK;
}

bool TicketHandler::appendElement(const std::string& parent, const std::string& name,
                                  const std::string& attribute, const std::string& value,
                                  const std::string& namespaceUri) {
    XmlDomNode element;
    const XmlDomNode target = createChild(parent, name, namespaceUri, element);
    return target && xml_.setAttribute(*element, wide(attribute), wide(value), {}) &&
           target->appendChild(element.get(), nullptr) == S_OK;
}

bool TicketHandler::setAttribute(const std::string& expression, const std::string& name,
                                 const std::string& value, const std::string& namespaceUri) {
    const XmlDomNode node = xml_.selectSingleNode(wide(expression));
    return node && xml_.setAttribute(*node, wide(name), wide(value), wide(namespaceUri));
}

bool TicketHandler::setText(const std::string& expression, const std::string& text) {
    const XmlDomNode node = xml_.selectSingleNode(wide(expression));
    return node && setXmlText(*node, utf8ToWide(text));
}

bool TicketHandler::deleteNodes(const std::string& expression) {
    return xml_.removeSelected(wide(expression));
}

bool TicketHandler::saveXml(const std::string& path) {
    return xml_.save(wide(path));
}

std::string TicketHandler::prefixOfUri(const std::string& uri) const {
    const auto found = prefixes_.find(uri);
    return found == prefixes_.end() ? std::string() : found->second;
}

std::string TicketHandler::uriOfPrefix(const std::string& prefix) const {
    const auto found =
        std::ranges::find(prefixes_, prefix, &decltype(prefixes_)::value_type::second);
    return found == prefixes_.end() ? std::string() : found->first;
}
