// The document behind the objects that stand for its nodes.
#pragma once

#include <libxml/tree.h>
#include <libxml/xpath.h>
#include <oleauto.h>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

class XmlTree {
public:
    // An empty document.
    XmlTree();
    ~XmlTree();
    XmlTree(const XmlTree&) = delete;
    XmlTree& operator=(const XmlTree&) = delete;

    xmlDoc* document() const { return document_; }
    xmlNode* root() const { return xmlDocGetRootElement(document_); }
    xmlNode* node() const { return reinterpret_cast<xmlNode*>(document_); }

    // False, and the document as it was, for a text that is no XML or declares a document type.
    bool load(std::string_view text, bool preservesWhiteSpace);
    // False for a text that is no list of declarations.
    bool setSelectionNamespaces(const std::string& declarations);
    // In document order; nothing for an expression that isn't valid.
    bool select(xmlNode* from, const std::string& expression, std::vector<xmlNode*>& nodes) const;

    // Nodes outside the document live as long as it does: objects may still stand for them.
    void keepLoose(xmlNode* node) { loose_.push_back(node); }
    void attach(xmlNode* child, xmlNode* parent);
    void remove(xmlNode* node);

    // The text after "<?xml ".
    std::string declaration;
    std::string serialize(bool withEncoding) const;

private:
    xmlDoc* document_;
    std::vector<xmlDoc*> former_;
    std::vector<xmlNode*> loose_;
    struct FreeContext {
        void operator()(xmlXPathContext* context) const;
    };
    // Kept, as making one takes longer than most selections. It knows the prefixes.
    std::unique_ptr<xmlXPathContext, FreeContext> context_;
};

inline const xmlChar* xmlText(const std::string& text) {
    return reinterpret_cast<const xmlChar*>(text.c_str());
}
inline std::string plainText(const xmlChar* text) {
    return text ? reinterpret_cast<const char*>(text) : std::string();
}
std::string serializeNode(xmlNode* node);

// The two halves of a name; an empty prefix when it has none.
struct XmlName {
    explicit XmlName(const std::string& qualifiedName);
    std::string prefix;
    std::string local;
};

}  // namespace platform
