#include "database/interface/result_lists.h"

#include <algorithm>
#include <memory>

#include "database/interface/stream_memory.h"

namespace {

// Conditions on these items are the database's own and never shown.
constexpr std::u16string_view generatedItemPrefix = u"geneinneritem_";

template <class Node>
constexpr DWORD tagOf = 0;
template <>
constexpr DWORD tagOf<CDB_Name_S> = cdbTag("NAME");
template <>
constexpr DWORD tagOf<CDB_DataValue_S> = cdbTag("DTVL");
template <>
constexpr DWORD tagOf<CDB_DataItem_S> = cdbTag("DTIT");
template <>
constexpr DWORD tagOf<CDB_DataItemInfo_S> = cdbTag("DTIN");
template <>
constexpr DWORD tagOf<CDB_Condition_S> = cdbTag("CNDL");
template <>
constexpr DWORD tagOf<CDB_ConstraintRule_S> = cdbTag("CSRL");
template <>
constexpr DWORD tagOf<CDB_PickOneElement_S> = cdbTag("PICK");
template <>
constexpr DWORD tagOf<CDB_PickOneElementInfo_S> = cdbTag("POEI");
template <>
constexpr DWORD tagOf<CDB_RangeInfo_S> = cdbTag("RANG");
template <>
constexpr DWORD tagOf<CDB_StringInfo_S> = cdbTag("STRN");
template <>
constexpr DWORD tagOf<CDB_TableInfo_S> = cdbTag("TABL");
template <>
constexpr DWORD tagOf<CDB_Item_S> = cdbTag("ITEM");
template <>
constexpr DWORD tagOf<CDB_ItemStaticInfo_S> = cdbTag("ITIN");

template <class Node>
void releaseList(Node* node);

void releaseFields(const CDB_Name_S& node) {
    CDB_ReleaseStream(node.name);
}

void releaseFields(const CDB_DataValue_S& node) {
    CDB_ReleaseStream(node.value);
}

void releaseFields(const CDB_DataItem_S& node) {
    CDB_ReleaseStream(node.type);
    CDB_ReleaseStream(node.value);
}

void releaseFields(const CDB_DataItemInfo_S& node) {
    CDB_ReleaseStream(node.type);
}

void releaseFields(const CDB_Condition_S& node) {
    CDB_ReleaseStream(node.itemName);
    CDB_ReleaseStream(node.operation);
    CDB_ReleaseStream(node.value);
}

void releaseFields(const CDB_ConstraintRule_S& node) {
    releaseList(node.conditions);
    CDB_ReleaseStream(node.text);
}

void releaseFields(const CDB_PickOneElement_S& node) {
    CDB_ReleaseStream(node.name);
    CDB_ReleaseStream(node.displayText);
    releaseList(node.dataValues);
    releaseList(node.constraints);
}

void releaseFields(const CDB_PickOneElementInfo_S& node) {
    CDB_ReleaseStream(node.name);
    CDB_ReleaseStream(node.displayText);
    releaseList(node.dataValues);
}

template <class Node>
void releaseList(Node* node) {
    while (node) {
        Node* next = node->next;
        releaseFields(*node);
        delete node;
        node = next;
    }
}

void releaseKindData(void* kindData) {
    if (!kindData)
        return;
    switch (*static_cast<const DWORD*>(kindData)) {
        case tagOf<CDB_PickOneElement_S>:
            return releaseList(static_cast<CDB_PickOneElement_S*>(kindData));
        case tagOf<CDB_RangeInfo_S>:
            return delete static_cast<CDB_RangeInfo_S*>(kindData);
        case tagOf<CDB_StringInfo_S>: {
            auto* info = static_cast<CDB_StringInfo_S*>(kindData);
            CDB_ReleaseStream(info->characterType);
            return delete info;
        }
        case tagOf<CDB_TableInfo_S>: {
            auto* info = static_cast<CDB_TableInfo_S*>(kindData);
            CDB_ReleaseStream(info->columns);
            return delete info;
        }
    }
}

void releaseNode(CDB_Item_S* item) {
    CDB_ReleaseStream(item->name);
    CDB_ReleaseStream(item->displayText);
    CDB_ReleaseStream(item->currentValue);
    CDB_ReleaseStream(item->resetValue);
    CDB_ReleaseStream(item->kind);
    releaseKindData(item->kindData);
    releaseList(item->constraints);
    delete item;
}

void releaseNode(CDB_ItemStaticInfo_S* info) {
    CDB_ReleaseStream(info->name);
    CDB_ReleaseStream(info->displayText);
    CDB_ReleaseStream(info->kind);
    releaseList(info->dataItems);
    releaseList(info->options);
    delete info;
}

// What is half built goes away with its owner when memory runs out.
struct NodeDeleter {
    template <class Node>
    void operator()(Node* node) const {
        if constexpr (requires { node->next; })
            releaseList(node);
        else
            releaseNode(node);
    }
};
template <class Node>
using NodeOwner = std::unique_ptr<Node, NodeDeleter>;

template <class Node>
Node* newNode() {
    Node* node = new Node{};
    node->tag = tagOf<Node>;
    return node;
}

// `fill` copies one record into its node; each field is the node's as soon as it is set.
template <class Node, class Record, class Fill>
Node* makeList(const std::vector<Record>& records, Fill fill) {
    NodeOwner<Node> head;
    Node* last = nullptr;
    for (const Record& record : records) {
        Node* node = newNode<Node>();
        if (last)
            last->next = node;
        else
            head.reset(node);
        last = node;
        fill(*node, record);
    }
    return head.release();
}

CDB_DataValue_S* makeDataValueList(const WideStrings& values) {
    return makeList<CDB_DataValue_S>(
        values, [](auto& node, const std::u16string& value) { node.value = copyToStream(value); });
}

CDB_ConstraintRule_S* makeConstraintList(const std::vector<ConstraintRule>& rules) {
    return makeList<CDB_ConstraintRule_S>(rules, [](auto& node, const ConstraintRule& rule) {
        node.inForce = rule.inForce;
        node.conditions =
            makeList<CDB_Condition_S>(rule.conditions, [](auto& condition, const OptionInfo& info) {
                condition.itemName = copyToStream(info.itemName);
                condition.operation = copyToStream(info.operation);
                condition.value = copyToStream(info.value);
                condition.hidden = info.hidden;
            });
        if (!rule.text.empty())
            node.text = copyToStream(rule.text);
    });
}

std::vector<ConstraintRule> withoutGeneratedItems(const std::vector<ConstraintRule>& rules) {
    std::vector<ConstraintRule> shown;
    for (const ConstraintRule& rule : rules) {
        ConstraintRule& copy = shown.emplace_back();
        copy.inForce = rule.inForce;
        std::ranges::copy_if(
            rule.conditions, std::back_inserter(copy.conditions), [](const OptionInfo& condition) {
                return condition.itemName.find(generatedItemPrefix) == std::u16string::npos;
            });
    }
    return shown;
}

struct ShownOption {
    const OptionDetail* detail;
    std::vector<ConstraintRule> rules;
};

// An option that only generated items rule out is one that this printer can never offer.
std::vector<ShownOption> shownOptions(const std::vector<OptionDetail>& options) {
    std::vector<ShownOption> shown;
    for (const OptionDetail& option : options) {
        std::vector<ConstraintRule> rules = withoutGeneratedItems(option.rules);
        const bool neverOffered =
            option.constrained && std::ranges::any_of(rules, [](const ConstraintRule& rule) {
                return rule.conditions.empty();
            });
        if (!neverOffered)
            shown.push_back({&option, std::move(rules)});
    }
    return shown;
}

// Sets an item's kind data from the description that its kind has.
struct KindDataMaker {
    CDB_Item_S& item;

    void operator()(std::monostate) const {}

    void operator()(const std::vector<OptionDetail>& options) const {
        item.kindData = makeList<CDB_PickOneElement_S>(
            shownOptions(options), [](auto& node, const ShownOption& option) {
                node.name = copyToStream(option.detail->name);
                node.displayText = copyToStream(option.detail->displayText);
                node.constrained = option.detail->constrained;
                node.locked = option.detail->locked;
                node.dataValues = makeDataValueList(option.detail->values);
                node.constraints = makeConstraintList(option.rules);
            });
    }

    void operator()(const RangeLimits& limits) const {
        auto* info = newNode<CDB_RangeInfo_S>();
        item.kindData = info;
        info->minimum = limits.min;
        info->maximum = limits.max;
        info->step = limits.step;
        info->magnification = limits.magnification;
    }

    void operator()(const StringLimits& limits) const {
        auto* info = newNode<CDB_StringInfo_S>();
        item.kindData = info;
        info->minimumLength = static_cast<LONG>(limits.min);
        info->maximumLength = static_cast<LONG>(limits.max);
        info->characterType = copyToStream(limits.chartype);
        info->reserved = limits.firstFlag;
        info->required = limits.required;
        info->asPossible = limits.aspossible;
    }

    void operator()(const TableLimits& limits) const {
        auto* info = newNode<CDB_TableInfo_S>();
        item.kindData = info;
        info->columns = copyToStream(limits.columns);
        info->minimumRows = limits.minRows;
        info->maximumRows = limits.maxRows;
        info->flag = limits.definitionFlag;
    }
};

}  // namespace

CDB_Name_S* makeNameList(const WideStrings& names) {
    return makeList<CDB_Name_S>(
        names, [](auto& node, const std::u16string& name) { node.name = copyToStream(name); });
}

CDB_DataItem_S* makeDataItemList(const std::vector<DataItem>& items) {
    return makeList<CDB_DataItem_S>(items, [](auto& node, const DataItem& item) {
        node.number = item.offset;
        node.type = copyToStream(item.type);
        node.size = static_cast<DWORD>(item.size);
        node.value = copyToStream(item.value);
    });
}

CDB_Item_S* makeItemNode(const ItemDetail& detail) {
    if (detail.name.empty())
        return nullptr;
    NodeOwner<CDB_Item_S> item(newNode<CDB_Item_S>());
    item->name = copyToStream(detail.name);
    item->displayText = copyToStream(detail.displayText);
    item->currentValue = copyToStream(detail.currentValue);
    item->resetValue = copyToStream(detail.resetValue);
    item->constrained = detail.constrained;
    item->fixed = detail.setByCondition;
    item->hidden = detail.hidden;
    item->kind = copyToStream(detail.kindName);
    item->optionCount = detail.optionCount;
    item->customizationFixed = detail.customizationFixed;
    item->constraints = makeConstraintList(detail.rules);
    std::visit(KindDataMaker{*item}, detail.kindData);
    return item.release();
}

CDB_ItemStaticInfo_S* makeItemStaticInfoNode(const ItemStaticInfo& info) {
    if (info.name.empty())
        return nullptr;
    NodeOwner<CDB_ItemStaticInfo_S> node(newNode<CDB_ItemStaticInfo_S>());
    node->name = copyToStream(info.name);
    node->displayText = copyToStream(info.displayText);
    node->kind = copyToStream(info.familyName);
    node->dataItems =
        makeList<CDB_DataItemInfo_S>(info.dataInfos, [](auto& item, const DataInfo& dataInfo) {
            item.offset = dataInfo.offset;
            item.type = copyToStream(dataInfo.type);
            item.size = static_cast<DWORD>(dataInfo.size);
        });
    node->options = makeList<CDB_PickOneElementInfo_S>(
        info.options, [](auto& option, const OptionSummary& summary) {
            option.name = copyToStream(summary.name);
            option.displayText = copyToStream(summary.displayText);
            option.dataValues = makeDataValueList(summary.values);
        });
    return node.release();
}

void CDB_ReleaseList(void* list) {
    if (!list)
        return;
    // Other nodes only occur below these and go with them.
    switch (*static_cast<const DWORD*>(list)) {
        case tagOf<CDB_Name_S>:
            return releaseList(static_cast<CDB_Name_S*>(list));
        case tagOf<CDB_DataItem_S>:
            return releaseList(static_cast<CDB_DataItem_S*>(list));
        case tagOf<CDB_Item_S>:
            return releaseNode(static_cast<CDB_Item_S*>(list));
        case tagOf<CDB_ItemStaticInfo_S>:
            return releaseNode(static_cast<CDB_ItemStaticInfo_S*>(list));
    }
}
