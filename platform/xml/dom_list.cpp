#include "xml/dom_list.h"

#include "xml/dom_document.h"

namespace platform {

DomList::~DomList() {
    for (IXMLDOMNode* node : nodes_)
        node->Release();
}

HRESULT DomList::get_length(LONG* length) {
    if (!length)
        return E_POINTER;
    *length = static_cast<LONG>(nodes_.size());
    return S_OK;
}

HRESULT DomList::get_item(LONG index, IXMLDOMNode** node) {
    if (!node)
        return E_POINTER;
    *node = nullptr;
    if (index < 0 || static_cast<std::size_t>(index) >= nodes_.size())
        return S_FALSE;
    *node = nodes_[index];
    (*node)->AddRef();
    return S_OK;
}

HRESULT DomSelection::QueryInterface(const GUID& interfaceId, void** object) {
    if (!object || interfaceId != IID_IXMLDOMSelection)
        return ComObject::QueryInterface(interfaceId, object);
    *object = static_cast<IXMLDOMSelection*>(this);
    AddRef();
    return S_OK;
}

HRESULT DomSelection::get_length(LONG* length) {
    if (!length)
        return E_POINTER;
    *length = static_cast<LONG>(nodes_.size());
    return S_OK;
}

HRESULT DomSelection::get_item(LONG index, IXMLDOMNode** node) {
    if (!node)
        return E_POINTER;
    *node = nullptr;
    if (index < 0 || static_cast<std::size_t>(index) >= nodes_.size())
        return S_FALSE;
    *node = createDomNode(tree_, nodes_[index]);
    return S_OK;
}

HRESULT DomSelection::removeAll() {
    for (xmlNode* node : nodes_)
        if (node != tree_->node() && node->parent)
            tree_->remove(node);
    nodes_.clear();
    return S_OK;
}

}  // namespace platform
