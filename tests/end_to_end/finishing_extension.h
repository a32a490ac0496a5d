#pragma once

#include <map>
#include <string>
#include <vector>

#include "database/interface/extension_host.h"

// Plays the modules that add items to the capabilities database: "finishing", which has one item of
// each kind, and "idle", which has none. The binding follows the database's item "duplex".
class FinishingExtension : public CapsExtensionHost {
public:
    ExtensionName_S* extensionNames() override;
    void releaseNames(ExtensionName_S* names) override;
    void open(const WCHAR* module, const CapsExtensionCallbacks_S* callbacks) override;
    void close(const WCHAR* module) override;
    ExtensionItemDefinition_S* itemDefinitions(const WCHAR* module) override;
    DWORD setItemValue(const WCHAR* module, const WCHAR* itemName, const WCHAR* value) override;
    ExtensionItem_S* itemDetail(const WCHAR* module, const WCHAR* itemName) override;
    void evaluateItem(const WCHAR* module, const WCHAR* itemName, DWORD* changed) override;
    void notify(const WCHAR* module, DWORD argument) override;
    void releaseNode(const WCHAR* module, void* node) override;

    std::map<std::u16string, std::u16string> values{
        {u"binding", u"none"}, {u"bindingmargin", u"5"}, {u"spinetext", u""}, {u"inserts", u""}};
    std::vector<std::u16string> calls;  // what opened, closed and notified
    int nodesInUse = 0;

private:
    template <class Node>
    Node* lend(Node& node);

    CapsExtensionCallbacks_S callbacks_{};
};
