// XML documents as the database reads them: parsed from memory, walked with a cursor or selected
// from with XPath, and changed in memory only.
#pragma once

#include <memory>
#include <vector>

#include "foundation/system/basic_types.h"
#include "foundation/text/xpath_text.h"
#include "input/xml_value.h"

struct _xmlDoc;
struct _xmlNode;

// One element of a document; valid as long as the document.
class XmlNodeRecord {
public:
    explicit XmlNodeRecord(_xmlNode* node) : node_(node) {}

    std::u16string elementName() const;
    XmlValue attributeValue(std::u16string_view name) const;
    // Empty when absent.
    std::u16string attributeText(std::u16string_view name) const {
        return attributeValue(name).text();
    }
    // The child elements of that name, in document order.
    std::vector<XmlNodeRecord> children(std::u16string_view name) const;

private:
    friend class XmlDocument;

    _xmlNode* node_;
};

class XmlDocument {
public:
    ~XmlDocument();
    XmlDocument(const XmlDocument&) = delete;
    XmlDocument& operator=(const XmlDocument&) = delete;

    // The cursor stands on the root element at first. It also stops at texts and comments, which
    // have no name and no attributes; a move that finds nothing leaves it where it is.
    void moveToRoot();
    bool moveToFirstChild();
    bool moveToNextSibling();
    bool isNotElement() const;
    std::u16string nodeName() const;
    XmlValue attribute(std::u16string_view name) const;

    // The elements that an XPath expression selects; none for a wrong expression.
    std::vector<XmlNodeRecord> select(const std::u16string& path) const;

    // Copies of the other document's elements. "here" and "there" are XPath expressions.
    bool appendCurrentOf(const XmlDocument& other);
    bool appendSelected(const std::u16string& here, const std::u16string& there,
                        const XmlDocument& other);
    bool replaceCurrentWith(const XmlDocument& other);
    bool replaceSelected(const std::u16string& here, const std::u16string& there,
                         const XmlDocument& other);
    // Adds what is missing; children are matched by the value of their key attribute.
    bool mergeSelected(const std::u16string& here, const std::u16string& there,
                       const XmlDocument& other, const std::u16string& keyAttribute);

private:
    friend std::unique_ptr<XmlDocument> createXmlDocument(const Bytes& bytes);
    XmlDocument(_xmlDoc* document, _xmlNode* root);
    bool replace(_xmlNode* target, const _xmlNode* source);

    _xmlDoc* document_;
    _xmlNode* cursor_;
    // Nodes that were replaced: a cursor or a selection may still stand on them.
    std::vector<_xmlNode*> replaced_;
};

// The path of one of the elements that a path selects below one parent, counted from 1.
std::u16string indexedPath(const std::u16string& path, std::size_t position);

// Null when the bytes are no well-formed document.
std::unique_ptr<XmlDocument> createXmlDocument(const Bytes& bytes);
