#include "database/interface/caps_extension.h"

#include "database/interface/caps_database.h"
#include "database/interface/extension_host.h"
#include "database/interface/result_lists.h"
#include "foundation/text/strings.h"
#include "input/value_query.h"
#include "model/item_table.h"

namespace {

CDB_Item_S* queryItem(CapsDatabase* database, const WCHAR* itemName) try {
    CapsItem* item = database && itemName ? database->items().find(itemName) : nullptr;
    return item ? makeItemNode(item->detail()) : nullptr;
} catch (...) {
    return nullptr;
}

// One record for each node of a list.
template <class Node, class Convert>
auto convertList(const Node* node, Convert convert) {
    std::vector<decltype(convert(*node))> records;
    for (; node; node = node->next)
        records.push_back(convert(*node));
    return records;
}

ConstraintRule convertRule(const ExtensionRule_S& rule) {
    return {rule.inForce == 1,
            convertList(rule.conditions,
                        [](const ExtensionCondition_S& condition) {
                            return OptionInfo{
                                textOrEmpty(condition.itemName), textOrEmpty(condition.value),
                                textOrEmpty(condition.operation), condition.hidden == 1};
                        }),
            {}};
}

OptionDetail convertOption(const ExtensionOption_S& option) {
    OptionDetail detail;
    detail.name = textOrEmpty(option.name);
    detail.displayText = textOrEmpty(option.displayText);
    detail.constrained = option.constrained == 1;
    detail.values = convertList(
        option.values, [](const CDB_DataValue_S& value) { return textOrEmpty(value.value); });
    detail.rules = convertList(option.rules, convertRule);
    return detail;
}

KindData convertKindData(std::u16string_view kind, const void* data) {
    if (kind == u"pickone")
        return convertList(static_cast<const ExtensionOption_S*>(data), convertOption);
    if (!data)
        return {};
    if (kind == u"string") {
        const auto& info = *static_cast<const CDB_StringInfo_S*>(data);
        return StringLimits{static_cast<DWORD>(info.minimumLength),
                            static_cast<DWORD>(info.maximumLength),
                            textOrEmpty(info.characterType),
                            info.reserved == 1,
                            info.required == 1,
                            info.asPossible == 1};
    }
    if (kind == u"range") {
        const auto& info = *static_cast<const CDB_RangeInfo_S*>(data);
        return RangeLimits{info.minimum, info.maximum, info.step, info.magnification};
    }
    if (kind == u"table") {
        const auto& info = *static_cast<const CDB_TableInfo_S*>(data);
        return TableLimits{info.minimumRows, info.maximumRows, textOrEmpty(info.columns),
                           info.flag == 1};
    }
    return {};
}

// What a module returned; it goes back whatever happens.
template <class Node>
class ModuleNode {
public:
    ModuleNode(CapsExtensionHost& host, const std::u16string& module, Node* node)
        : host_(host), module_(module), node_(node) {}
    ~ModuleNode() { host_.releaseNode(module_.c_str(), node_); }
    ModuleNode(const ModuleNode&) = delete;
    ModuleNode& operator=(const ModuleNode&) = delete;

    const Node* get() const { return node_; }

private:
    CapsExtensionHost& host_;
    const std::u16string& module_;
    Node* node_;
};

}  // namespace

void CapsExtension::open(CapsDatabase& database, const std::u16string& modelName,
                         const PrinterInfoAccessor& printer) {
    if (opened_)
        return;
    CDB_ExtensionConnection_S connection{};
    printer.connectExtension(modelName, &database, &connection);
    const CapsExtensionCallbacks_S callbacks{makeValueQuery(&database), queryItem, CDB_ReleaseList};
    host_.open(name_.c_str(), &callbacks);
    opened_ = true;
}

void CapsExtension::close() {
    host_.close(name_.c_str());
    opened_ = false;
}

bool CapsExtension::notify(DWORD argument) {
    if (opened_)
        host_.notify(name_.c_str(), argument);
    return opened_;
}

std::vector<ExtensionItemDefinition> CapsExtension::itemDefinitions() const {
    if (!opened_)
        return {};
    const ModuleNode list(host_, name_, host_.itemDefinitions(name_.c_str()));
    return convertList(list.get(), [](const ExtensionItemDefinition_S& node) {
        ExtensionItemDefinition definition;
        definition.name = textOrEmpty(node.name);
        definition.defaultValue = textOrEmpty(node.defaultValue);
        definition.hidden = node.hidden == 1;
        definition.order = node.order;
        definition.kind = textOrEmpty(node.kind);
        definition.resettable = node.resettable == 1;
        return definition;
    });
}

ItemDetail CapsExtension::itemDetail(const std::u16string& itemName) const {
    if (!opened_)
        return {};
    ItemDetail detail;
    detail.name = itemName;
    const ModuleNode node(host_, name_, host_.itemDetail(name_.c_str(), itemName.c_str()));
    if (const ExtensionItem_S* item = node.get()) {
        detail.currentValue = textOrEmpty(item->currentValue);
        detail.constrained = item->constrained == 1;
        detail.hidden = item->hidden == 1;
        detail.kindName = textOrEmpty(item->kind);
        detail.kindData = convertKindData(detail.kindName, item->kindData);
        detail.optionCount = item->optionCount;
        detail.rules = convertList(item->rules, convertRule);
    }
    return detail;
}

std::u16string CapsExtension::currentValue(const std::u16string& itemName) const {
    if (!opened_)
        return {};
    const ModuleNode node(host_, name_, host_.itemDetail(name_.c_str(), itemName.c_str()));
    return node.get() ? textOrEmpty(node.get()->currentValue) : std::u16string();
}

bool CapsExtension::setItemValue(const std::u16string& itemName, std::u16string_view value) {
    return opened_ &&
           host_.setItemValue(name_.c_str(), itemName.c_str(), std::u16string(value).c_str()) == 1;
}

bool CapsExtension::evaluateItem(const std::u16string& itemName) {
    DWORD changed = 0;
    if (opened_)
        host_.evaluateItem(name_.c_str(), itemName.c_str(), &changed);
    return changed == 1;
}

CapsExtensions createCapsExtensions(CapsExtensionHost* host) {
    CapsExtensions extensions;
    if (!host)
        return extensions;
    const auto release = [host](ExtensionName_S* names) { host->releaseNames(names); };
    const std::unique_ptr<ExtensionName_S, decltype(release)> names(host->extensionNames(),
                                                                    release);
    for (const ExtensionName_S* node = names.get(); node; node = node->next)
        extensions.push_back(std::make_unique<CapsExtension>(textOrEmpty(node->name), *host));
    return extensions;
}
