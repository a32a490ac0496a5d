#pragma once

#include <vector>

#include "xml/dom_object.h"
#include "xml/xml_tree.h"

namespace platform {

// Nodes that stand in no document as a list.
class DomList : public ComObject<IXMLDOMNodeList> {
public:
    ~DomList() override;
    // Takes the reference over.
    void add(IXMLDOMNode* node) { nodes_.push_back(node); }

    HRESULT get_length(LONG* length) override;
    HRESULT get_item(LONG index, IXMLDOMNode** node) override;

private:
    std::vector<IXMLDOMNode*> nodes_;
};

// What an expression selected.
class DomSelection : public ComObject<IXMLDOMSelection> {
public:
    DomSelection(std::shared_ptr<XmlTree> tree, std::vector<xmlNode*> nodes)
        : tree_(std::move(tree)), nodes_(std::move(nodes)) {}

    HRESULT QueryInterface(const GUID& interfaceId, void** object) override;
    HRESULT get_length(LONG* length) override;
    HRESULT get_item(LONG index, IXMLDOMNode** node) override;
    HRESULT removeAll() override;

private:
    std::shared_ptr<XmlTree> tree_;
    std::vector<xmlNode*> nodes_;
};

}  // namespace platform
